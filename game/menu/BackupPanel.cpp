/*
 * Runs the page for saving and restoring progress by hand. Showing the page, or finishing an edit
 * of the host field, leads to ShowHost, which refreshes the field and help texts and starts a
 * background request to see whether the server answers. Save, Restore and SendLogs hand over to
 * SaveGameController. NameClaim decides which of the two main buttons stands out.
 */
#include "game/menu/BackupPanel.h"

#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/saving/SaveGameController.h"
#include "game/online/service/NameClaim.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

namespace {

/// An address of numbers says nothing to who has never set one.
std::string HostInWords() {
    // Both tests are needed: a local address that differs from the usual host, for example in its
    // port, is still shown as it is.
    const WebApi& web = *WebApi::instance;
    const bool isHere = web.Host() == web.usualHost && web.HostName() == "127.0.0.1";
    return isHere ? LocalizationManager::GetText("This computer") : web.Host();
}

}  // namespace

void BackupPanel::Describe(ClassOf<BackupPanel>& it) {
    it.Field("identifier", &BackupPanel::identifier);
    it.Field("host", &BackupPanel::host);
    it.Field("silence", &BackupPanel::silence);
    it.Field("helpHere", &BackupPanel::helpHere);
    it.Field("helpElsewhere", &BackupPanel::helpElsewhere);
    it.Field("save", &BackupPanel::save);
    it.Field("restore", &BackupPanel::restore);
    it.Method("Save", &BackupPanel::Save);
    it.Method("Restore", &BackupPanel::Restore);
    it.Method("SendLogs", &BackupPanel::SendLogs);
    it.Method("Leave", &BackupPanel::Leave);
}

void BackupPanel::OnFirstFrame() {
    // Filled in once here and not in OnEnabled, so showing the page again doesn't replace what the
    // player typed.
    identifier->SetText(SaveGameController::instance->userEmail);
    host->Changed.Add(*this, [this](const std::string&) { isTyped = true; });
    host->Ended.Add(*this, &BackupPanel::SetHost);
    NameClaim::instance->Changed.Add(*this, &BackupPanel::ShowWhatHelps);
}

void BackupPanel::OnEnabled() {
    // It may follow from the server that was chosen for rooms.
    ShowHost();
    ShowWhatHelps();
}

void BackupPanel::SetHost() {
    // Keeps the words for this computer from being set as an address when they were left in the
    // field. If the field shows a real address, the second test lets the same address be entered
    // again.
    const bool isNamed = host->Get() != HostInWords() || host->Get() == WebApi::instance->Host();
    // The exchange comes first, so isTyped is reset even when the text isn't taken as a host.
    if (std::exchange(isTyped, false) && isNamed)
        WebApi::instance->SetHost(host->Get());
    ShowHost();
}

void BackupPanel::ShowHost() {
    host->SetText(HostInWords());
    const bool isHere = WebApi::IsHere(WebApi::instance->Host());
    helpHere->SetActive(isHere);
    helpElsewhere->SetActive(!isHere);
    // An earlier request may still be waiting; stopping it keeps the old server's answer from
    // deciding what is shown for the new one.
    asking.Stop();
    asking = Start(AskHost());
}

Routine BackupPanel::AskHost() {
    // Any answer will do, also a refusal.
    const WebCall call = WebApi::instance->Send({.path = ServicePaths::Users, .isBackground = true});
    co_await call;
    // Status 0 is taken as no answer. A 401 hides the notice just as a 200 does, and until the
    // reply arrives the notice stays as it was.
    silence->SetActive(call.Reply().status == 0);
}

// Exactly one of the two buttons is the main one: restoring if the name was refused, otherwise
// saving.
void BackupPanel::ShowWhatHelps() {
    const bool isRefused = NameClaim::instance->IsRefused();
    save->SetMain(!isRefused);
    restore->SetMain(isRefused);
}

// Trimmed in the same way as in Restore, so a stray space around the identifier doesn't make the
// two ask for different names.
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
