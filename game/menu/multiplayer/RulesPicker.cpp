/*
 * Lets the player set the mode and rules of a match, and keeps them the same for everybody in the
 * lobby. Each control writes into AppSettings and then calls Publish, which sends the rules to the
 * room if this player is its master, and redraws. Guests go the other way: a change of the room's
 * properties reaches Follow, which takes the rules into their settings. Show draws everything from
 * the settings, so these have to be written before it runs.
 */
#include "game/menu/multiplayer/RulesPicker.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/command_ui/animators/ToolTipController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/menu/CustomMode.h"
#include "game/menu/CustomWavesButton.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"

namespace {

/// What this player has last chosen here.
struct Wishes {
    bool bots = true, aliens = false, squad = false;
};
// Kept apart from the settings, which a master's rules may overwrite, so that RestoreWishes can
// bring them back.
PerGame<Wishes> wishes;

bool IsGuestInLobby() {
    return MainMenuController::IsInLobby() && !network->Room().IsMaster();
}

/// The chosen level's own task, where it is made for that mode.
std::string TaskOf(GameType mode) {
    // A guest's own `selectedLevel` says nothing about a players' map that the master has chosen,
    // so the mode's general description is used then.
    const bool isPlayersMap = IsGuestInLobby() && !RoomKeys::NextMap.Read().value_or("").empty();
    const auto* level = AppSettings::instance->GetLevel(MultiplayerMenu::instance->selectedLevel);
    return !isPlayersMap && level && level->defaultGameMode == NameOf(mode) && !level->mission.empty()
               ? level->mission
               : TraitsOf(mode).Description();
}

}  // namespace

void RulesPicker::Describe(ClassOf<RulesPicker>& it) {
    it.Field("modes", &RulesPicker::modes);
    it.Field("description", &RulesPicker::description);
    it.Field("tip", &RulesPicker::tip);
    it.Field("difficulty", &RulesPicker::difficulty);
    it.Field("length", &RulesPicker::length);
    it.Field("minutes", &RulesPicker::minutes);
    it.Field("bots", &RulesPicker::bots);
    it.Field("aliens", &RulesPicker::aliens);
    it.Field("squad", &RulesPicker::squad);
    it.Field("customWaves", &RulesPicker::customWaves);
    it.Field("playButton", &RulesPicker::playButton);
    it.Method("Show", &RulesPicker::Show);
    it.Event("ModeChosen", &RulesPicker::ModeChosen);
}

void RulesPicker::OnCreated() {
    // The place counts within `offered`, which ShowModes refills together with the buttons; the
    // two must stay in step.
    if (modes)
        modes->Pressed.Add(*this, [this](int place) { Choose(offered.at(std::size_t(place))); });
    difficulty->Changed.Add(*this, [this](int index) {
        AppSettings::instance->difficulty = static_cast<AppSettings::Difficulty>(index);
        Publish();
    });
    length->Changed.Add(*this, [this](int index) {
        // The index counts within `minutes`, from which ShowOptions makes the titles in the same
        // order.
        AppSettings::instance->GameDuration = static_cast<float>(minutes.at(index));
        Publish();
    });
    bots->Changed.Add(*this, [this](bool isOn) {
        AppSettings::instance->fillPvPWithBots = wishes->bots = isOn;
        Publish();
    });
    aliens->Changed.Add(*this, [this](bool isOn) {
        AppSettings::instance->allowPvPAliens = wishes->aliens = isOn;
        // Unlike the other switches this chooses the current mode again, so that listeners to
        // ModeChosen hear of it too.
        Choose(AppSettings::instance->gameType);
    });
    squad->Changed.Add(*this, [this](bool isOn) {
        AppSettings::instance->coopMods = wishes->squad = isOn;
        Publish();
    });
    network->PropertiesChanged.Add(*this, &RulesPicker::Follow);
    LocalizationManager::OnLanguageChanged->Add(*this, &RulesPicker::Show);
}

void RulesPicker::OnEnabled() {
    Show();
}

void RulesPicker::OnFirstFrame() {
    ChooseMode(AppSettings::instance->gameType);
    // A guest takes over the master's rules before anything is drawn; Publish then sends the rules
    // only if this player is the master.
    Follow();
    Publish();
}

void RulesPicker::RestoreWishes() {
    // Difficulty and duration are not among the wishes and stay as they are.
    AppSettings& settings = *AppSettings::instance;
    settings.fillPvPWithBots = wishes->bots;
    settings.allowPvPAliens = wishes->aliens;
    settings.coopMods = wishes->squad;
}

void RulesPicker::Choose(GameType mode) {
    ChooseMode(mode);
    Publish();
    ModeChosen.Raise();
}

void RulesPicker::Publish() {
    if (MainMenuController::IsInLobby() && network->Room().IsMaster())
        network->Client().SetRoomProperties(RuleProperties());
    Show();
}

