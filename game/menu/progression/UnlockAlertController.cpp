/*
 * Shows what AlertManager holds as pending for one kind, as a text on a button that hides when
 * there is nothing. The manager owns the lists: its AlertsUpdated leads to Show, while a press or
 * leaving the page only reports back to it. The sole state kept here is whether the page was open
 * at the last look.
 */
#include "game/menu/progression/UnlockAlertController.h"

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/AvatarsConfiguration.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/TechUpgradesConfiguration.h"
#include "game/menu/MainMenuController.h"

namespace {

/// An id that another version has saved may have no row.
std::string UnlockedText(const char* kindKey, const auto* row) {
    // A row gives the kind, a dot and the name; without a row the kind stands alone with an
    // exclamation mark.
    return LocalizationManager::GetText(kindKey) +
           (row ? " · " + LocalizationManager::GetText(row->name) : "!");
}

// The id matters for the first three kinds, which look it up in a table each. Weapons get a
// general text without a name.
std::string NoticeText(AlertManager::AlertType type, int id) {
    using enum AlertManager::AlertType;
    const AppSettings& settings = *AppSettings::instance;
    if (type == Experience)
        return UnlockedText("UNIT UNLOCKED", settings.structuresConfig.FindById(id));
    if (type == Avatars)
        return UnlockedText("AVATAR UNLOCKED", settings.avatarsConfig.FindById(id));
    if (type == Research)
        return UnlockedText("UPGRADE UNLOCKED", settings.techUpgradesConfig.FindById(id));
    return LocalizationManager::GetText("NEW WEAPONS AVAILABLE");
}

}  // namespace

void UnlockAlertController::Describe(ClassOf<UnlockAlertController>& it) {
    it.Field("type", &UnlockAlertController::type);
}

void UnlockAlertController::OnFirstFrame() {
    // Without a manager there is nothing to listen to, so the button hides before any handler is
    // added.
    if (!AlertManager::instance)
        return object.SetActive(false);
    object.Get<Button>()->Pressed.Add(*this, &UnlockAlertController::Ok);
    AlertManager::instance->AlertsUpdated.Add(*this, &UnlockAlertController::Show);
    LocalizationManager::OnLanguageChanged->Add(*this, &UnlockAlertController::Show);
    if (type != AlertManager::AlertType::Weapons)
        MainMenuController::instance->SectionOpened.Add(*this, &UnlockAlertController::NoteOpenPage);
    Show();
}

void UnlockAlertController::NoteOpenPage() {
    const bool isOpen = object.Parent()->IsActive();
    // The exchange stores the new state and yields the old one, so this holds just at the step
    // from open to closed. A page that stays closed while other sections open isn't reported
    // again.
    if (std::exchange(isPageOpen, isOpen) && !isOpen)
        AlertManager::instance->NoteSeen(type);
}

void UnlockAlertController::Ok() {
    AlertManager::instance->Dismiss(type);
}

void UnlockAlertController::Show() {
    const std::vector<int>& pending = AlertManager::instance->Pending(type);
    object.SetActive(!pending.empty());
    // What follows needs at least one entry: back() has no meaning on an empty list, and size() -
    // 1 would wrap around to a huge number.
    if (pending.empty())
        return;
    // What one has researched oneself is no news, and a number beside it would read like a level.
    const std::size_t others = type == AlertManager::AlertType::Research ? 0 : pending.size() - 1;
    // The newest is the last in the list. With three units pending, the third is named and "+2"
    // follows.
    object.Get<Text>()->SetText(NoticeText(type, pending.back()) +
                                (others > 0 ? " +" + std::to_string(others) : ""));
}
