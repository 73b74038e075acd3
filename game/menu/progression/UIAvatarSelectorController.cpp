/*
 * Carries a choice of body, head or skin to the places that need it. A choice is saved and put
 * into AppSettings first, then worn by the player's rig and by the figure beside the page, and at
 * last told to the other players. The selectors list the looks of the body that the figure wears,
 * so a new body means dressing the figure before the page is filled again.
 */
#include "game/menu/progression/UIAvatarSelectorController.h"

#include "engine/network/Network.h"
#include "engine/panels/Button.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/menu/progression/UnlockAvatarController.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarSetup.h"
#include "game/player/avatar/AvatarSkinController.h"

namespace {

// Looks are titled by their position, counted from 1: three heads become "Head 1" to "Head 3" in
// the player's language. When no look has the chosen name, as with the empty one that a new body
// starts with, the first is shown.
void OfferLooks(Selector& selector, const char* titleKey, const auto& looks, const std::string& chosen) {
    std::vector<std::string> titles;
    int index = 0;
    for (const auto& look : looks) {
        if (look.name == chosen)
            index = static_cast<int>(titles.size());
        titles.push_back(LocalizationManager::GetText(titleKey) + " " + std::to_string(titles.size() + 1));
    }
    selector.SetTitles(titles);
    selector.ShowIndex(index);
}

// Fetched at each use and not kept, since SelectAvatar can give the rig another body.
Ref<AvatarSkinController> SkinsOfRig() {
    return ZelvorPlayerController::instance->LocalAvatar->Get<AvatarSkinController>();
}

void TellOthers() {
    network->Client().SetMyProperties(AvatarProperties());
}

}  // namespace

void UIAvatarSelectorController::Describe(ClassOf<UIAvatarSelectorController>& it) {
    it.Field("heads", &UIAvatarSelectorController::heads);
    it.Field("skins", &UIAvatarSelectorController::skins);
    it.Field("figure", &UIAvatarSelectorController::figure);
}

void UIAvatarSelectorController::OnFirstFrame() {
    for (const Ref<UnlockAvatarController>& avatar : object.GetAllBelow<UnlockAvatarController>())
        avatar->object.Get<Button>()->Pressed.Add(*this,
                                                  [this, avatar] { SelectAvatar(avatar->AvatarName()); });
    // The handlers read `shown` when they are called, so an index is looked up in the looks of the
    // present figure, in the order in which OfferLooks listed them.
    heads->Changed.Add(*this, [this](int index) { SelectAvatarHeadSkin(shown->avatarHeads.at(index).name); });
    skins->Changed.Add(*this, [this](int index) { SelectAvatarBodySkin(shown->bodySkins.at(index).name); });
    LocalizationManager::OnLanguageChanged->Add(*this, &UIAvatarSelectorController::Show);
    // Sets `shown`, which the handlers above and Show depend on.
    DressFigure();
}

void UIAvatarSelectorController::SelectAvatar(const std::string& name) {
    AppSettings& settings = *AppSettings::instance;
    Saved::Write(AppSettings::playerAvatar, settings.AvatarPrefabName = name);
    // The old head and skin belong to the body that is taken off, so both names are emptied before
    // the new body is dressed.
    Saved::Write(AppSettings::playerAvatarHeadSkin, settings.AvatarHeadSkinName = "");
    Saved::Write(AppSettings::playerAvatarBodySkin, settings.AvatarBodySkinName = "");
    ZelvorPlayerController::instance->AvatarSetup(name);
    // A new body stands up.
    ZelvorPlayerController::instance->ActivateSeatedMode(settings.SeatedMode);
    DressFigure();
    TellOthers();
}

void UIAvatarSelectorController::SelectAvatarHeadSkin(const std::string& headSkin) {
    Saved::Write(AppSettings::playerAvatarHeadSkin, AppSettings::instance->AvatarHeadSkinName = headSkin);
    // The rig and the figure are separate bodies, and both have to change for the page to show
    // what the player wears.
    for (const Ref<AvatarSkinController>& wearer : {SkinsOfRig(), shown})
        wearer->SetHeadSkin(headSkin);
    TellOthers();
}

void UIAvatarSelectorController::SelectAvatarBodySkin(const std::string& bodySkin) {
    Saved::Write(AppSettings::playerAvatarBodySkin, AppSettings::instance->AvatarBodySkinName = bodySkin);
    for (const Ref<AvatarSkinController>& wearer : {SkinsOfRig(), shown})
        wearer->SetBodyMaterialSkin(bodySkin);
    TellOthers();
}

// WearTheChosen gives back the skins of the body now worn. Show has to come after it, or the
// selectors would list the looks of the body before.
void UIAvatarSelectorController::DressFigure() {
    shown = figure->Get<AvatarSetup>()->WearTheChosen();
    Show();
}

void UIAvatarSelectorController::Show() {
    const AppSettings& settings = *AppSettings::instance;
    // Buttons that are hidden at the moment are marked too, so that the right one is selected when
    // they appear.
    for (const auto& avatar : object.GetAllBelow<UnlockAvatarController>(Inactive::Include))
        avatar->object.Get<Button>()->SetSelected(avatar->AvatarName() == settings.AvatarPrefabName);
    OfferLooks(*heads, "Head", shown->avatarHeads, settings.AvatarHeadSkinName);
    OfferLooks(*skins, "Paint", shown->bodySkins, settings.AvatarBodySkinName);
}
