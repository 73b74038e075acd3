/*
 * Fills the menu's page about the present match and carries out its buttons: starting, pausing,
 * restarting, leaving and setting the difficulty. `OnEnabled` fills in the texts and decides which
 * buttons show, by the state of the match and by who is master of the room. Ways out that would
 * cost the player something pass through `IsSure`, which turns the first press into a question and
 * lets the second through. `asking` holds the button in question, and `ForgetQuestion` gives that
 * button and the mission text their words back.
 */
#include "game/command_ui/menu/ContextualUIGame.h"

#include <utility>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Text.h"
#include "game/editor/EditorTravel.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/MatchRewards.h"
#include "game/match/results/PlayedLevel.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/MasterClientController.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Lessons are the same for all, whatever mode they borrow.
bool IsMadeForLearners() {
    return PlaceRules::Here().hasLessons || PlaceRules::Here().isFirstVisit;
}

}  // namespace

void ContextualUIGame::Describe(ClassOf<ContextualUIGame>& it) {
    using Self = ContextualUIGame;
    it.Field("mapName", &Self::mapName);
    it.Field("typeDesc", &Self::typeDesc);
    it.Field("missionDesc", &Self::missionDesc);
    it.Field("btnNextMatch", &Self::btnNextMatch);
    it.Field("btnStartGame", &Self::btnStartGame);
    it.Field("btnPauseGame", &Self::btnPauseGame);
    it.Field("pausedNotice", &Self::pausedNotice);
    it.Field("btnContinue", &Self::btnContinue);
    it.Field("btnResetGame", &Self::btnResetGame);
    it.Field("btnBackToLobby", &Self::btnBackToLobby);
    it.Field("btnEditor", &Self::btnEditor);
    it.Field("btnLeave", &Self::btnLeave);
    it.Field("difficulty", &Self::difficulty);
    it.Method("ChooseNextMatch", &Self::ChooseNextMatch);
    it.Method("StartGame", &Self::StartGame);
    it.Method("PauseGame", &Self::PauseGame);
    it.Method("Continue", &Self::Continue);
    it.Method("ResetGame", &Self::ResetGame);
    it.Method("BackToLobby", &Self::BackToLobby);
    it.Method("BackToEditor", &Self::BackToEditor);
    it.Method("GoToMainMenu", &Self::GoToMainMenu);
    it.Method("SetGameDifficulty", &Self::SetGameDifficulty);
}

void ContextualUIGame::OnEnabled() {
    // Comes first, as `ShowButtons` and `IsSure` both rely on it.
    isOwnMap = !PlayedOwnMap().empty();
    // A question doesn't outlast the page: after reopening it, the first press asks again.
    ForgetQuestion();
    std::vector<std::string> titles;
    for (const std::string& name : AppSettings::DifficultyNames)
        titles.push_back(LocalizationManager::GetText(name));
    // The titles stand in the order of `DifficultyNames`, so an index in the list is also the
    // value of the enum, which `SetGameDifficulty` casts back.
    difficulty->SetTitles(titles);
    difficulty->ShowIndex(int(AppSettings::instance->difficulty));
    ShowMission();
    ShowButtons();
}

void ContextualUIGame::ShowMission() {
    const AppSettings& settings = *AppSettings::instance;
    const std::string mode = PlayedModeName();
    // Lessons show nothing, versus matches and places without a match the mode alone, and all
    // others the mode, a dot and the difficulty.
    typeDesc->SetText(IsMadeForLearners() ? ""
                      : settings.IsPlayingInVersusMode() || !PlaceRules::Here().hasMatch
                          ? mode
                          : mode + " · " +
                                LocalizationManager::GetText(std::string(NameOf(settings.difficulty))));

    mapName->SetPlainText(PlayedLevel() || IsPlayersMap() ? PlayedLevelTitle() : "");
    const char* guide = network->Room().IsMaster() ? "LobbyGuideOfHost" : "LobbyGuide";
    missionDesc->SetPlainText(PlaceRules::Here().hasMatch ? PlayedMission()
                                                          : LocalizationManager::GetText(guide));
    // More would push the ways out off the page.
    constexpr int Room = 120;
    // The briefing of a player's map replaces the text set just above; an empty one leaves that
    // text standing.
    if (const std::string words = PlayedBriefing(Room); IsPlayersMap() && !words.empty())
        missionDesc->SetPlainText(words);
}

