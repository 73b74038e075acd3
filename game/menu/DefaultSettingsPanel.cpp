/*
 * Leads a new player from the terms through a few sheets of settings to the campaign. Progress
 * lies in two saved keys, one for the accepted terms and one for the finished choice; IsNeeded
 * reads both, and Show uses the first to pick the panel. The player either turns the sheets or
 * takes ConfigureArcade, which may stop once to ask for a name. Both ways end in ClosePanel, which
 * lets a running name check end or time out before Finish saves the choice and raises
 * onSettingsCompleted.
 */
#include "game/menu/DefaultSettingsPanel.h"

#include "engine/objects/Find.h"
#include "engine/panels/Typing.h"
#include "game/command_ui/settings/ContextualUISettings.h"
#include "game/command_ui/settings/SettingRows.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/NameField.h"
#include "game/online/service/Nick.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

using SettingRows::Keep;
using SettingRows::Store;

bool HasAcceptedTerms() {
    return Saved::Has(AppSettings::editorEulaAcceptedPrefKey);
}

/// Newcomers expect to feel a shot. For whoever has played without, nothing changes.
void ProposeVibration() {
    // A stored value counts as the player's own choice, even if it is off.
    if (Saved::Has(AppSettings::vibrationActivePrefKey))
        return;
    Keep(&AppSettings::VibrationActive, AppSettings::vibrationActivePrefKey, true);
    ZelvorPlayerController::instance->LoadHapticsConfiguration();
}

/// At first, most turn farther than they mean to.
void ProposeMouseSpeed() {
    constexpr float Calm = 0.5f;
    if (!Saved::Has(AppSettings::mouseSpeedPrefKey))
        Keep(&AppSettings::mouseSpeed, AppSettings::mouseSpeedPrefKey, Calm);
}

/// The better gun goes to the side of the main hand.
void SwapStartingGuns() {
    for (InventoryMap& slot : Store().initialLoadout) {
        // The assignment inside the call changes the loadout in use and hands the same id to
        // Saved, so the two agree.
        if (slot.position == SlotPositions::LeftBottom)
            Saved::Write(AppSettings::slotLeftBottom, slot.itemId = "AK5");
        if (slot.position == SlotPositions::RightBottom)
            Saved::Write(AppSettings::slotRightBottom, slot.itemId = "AK2");
    }
}

}  // namespace

void DefaultSettingsPanel::Describe(ClassOf<DefaultSettingsPanel>& it) {
    it.Field("EULAPanel", &DefaultSettingsPanel::EULAPanel);
    it.Field("settingsPanel", &DefaultSettingsPanel::settingsPanel);
    it.Field("tabs", &DefaultSettingsPanel::tabs);
    it.Field("prevBtn", &DefaultSettingsPanel::prevBtn);
    it.Field("nextBtn", &DefaultSettingsPanel::nextBtn);
    it.Field("closeBtn", &DefaultSettingsPanel::closeBtn);
    it.Field("easiest", &DefaultSettingsPanel::easiest);
    it.Field("aboutEasiest", &DefaultSettingsPanel::aboutEasiest);
    it.Field("nameWanted", &DefaultSettingsPanel::nameWanted);
    it.Event("onSettingsCompleted", &DefaultSettingsPanel::onSettingsCompleted);
    it.Method("AcceptEditorEULA", &DefaultSettingsPanel::AcceptEditorEULA);
    it.Method("ConfigureArcade", &DefaultSettingsPanel::ConfigureArcade);
}

bool DefaultSettingsPanel::IsNeeded() {
    // One missing key is enough: whoever accepted the terms but left before Finish is asked for
    // the settings again.
    return !HasAcceptedTerms() || !Saved::Has(AppSettings::hasSelectedDefaultSettings);
}

void DefaultSettingsPanel::Skip() {
    Saved::Write(AppSettings::editorEulaAcceptedPrefKey, 1);
    Saved::Write(AppSettings::hasSelectedDefaultSettings, 1);
    // With this key present, a later Finish also leaves the starting guns as they are.
    Saved::Write(AppSettings::hasCompledIntroPrefKey, 1);
}

void DefaultSettingsPanel::OnFirstFrame() {
    prevBtn->Pressed.Add(*this, &DefaultSettingsPanel::SetDefaultSettingsPrevTab);
    nextBtn->Pressed.Add(*this, &DefaultSettingsPanel::SetDefaultSettingsNextTab);
    closeBtn->Pressed.Add(*this, &DefaultSettingsPanel::ClosePanel);
    tabs->Turned.Add(*this, &DefaultSettingsPanel::Show);
    // Who has put on a headset only now has more to choose.
    playerGear->Changed.Add(*this, [this] {
        // What is just being typed counts, and would be gone with its row.
        if (object.IsActive())
            Typing::Current().Edit({});
        // This comes before Show, whose buttons depend on the sheet's number and the count of
        // sheets.
        tabs->SetParameters();
        Show();
    });
    Show();
}

void DefaultSettingsPanel::OnFrame() {
    aboutEasiest->SetActive(!isEasy && !Store().FPSMode);
    // Who has just typed it isn't asked any more.
    nameWanted->SetActive(isEasy && !HasName());
}

