/*
 * Builds the extra sheets of the god mode, for cheats, unlocking and control of the running match,
 * the light, the view and the network. Each build looks at what exists at that moment; where a
 * sheet has nothing to work on it comes back without settings, and SettingsSheets drops it. Most
 * switches have no key and so last for this run, while unlocked levels are saved one by one. The
 * closures do their work only when the row is used, and the page rebuilds the sheets afterwards.
 */
#include "engine/Game.h"
#include "engine/PerGame.h"
#include "engine/content/Templates.h"
#include "engine/data/Preferences.h"
#include "engine/log/Log.h"
#include "engine/maths/Numbers.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Find.h"
#include "engine/text/NumberText.h"
#include "engine/voice/VoiceChat.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/settings/SettingRows.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/effects/lighting/SceneLightingController.h"
#include "game/effects/weather/TerrainChanger.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/log/Broadcaster.h"
#include "game/foundation/log/LogWriter.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/waves/Wave.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/avatars/SetupPlayerAvatar.h"
#include "game/online/opponents/MatchMakerController.h"

namespace {

using namespace SettingRows;

/// What is no number changes nothing.
Setting NumberField(std::string title, std::function<float()> value, std::function<void(float)> set) {
    // The text is made anew from the value each time, so after input that can't be read the field
    // shows the old number again.
    return {.title = std::move(title),
            .text = [=] { return Plain(value()); },
            .enter =
                [=](const std::string& text) {
                    if (const std::optional<float> number = ReadTyped(text))
                        set(*number);
                },
            .isNumber = true};
}

/// Also in the midst of a match.
void ApplyInvincibility() {
    // Before there is a character only the flag changes.
    const Ref<ZelvorCharacter> self = OwnRig().myCharacter;
    if (!self)
        return;
    // The template's health is put back first, so that GetPlayerHealth isn't asked while
    // StartingHealth still holds the invincible value.
    self->StartingHealth = Template("PlayerAvatar")->Get<ZelvorCharacter>()->StartingHealth;
    // Assigned from right to left: the new start value is also the current one, so switching
    // either way leaves the character with full health.
    self->CurrentHealth = self->StartingHealth =
        Store().invincible ? SetupPlayerAvatar::InvincibleHealth : self->GetPlayerHealth();
}

void UnlockEveryLevel() {
    // Switching the flag off takes no level back, and during a match nothing is unlocked.
    if (!Store().UnlockAllLevels || GameControllerBase::instance)
        return;
    // Levels already unlocked are passed over, so a second use adds no duplicates. Each new one is
    // saved under its own key and outlasts the run, although the flag itself is not saved.
    for (const S::LevelsData& level : Store().levels)
        if (std::ranges::count(Store().unlockedLevels, level.mapName) == 0) {
            Store().unlockedLevels.push_back(level.mapName);
            Saved::Write(S::UnlockedKey(level.mapName), level.mapName);
        }
}

void UnlockGravityGun(const std::string& code) {
    // Another code does nothing and gives no message. The row's text is always empty, so the field
    // is cleared after each try.
    if (code != Store().gravityGunCode)
        return;
    Store().UnlockWeapon("Gravity");
    if (MainMenuController::instance)
        MainMenuController::instance->ShowMessage(LocalizationManager::GetText("CONGRATULATIONS"),
                                                  LocalizationManager::GetText("Gravity gun unlocked!"));
}

/// Its ghost comes whatever the player can pay.
void SpawnVehicle(const StructureData& vehicle) {
    // The multitool has to be in hand before it can show a structure. If none can be taken, the
    // menu stays open and nothing is made.
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::TakeInHand();
    if (!tool)
        return;
    tool->CreateStructure(vehicle);
    OwnRig().CloseContextualUI(false);
}

// Broadcaster and log writer go on and off together; the switch on the sheet reads the state of
// the broadcaster alone.
void BroadcastLog(int isOn) {
    Store().object.Get<Broadcaster>()->EnableBroadcaster(isOn);
    Store().object.Get<LogWriter>()->SetEnabled(isOn);
}

// Deleting the preferences doesn't touch the values already loaded in Store(), so the run ends
// here instead of going on with them.
void ResetPlayerPrefs() {
    Game::Current()->preferences.DeleteAll();
    CoreUtils::Quit();
}

SettingsSheet CheatSheet() {
    // The reload delay is a number behind a switch: anything above 0 shows as on. Switching on
    // stores 1 and off stores 0, so a delay of 2.5 is not restored after both.
    return {"Cheats",
            "star",
            {Flag("Unlimited minerals", &S::UnlimitedResources, nullptr),
             Flag("Invincible", &S::invincible, nullptr, ApplyInvincibility),
             Flag("One enemy a wave", &S::OnlyOneEnemy, nullptr),
             Flag("Units give up hidden structures", &S::DiscardStructuresWhenObstructed, nullptr),
             {"Delayed reloading",
              {},
              [] { return Store().automaticReloadDelay > 0; },
              [](int isOn) { Store().automaticReloadDelay = float(isOn); }}}};
}

SettingsSheet UnlockSheet() {
    // Flags store their value before the effect runs, which UnlockEveryLevel relies on when it
    // reads UnlockAllLevels.
    return {"Unlocks",
            "lock",
            {Flag("All weapons", &S::UnlockAllWeapons, nullptr, [] { Store().LoadWeaponConfiguration(); }),
             Flag("All avatars", &S::UnlockAllAvatars, nullptr),
             Flag("All levels", &S::UnlockAllLevels, nullptr, UnlockEveryLevel),
             {.title = "Code", .text = [] { return std::string(); }, .enter = UnlockGravityGun},
             Action("Forget everything and quit", ResetPlayerPrefs)}};
}

SettingsSheet GodMatchSheet() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // Without a match or its wave manager there is nothing to steer, and the empty sheet is left
    // out.
    const Ref<WaveManager> director = hub ? hub->waveManager : nullptr;
    if (!director)
        return {};
    // Every wave gets the same bonus, so the row can read the first one for all. With no waves it
    // shows 0 and setting it does nothing.
    const auto setBonus = [=](float bonus) {
        for (Wave& wave : director->waves)
            wave.hpBonus = bonus;
    };
    // The multiplier is cut to a whole number: typing 2.7 sets 2. What is shown comes from
    // GetEnemyMultiplier and not from the override.
    return {"Match",
            "flag",
            {Action("Add a bot", [=] { hub->AddBot(); }), Action("Remove a bot", [=] { hub->DestroyBot(); }),
             Action("Win", [=] { hub->SetGameEnded(true); }),
             NumberField(
                 "Enemy multiplier", [=] { return float(director->GetEnemyMultiplier()); },
                 [=](float times) { director->enemyMultiplierOverride = Truncate(times); }),
             NumberField(
                 "Health bonus",
                 [=] { return director->waves.empty() ? 0 : director->waves.front().hpBonus; }, setBonus)}};
}

