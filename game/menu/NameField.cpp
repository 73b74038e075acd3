/*
 * Takes a typed name past the web service into the player's record and keeps the field and its
 * alert in step with the outcome. `SetUserName` starts `CheckUserName`, which ends in `Refuse` or
 * `ChangeUserName`; `ShowClaim` brings in refusals that `NameClaim` reports for the name already
 * held. `refusedName` is filled while a refusal stands, and `check` tells whether an answer is
 * still awaited.
 */
#include "game/menu/NameField.h"

#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/MainMenuController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/NameClaim.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

void NameField::Describe(ClassOf<NameField>& it) {
    it.Field("userName", &NameField::userName);
    it.Field("userNameAlert", &NameField::userNameAlert);
    it.Method("RestoreRefusedName", &NameField::RestoreRefusedName);
}

void NameField::OnFirstFrame() {
    userName->Ended.Add(*this, &NameField::SetUserName);
    CoreUser::instance->userNameChangedEvent.Add(*this, &NameField::ShowName);
    NameClaim::instance->Changed.Add(*this, &NameField::ShowClaim);
    ShowName();
    ShowClaim();
}

void NameField::SetUserName(const std::string& typed) {
    const std::string name(Trimmed(typed));
    // Stops the check of an earlier name first, so that its late answer can't overrule what was
    // typed now.
    check.Stop();
    refusedName.clear();
    userNameAlert->SetActive(false);
    if (name.empty() || name == CoreUser::instance->GetNickName()) {
        ShowName();
        ShowClaim();
    } else if (WebApi::instance->Host().empty() || object.IsDying()) {
        // Editing also ends with the game, and then nobody can wait for an answer.
        ChangeUserName(name);
    } else {
        check = Start(CheckUserName(name));
    }
}

Routine NameField::CheckUserName(std::string name) {
    // `TakeUnchecked` needs the name after this routine has been stopped, so it is kept in
    // `askedName`.
    userName->SetText(askedName = name);
    const WebCall call = WebApi::instance->Send(
        ServicePaths::Names, {{"username", name}, {"gameid", AppSettings::instance->RequestsGameID}});
    co_await call;
    const auto taken = FetchedList<std::string>(call.Reply());
    // Only a list with something in it refuses. No readable answer counts like an empty list, so a
    // service that fails keeps nobody from a name.
    if (taken && !taken->empty())
        Refuse(name);
    else
        ChangeUserName(name);
    Checked.Raise();
}

void NameField::Refuse(const std::string& name) {
    refusedName = name;
    userNameAlert->SetActive(true);
    ShowName();
    // Who has gone on meanwhile has to see it too. The settings tell it themselves, also those of a first
    // start.
    using enum MainMenuController::Section;
    // The alert has just been switched on, so it can be inactive here only because something above
    // it is, which means that the player no longer sees this field.
    const Ref<MainMenuController> menu = MainMenuController::instance;
    if (menu && !userNameAlert->IsActive() && menu->currentSection != FirstStart &&
        menu->currentSection != Settings)
        menu->OpenSection(Home);
}

void NameField::ShowClaim() {
    const std::string& name = CoreUser::instance->GetNickName();
    // Another one is being typed, or was refused.
    if (IsChecking() || (!refusedName.empty() && refusedName != name))
        return;
    const bool isRefused = NameClaim::instance->IsRefused();
    // With nothing new to tell, `Checked` must not be raised.
    if (isRefused == !refusedName.empty())
        return;
    refusedName = isRefused ? name : "";
    userNameAlert->SetActive(isRefused);
    Checked.Raise();
}

void NameField::TakeUnchecked() {
    if (!IsChecking())
        return;
    check.Stop();
    ChangeUserName(askedName);
    Checked.Raise();
}

std::string NameField::Shown() const {
    return refusedName.empty() ? userName->Get() : refusedName;
}

std::string NameField::Trouble() const {
    return refusedName.empty() ? "" : LocalizationManager::GetText("NameIsTakenHere");
}

void NameField::RestoreRefusedName() {
    // A copy, because `refusedName` is cleared below before the name is used again.
    const std::string name = refusedName;
    NameClaim::instance->NoteRead(name);
    // Until it is given back, it stays refused.
    if (name != CoreUser::instance->GetNickName()) {
        userNameAlert->SetActive(false);
        refusedName.clear();
        ChangeUserName(name);
        NameClaim::instance->NoteRefusal(WebApi::instance->Host(), name);
    }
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