void DefaultSettingsPanel::AcceptEditorEULA() {
    constexpr float DoubleClick = 0.4f;
    Saved::Write(AppSettings::editorEulaAcceptedPrefKey, 1);
    // Someone who had chosen settings earlier and lacked only the terms goes straight home, and
    // gets no proposals.
    if (!IsNeeded())
        return MainMenuController::instance->OpenSection(MainMenuController::Section::Home);
    ProposeVibration();
    ProposeMouseSpeed();
    // Its second half must not answer the next questions.
    EULAPanel->SetActive(false);
    // Show then finds the terms accepted and brings up the settings. Until it runs, a second click
    // within 0.4 seconds meets neither panel.
    Delay(DoubleClick, &DefaultSettingsPanel::Show);
}

void DefaultSettingsPanel::SetDefaultSettingsNextTab() {
    tabs->Open(tabs->Sheet() + 1);
}

void DefaultSettingsPanel::SetDefaultSettingsPrevTab() {
    tabs->Open(tabs->Sheet() - 1);
}

void DefaultSettingsPanel::ConfigureArcade() {
    Store().SetShowInventoryWeapons(true);
    Keep(&AppSettings::gripType, AppSettings::gripTypePrefKey, AppSettings::GripType::Permanent);
    // Only the default is set here; Finish copies it into the difficulty in use.
    Keep(&AppSettings::defaultDifficulty, AppSettings::difficultyPrefKey, AppSettings::Difficulty::Easy);
    Keep(&AppSettings::preferredReloadMethod, AppSettings::preferredReloadMehthodPrefKey,
         AppSettings::PreferredReloadMethod::SemiAutomatic);
    // Whoever is new to headsets may feel ill in one.
    Keep(&AppSettings::TunnelVision, AppSettings::tunnelVisionPrefKey, true);
    Keep(&AppSettings::jetPackMode, AppSettings::jetpackModePrefKey, AppSettings::JetPackMode::Tunnel);
    Keep(&AppSettings::turnMode, AppSettings::turnModePrefKey, AppSettings::TurnMode::Snap);
    Keep(&AppSettings::softStart, AppSettings::softStartPrefKey, true);
    // A name that is still being checked counts as given here, because ClosePanel waits for it.
    const Ref<NameField> name = FindFirst<NameField>();
    if (!HasName() && !(name && name->IsChecking()))
        AskForName();
    else
        ClosePanel();
}

void DefaultSettingsPanel::AskForName() {
    // Set before Open, so that a Show caused by the turn already treats sheet 0 as the last one:
    // close appears and next is hidden, however many sheets there are.
    isEasy = true;
    tabs->Open(0);
    // This relies on the name being the first row of sheet 0, with its text field on a child
    // called "Field".
    Typing::Current().Edit(tabs->rows.front()->FindChild("Field")->Get<TextField>());
}

void DefaultSettingsPanel::ClosePanel() {
    // Without a NameField, or with one that has nothing to check, the panel finishes at once.
    // While a wait is running, further presses start no second routine.
    const Ref<NameField> name = FindFirst<NameField>();
    if (!name || !name->IsChecking())
        Finish();
    else if (closing.IsDone())
        closing = Start(CloseOnceNamed());
}

Routine DefaultSettingsPanel::CloseOnceNamed() {
    constexpr double Patience = 4;
    const Clock& clock = Game::Current()->clock;
    // ClosePanel starts the routine only after finding a NameField, so none is tested for here.
    // The field has to outlive the wait, as the reference is used after it.
    NameField& name = *FindFirst<NameField>();
    const double end = clock.RealNow() + Patience;
    // Real time sets the limit: begun at 10, the wait ends by about 14 even if the check hasn't.
    // TakeUnchecked follows in both cases, and then Trouble decides between finishing and going
    // back to the name.
    co_await Until([&] { return !name.IsChecking() || clock.HasReachedReal(end); });
    name.TakeUnchecked();
    if (name.Trouble().empty())
        Finish();
    else
        tabs->Open(0);
}

void DefaultSettingsPanel::Finish() {
    FitGrip();
    // Whoever has the intro key keeps the guns of the present loadout.
    if (Store().mainHand == AppSettings::MainHand::Left && !Saved::Has(AppSettings::hasCompledIntroPrefKey))
        SwapStartingGuns();
    Store().difficulty = Store().defaultDifficulty;
    Saved::Write(AppSettings::hasSelectedDefaultSettings, 1);
    // Copied before the event, because a listener may ask for another scene. Only if the name is
    // still the same does the menu move on.
    const std::string here = *CoreSceneLoader::LoadSceneName;
    onSettingsCompleted.Raise();
    // Whoever is led on at once would only see it flash.
    if (*CoreSceneLoader::LoadSceneName == here)
        MainMenuController::instance->OpenSection(MainMenuController::Section::Campaign);
}

// They are known only some time after the headset, at the latest when they press a button here.
void DefaultSettingsPanel::FitGrip() {
    if (ZelvorPlayerController::instance->FitGripToStraps())
        tabs->SetParameters();
}

void DefaultSettingsPanel::Show() {
    FitGrip();
    EULAPanel->SetActive(!HasAcceptedTerms());
    settingsPanel->SetActive(HasAcceptedTerms());
    // Sheets count from 0: of three, sheet 2 is the last, as 2 + 1 >= 3. Next and close depend on
    // the same flag, so exactly one of them is active.
    const bool isLast = isEasy || tabs->Sheet() + 1 >= tabs->Count();
    easiest->SetActive(!isEasy);
    prevBtn->object.SetActive(tabs->Sheet() > 0);
    nextBtn->object.SetActive(!isLast);
    closeBtn->object.SetActive(isLast);
}