SettingsSheet VehicleSheet() {
    SettingsSheet sheet{"Vehicles", "tank", {}};
    // Outside a match no vehicle is listed, which empties the sheet. Each action holds a copy of
    // its row, so it doesn't depend on the table staying in place.
    for (const StructureData& row : Store().structuresConfig.structures)
        if (row.godOnly && GameControllerBase::instance)
            sheet.settings.push_back(Action(row.name, [row] { SpawnVehicle(row); }));
    return sheet;
}

SettingsSheet LightSheet() {
    using Lighting = SceneLightingController;
    const Ref<Lighting> light = Lighting::instance;
    if (!light)
        return {};
    // The place in the list is cast to LightingMode, so names and enum must keep the same order.
    // The sun's intensity is shown as a share of FullSun: a shadow light at half of it reads 0.5.
    SettingsSheet sheet{
        "Light",
        "sky",
        {{"Sun",
          {"The level's", "No shadows", "Shadows"},
          [=] { return int(light->currentMode); },
          [=](int mode) { light->SetLightingMode(Lighting::LightingMode(mode)); }},
         NumberField(
             "Sun's intensity", [=] { return light->sunShadows->strength / Lighting::FullSun; },
             [=](float intensity) { light->SetLightIntensity(intensity); }),
         NumberField(
             "Ambient intensity", [=] { return light->AmbientLightIntensity(); },
             [=](float intensity) { light->SetAmbientLightIntensity(intensity); })}};
    // Offered only where some ground can change. All of them are looked up again when it is
    // pressed, and change together.
    if (FindFirst<TerrainChanger>())
        sheet.settings.push_back(Action("Other ground", [] {
            for (const Ref<TerrainChanger>& ground : FindAll<TerrainChanger>())
                ground->ChangeTerrainMaterial();
        }));
    return sheet;
}