void ContextualUIGame::ShowButtons() {
    const AppSettings& settings = *AppSettings::instance;
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // There may be no hub, so both `isMatch` and `isPaused` test for it before anything else.
    const bool isMatch = hub && PlaceRules::Here().hasMatch;
    const bool isMaster = network->Room().IsMaster(), isPaused = hub && hub->IsPaused();
    const bool isWaiting = settings.gameState == GameState::WaitingToStart;
    // While a match runs, `MayStopMatch` decides; before and after, it takes the master of the
    // room.
    const bool mayStop = GameControllerBase::IsRunning() ? MasterClientController::MayStopMatch() : isMaster;

    btnNextMatch->SetActive(bool(MainMenuController::instance));
    btnStartGame->SetActive(isMatch && isWaiting);
    btnPauseGame->SetActive(isMatch && GameControllerBase::IsRunning() && !isPaused && mayStop);
    // During a pause each player sees one of these two: the master the button to go on, the others
    // the notice.
    pausedNotice->SetActive(isPaused && !isMaster);
    btnContinue->SetActive(isPaused && isMaster);
    btnResetGame->SetActive(isMatch && !isWaiting && mayStop);
    // Someone who goes on alone gets no way to the lobby, only the other ways out.
    btnBackToLobby->SetActive(isMatch && mayStop && !GoesOnAlone());
    btnEditor->SetActive(isMatch && mayStop && isOwnMap);
    // The choice is open only before the start and only to the master. A custom difficulty hides
    // it.
    difficulty->object.SetActive(isMatch && isWaiting && isMaster && !IsMadeForLearners() &&
                                 !settings.IsPlayingInVersusMode() &&
                                 settings.difficulty != AppSettings::Difficulty::Custom);
}

void ContextualUIGame::ChooseNextMatch() {
    ZelvorPlayerController::instance->CloseContextualUI(true);
    // `ShowButtons` shows this button only where there is a main menu, which is what this line
    // relies on.
    MainMenuController::instance->CallPlayer();
}

void ContextualUIGame::StartGame() {
    // Outside of a room the alert takes the place of the start, and the menu stays open.
    if (!network->Client().IsInRoom()) {
        Create(*Template("DisconnectAlert"));
        return;
    }
    GameControllerBase::instance->StartGameBase();
    ZelvorPlayerController::instance->CloseContextualUI(true);
}

// The console also tells the others why everything stands still, or moves again.
void ContextualUIGame::PauseGame() {
    GameControllerBase::instance->object.Get<MasterClientController>()->PauseGame();
}

void ContextualUIGame::Continue() {
    GameControllerBase::instance->object.Get<MasterClientController>()->StartGame();
    // A menu that came with the pause has gone with it, and the hand still holds what it held.
    if (ZelvorPlayerController::instance->contextualUIOpen)
        ZelvorPlayerController::instance->CloseContextualUI(true);
}

