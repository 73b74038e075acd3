#include "game/menu/BackupPanel.h"

#include "engine/text/Strings.h"
#include "game/foundation/saving/SaveGameController.h"
#include "game/menu/MainMenuController.h"
#include "game/online/WebApi.h"

void BackupPanel::Describe(ClassOf<BackupPanel>& it) {
    it.Field("identifier", &BackupPanel::identifier);
    it.Field("host", &BackupPanel::host);
    it.Method("Save", &BackupPanel::Save);
    it.Method("Restore", &BackupPanel::Restore);
    it.Method("SendLogs", &BackupPanel::SendLogs);
    it.Method("Leave", &BackupPanel::Leave);
}

void BackupPanel::OnFirstFrame() {
    identifier->SetText(SaveGameController::instance->userEmail);
    host->Ended.Add(*this, &BackupPanel::SetHost);
}

void BackupPanel::OnEnabled() {
    // It may follow from the server that was chosen for rooms.
    host->SetText(WebApi::instance->Host());
}

void BackupPanel::SetHost() {
    WebApi::instance->SetHost(host->Get());
    host->SetText(WebApi::instance->Host());
}

void BackupPanel::Save() {
    SaveGameController::instance->SaveDataToCloud(std::string(Trimmed(identifier->Get())));
}

void BackupPanel::Restore() {
    SaveGameController::instance->GetDataFromCloud(std::string(Trimmed(identifier->Get())));
}

void BackupPanel::SendLogs() {
    SaveGameController::instance->SaveLogsToCloud();
}

void BackupPanel::Leave() {
    MainMenuController::instance->OpenSection(MainMenuController::Section::Settings);
}