SettingsSheet GodViewSheet() {
    // "From above" counts as on with climbing enabled or with a view controller present. "Hands
    // climb" needs climbing without being a giant, so for a giant it shows off and pressing it
    // changes nothing.
    return {"View",
            "tower",
            {{"From above",
              {},
              [] { return OwnRig().climbingEnabled || RTSViewController::instance; },
              [](int isOn) { OwnRig().SetEditorClimber(isOn); }},
             {"Next world is generated",
              {},
              [] { return *CoreSceneLoader::ProceduralLevel; },
              [](int isOn) { *CoreSceneLoader::ProceduralLevel = isOn; }},
             {.title = "Hands climb",
              .chosen = [] { return OwnRig().climbingEnabled && !OwnRig().IsGiant(); },
              .choose =
                  [](int isOn) {
                      // The giant's own hands hold on to the world already.
                      if (!OwnRig().IsGiant())
                          OwnRig().climbingEnabled = isOn;
                  },
              .needsHeadset = true},
             Flag("The stick takes pictures", &S::ScreenShotsEnabled, nullptr)}};
}

// The views are listed at the time of the build, by number and object name.
SettingsSheet NetworkSheet() {
    std::vector<std::string> views;
    for (const Ref<NetworkView>& view : FindAll<NetworkView>())
        views.push_back(std::to_string(view->id) + " - " + view->object.Name());
    // Kept outside the sheet, which is built anew after each change and would forget the choice.
    static PerGame<int> shownView;
    // The remembered view may be gone: with 7 stored and 4 views left, the row shows number 3.
    // With no views this is -1, and the row is left out below.
    const int last = int(views.size()) - 1;
    SettingsSheet sheet{"Network",
                        "influence",
                        {{"Voice is connected",
                          {},
                          [] { return voiceChat->IsConnected(); },
                          [](int isOn) { isOn ? voiceChat->Connect() : voiceChat->Disconnect(); }},
                         {"Broadcast the log",
                          {},
                          [] { return Store().object.Get<Broadcaster>()->IsLogEnabled(); },
                          BroadcastLog}}};
    // Whoever presses it sees it as it is by then.
    if (const Ref<MatchMakerController> maker = MatchMakerController::instance)
        sheet.settings.push_back(
            Action(LocalizationManager::GetText("Opponent") + ": " + std::string(NameOf(maker->currentState)),
                   [] {}));
    if (!views.empty())
        sheet.settings.push_back(
            {LocalizationManager::GetText("Total Views: ") + std::to_string(views.size()), views,
             [=] { return std::min(*shownView, last); }, [](int view) { *shownView = view; }});
    return sheet;
}

}  // namespace

// This is the order of the tabs, which follow those of the ordinary settings.
std::vector<SettingsSheet> GodSheets() {
    return {CheatSheet(), UnlockSheet(),  GodMatchSheet(), VehicleSheet(),
            LightSheet(), GodViewSheet(), NetworkSheet()};
}