// True if the caller may go ahead. Otherwise the button has just become a question and the caller
// must do nothing; a second press on the same button then finds it in `asking` and passes.
bool ContextualUIGame::IsSure(Ref<SceneObject> button) {
    constexpr float SecondsWorthAsking = 120, MineralsWorthAsking = 200;
    const auto hasBroughtMuch = [] {
        const GameControllerBase& hub = *GameControllerBase::instance;
        // Either is enough: 130 seconds with 50 minerals asks, 90 seconds with 199 doesn't. This
        // is called last in the condition below, since it needs a hub, and the page can also be
        // open without one.
        return hub.gameDuration >= SecondsWorthAsking || hub.Stats.GatheredResources >= MineralsWorthAsking;
    };
    // A trial of one's own map pays nothing, and the map stays.
    const bool losesPay =
        !isOwnMap && MatchRewards::ArePaidHere() && GameControllerBase::IsRunning() && hasBroughtMuch();
    // Friends go on without who leaves them.
    const bool losesCheckpoint = !isOwnMap && HasCheckpoint() && (button != btnLeave || GoesOnAlone());
    // With nothing to lose, the first press already passes.
    if (asking == button || !(losesPay || losesCheckpoint))
        return true;
    // If another button was asking, it gets its own label back first, so only one question stands
    // at a time.
    ForgetQuestion();
    asking = button;
    button->Get<Text>()->SetText(LocalizationManager::GetText("Are you sure?"));
    std::string loss = losesPay ? LocalizationManager::GetText("OnlyEndPays") : "";
    // Both losses can apply at once; the space goes in only when there is a sentence before it.
    if (losesCheckpoint)
        loss += (loss.empty() ? "" : " ") + LocalizationManager::GetText("CheckpointIsLost");
    missionDesc->SetPlainText(loss);
    return false;
}

void ContextualUIGame::ForgetQuestion() {
    // Cleared and read in one step. With no question open the call ends here and leaves the texts
    // alone.
    const Ref<SceneObject> button = std::exchange(asking, nullptr);
    if (!button)
        return;
    button->Get<LocalizationUIText>()->TranslateText();
    // The loss was written over the mission text, so that has to be restored as well.
    ShowMission();
}

void ContextualUIGame::ResetGame() {
    if (!IsSure(btnResetGame))
        return;
    *GameControllerBase::checkpoint = 0;
    // The checkpoint is already 0 here, so the reload doesn't go on from a later base.
    CoreSceneLoader::instance->ResetLevel();
    CoreSceneLoader::instance->ReloadCurrentLevel();
}

void ContextualUIGame::BackToLobby() {
    if (!IsSure(btnBackToLobby))
        return;
    CoreSceneLoader::instance->ResetLevel();
    CoreSceneLoader::instance->LoadSceneLoader(LobbyLevel);
}

void ContextualUIGame::BackToEditor() {
    // Its button shows only for the player's own map, and there neither loss applies, so this
    // passes at the first press.
    if (IsSure(btnEditor))
        EditOwnMap(PlayedOwnMap());
}

void ContextualUIGame::GoToMainMenu() {
    if (IsSure(btnLeave))
        CorePhotonLauncher::LeaveSession();
}

void ContextualUIGame::SetGameDifficulty(int level) {
    AppSettings& settings = *AppSettings::instance;
    // Compared before anything is applied, as `ApplySettingsNetworked` may change the present
    // difficulty.
    const bool isHarder = level > int(settings.difficulty);
    // A level outside the list of names is neither stored nor written to the room.
    if (level >= 0 && level < std::ssize(AppSettings::DifficultyNames)) {
        settings.defaultDifficulty = AppSettings::Difficulty(level);
        RoomKeys::Difficulty.Write(settings.defaultDifficulty);
        Saved::Write(AppSettings::difficultyPrefKey, settings.defaultDifficulty);
    }
    ApplySettingsNetworked();
    // Or who goes on at a later base after an easier match would win those before it too.
    if (isHarder && *GameControllerBase::checkpoint > 0) {
        // Going from 1 to 2 with a checkpoint of 3 reloads the level; from 2 to 1, or with a
        // checkpoint of 0, the match stays as it is.
        CoreSceneLoader::instance->ResetLevel();
        CoreSceneLoader::instance->ReloadCurrentLevel();
    }
}

void ContextualUIGame::ApplySettingsNetworked() {
    // Set first and read after; the other way round, the read would come before the new choice was
    // in the room's properties.
    GameControllerBase::instance->SetRoomPropertiesFromConfig();
    GameControllerBase::instance->GetRoomPropertiesBase();
}
