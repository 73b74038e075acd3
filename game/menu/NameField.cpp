#include "game/menu/NameField.h"

#include "engine/text/Strings.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/MainMenuController.h"
#include "game/online/Fetched.h"
#include "game/online/WebApi.h"

void NameField::Describe(ClassOf<NameField>& it) {
    it.Field("userName", &NameField::userName);
    it.Field("userNameAlert", &NameField::userNameAlert);
    it.Method("RestoreRefusedName", &NameField::RestoreRefusedName);
}

void NameField::OnFirstFrame() {
    userName->Ended.Add(*this, &NameField::SetUserName);
    CoreUser::instance->userNameChangedEvent.Add(*this, &NameField::ShowName);
    ShowName();
}

void NameField::SetUserName(const std::string& typed) {
    const std::string name(Trimmed(typed));
    check.Stop();
    userNameAlert->SetActive(false);
    if (name.empty() || name == CoreUser::instance->GetNickName())
        ShowName();
    // Editing also ends with the game, and then nobody can wait for an answer.
    else if (WebApi::instance->Host().empty() || object.IsDying())
        ChangeUserName(name);
    else
        check = Start(CheckUserName(name));
}

Routine NameField::CheckUserName(std::string name) {
    userName->SetText(name);
    const WebCall call =
        WebApi::instance->Send("/Games/Api/getUserProfile.php",
                               {{"username", name}, {"gameid", AppSettings::instance->RequestsGameID}});
    co_await call;
    const auto taken = FetchedList<std::string>(call.Reply());
    if (!taken || taken->empty()) {
        ChangeUserName(name);
        co_return;
    }
    refusedName = name;
    userNameAlert->SetActive(true);
    ShowName();
    // Who has gone on meanwhile has to see it too.
    if (MainMenuController::instance && !userNameAlert->IsActive())
        MainMenuController::instance->OpenSection(MainMenuController::Section::Home);
}

void NameField::RestoreRefusedName() {
    userNameAlert->SetActive(false);
    ChangeUserName(refusedName);
    MainMenuController::instance->OpenSection(MainMenuController::Section::Backup);
}

void NameField::ChangeUserName(const std::string& name) {
    CoreUser::instance->SetUserName(name);
    ShowName();
    if (MainMenuController::instance)
        MainMenuController::instance->NoteNewName();
}

void NameField::ShowName() {
    userName->SetText(CoreUser::instance->GetNickName());
}