void RulesPicker::Follow() {
    if (!MainMenuController::IsInLobby())
        return;
    // Any guest could write into the room.
    if (!network->Room().IsMaster())
        TakeRules(NetUtils::RoomProperties());
    Show();
}

void RulesPicker::Show() {
    // This may be called before the menu exists, for example when the component is enabled.
    if (!MultiplayerMenu::instance)
        return;
    const AppSettings& settings = *AppSettings::instance;
    if (modes)
        ShowModes();
    // Has to come before ShowOptions, as it decides `offersCustom` and may change the difficulty.
    ShowCustomWaves();
    ShowOptions();
    if (!description)
        return;
    if (customWaves && customWaves->object.IsActiveSelf())
        return description->SetText("");
    // Asked after ShowOptions, which hides the switch in versus modes: a squad wish that is still
    // on does not count there.
    const bool isSquad = squad->IsOn() && squad->object.IsActive();
    description->SetText(
        LocalizationManager::GetText(isSquad ? "SquadDescription" : TaskOf(settings.gameType)));
}

void RulesPicker::ShowModes() {
    // A mode without any level to play it in is left out.
    offered = ModesThat(
        [](const ModeTraits& mode) { return !MultiplayerMenu::instance->LevelsFor(mode.mode).empty(); });
    modes->Fill(offered, [this](SceneObject& button, GameType each) {
        const ModeTraits& mode = TraitsOf(each);
        button.SetName(mode.Name());
        button.Get<Text>()->SetIcon(mode.icon);
        button.Get<Text>()->SetText(LocalizationManager::GetText(mode.Name()));
        ToolTipController& pointed = *button.Get<ToolTipController>();
        pointed.infoPanel = tip->object;
        pointed.infoText = tip;
        pointed.SetToolTipText(LocalizationManager::GetText(TaskOf(each)));
    });
    modes->Choose(int(std::ranges::find(offered, AppSettings::instance->gameType) - offered.begin()));
}

void RulesPicker::ShowCustomWaves() {
    AppSettings& settings = *AppSettings::instance;
    const std::string& level = MultiplayerMenu::instance->selectedLevel;
    const bool isGuest = IsGuestInLobby();
    const bool isAllowed = IsCustomModeAllowed(level, ModeNow().Name());
    bool isCustom = settings.difficulty == AppSettings::Difficulty::Custom;
    // Custom waves do not fit every level and mode, so a change of either can make the difficulty
    // invalid. A guest leaves that to the master, and without a level it is too early to tell.
    if (isCustom && !isAllowed && !isGuest && !level.empty()) {
        // Must be set before Publish, whose Show comes back into this method and would otherwise
        // find Custom again.
        settings.difficulty = settings.defaultDifficulty;
        isCustom = false;
        Publish();
    }
    offersCustom = customWaves && isAllowed;
    if (!customWaves)
        return;
    // The waves are the master's, and so is what opens them.
    isCustom = isCustom && !isGuest;
    customWaves->ShowFor(isCustom ? level : "");
    // Custom waves that are still locked for this level keep the match from starting. For guests
    // `isCustom` is false by now, so this does not hold them up.
    playButton->SetUsable(!isCustom || IsCustomModeUnlocked(level));
}

void RulesPicker::ShowOptions() {
    const AppSettings& settings = *AppSettings::instance;
    const bool isVersus = settings.IsPlayingInVersusMode();
    bots->SetOn(settings.fillPvPWithBots);
    aliens->SetOn(settings.allowPvPAliens);
    bots->object.Parent()->SetActive(isVersus);
    // A guest's own wish counts for nothing.
    squad->SetOn(IsGuestInLobby() ? RoomKeys::CoopMods.Read().value_or(false) : settings.coopMods);
    squad->object.SetActive(!isVersus);

    std::vector<std::string> titles;
    for (const std::string& name : AppSettings::DifficultyNames)
        titles.push_back(LocalizationManager::GetText(name));
    // The difficulty's number serves as the index, so the titles must follow the enum, with Custom
    // last. A guest needs that title when the master has chosen it, even if it is not on offer
    // here.
    if (offersCustom || settings.difficulty == AppSettings::Difficulty::Custom)
        titles.push_back(LocalizationManager::GetText("Custom"));
    difficulty->SetTitles(titles);
    difficulty->ShowIndex(static_cast<int>(settings.difficulty));
    // Where players fight each other, it is that of the bots.
    difficulty->object.Parent()->SetActive(!isVersus || settings.fillPvPWithBots);

    titles.clear();
    for (const int each : minutes)
        titles.push_back(std::to_string(each) + " " + LocalizationManager::GetText("min"));
    length->SetTitles(titles);
    // Finds the first entry that is not below the duration, so `minutes` must ascend. With 5, 10
    // and 15, a duration of 10 shows the second and one of 12 the third.
    length->ShowIndex(
        static_cast<int>(std::ranges::lower_bound(minutes, settings.GameDuration) - minutes.begin()));
    length->object.Parent()->SetActive(isVersus && settings.durationType == DurationType::FixedTime);
}
