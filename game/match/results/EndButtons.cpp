/*
 * Decides which ways on from the end board are offered, and carries out the one that is pressed.
 * ShowButtons comes first: it subscribes to changes in the room, sets the buttons by Refresh and
 * reveals them later. Players who are not master only write their wish into their room properties;
 * the master's peer counts these wishes and may start a delay that plays again unasked. A
 * difficulty picked in the dialog waits in chosenDifficulty until PlayAgain applies it. Every way
 * to another scene ends in a scene loader, the editor or leaving the session.
 */
#include "game/match/results/EndButtons.h"

#include <utility>

#include "engine/network/Network.h"
#include "engine/panels/Button.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Group.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Text.h"
#include "game/editor/EditorTravel.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/ShortName.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/PlayedLevel.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/world/WorldBuilder.h"

namespace {

constexpr int OfferedDifficulties = 4;
/// So long all others wait for a master who does nothing.
constexpr float SecondsOfWaiting = 30;

/// A null pointer unless the campaign goes on with a level that is open and that this build has.
const AppSettings::LevelsData* OpenNextLevel() {
    // Three things can end the search: the match was no known level, the following one is not
    // unlocked, or it cannot be played here. Callers must expect null.
    const AppSettings& settings = *AppSettings::instance;
    const AppSettings::LevelsData* level = PlayedLevel();
    if (!level || !Contains(settings.unlockedLevels, level->nextLevel))
        return nullptr;
    const AppSettings::LevelsData* next = settings.GetLevel(level->nextLevelSceneName);
    return next && AppSettings::CanBePlayed(*next) ? next : nullptr;
}

// Stricter than OpenNextLevel, which BackToLobby uses directly, because its button is offered just
// where the player does not go on alone.
const AppSettings::LevelsData* PlayableNextLevel() {
    return GoesOnAlone() ? OpenNextLevel() : nullptr;
}

// A win in a mode other than the level's default one does not count as its mission.
bool HasWonMission() {
    const AppSettings::LevelsData* level = PlayedLevel();
    return GameControllerBase::instance->LastGameWon && level && level->defaultGameMode == ModeNow().Name();
}

void ChooseLevel(const AppSettings::LevelsData& level) {
    AppSettings::instance->SetSinglePlayerLevelConfig(level);
    AppSettings::instance->currentLevel = level;
}

}  // namespace

void EndButtons::Describe(ClassOf<EndButtons>& it) {
    it.Field("nextLevelBtn", &EndButtons::nextLevelBtn);
    it.Field("backToLobbyBtn", &EndButtons::backToLobbyBtn);
    it.Field("backToEditorBtn", &EndButtons::backToEditorBtn);
    it.Field("backToShipBtn", &EndButtons::backToShipBtn);
    it.Field("playAgainBtn", &EndButtons::playAgainBtn);
    it.Field("waitingForMasterAlert", &EndButtons::waitingForMasterAlert);
    it.Field("whoWantsMore", &EndButtons::whoWantsMore);
    it.Field("difficultyPopUp", &EndButtons::difficultyPopUp);
    it.Field("difficultyChoice", &EndButtons::difficultyChoice);
    it.Method("BtnExit", &EndButtons::BtnExit);
    it.Method("BtnPlayAgain", &EndButtons::BtnPlayAgain);
    it.Method("ChangeGameDifficulty", &EndButtons::ChangeGameDifficulty);
    it.Method("PlayAgain", &EndButtons::PlayAgain);
    it.Method("BackToLobby", &EndButtons::BackToLobby);
    it.Method("BackToEditor", &EndButtons::BackToEditor);
    it.Method("LoadNextMission", &EndButtons::LoadNextMission);
}

void EndButtons::ShowButtons() {
    // Of the match before.
    if (const RoomPlayer& me = network->Room().Me(); PlayerKeys::WantsMore.Of(me))
        PlayerKeys::WantsMore.Clear(me);
    network->MasterChanged.Add(*this, &EndButtons::Refresh);
    network->PlayerEntered.Add(*this, &EndButtons::Refresh);
    network->PlayerLeft.Add(*this, &EndButtons::Refresh);
    network->PropertiesChanged.Add(*this, &EndButtons::ShowWhoWantsMore);
    LocalizationManager::OnLanguageChanged->Add(*this, &EndButtons::ShowWhoWantsMore);
    Refresh();
    // Not at once: a finger that is still on the trigger would press them.
    Delay(2, &EndButtons::Reveal);
}

void EndButtons::Reveal() {
    object.Get<Group>()->SetAlpha(1);
}

// Runs again whenever somebody enters or leaves or the master changes, so it must set each button
// anew. An open next level is offered after a defeat too, but then playing again stays the main
// button.
void EndButtons::Refresh() {
    const bool hasNext = PlayableNextLevel(), goesOn = GameControllerBase::instance->LastGameWon && hasNext;
    nextLevelBtn->SetActive(hasNext);
    nextLevelBtn->Get<Button>()->SetMain(goesOn);
    playAgainBtn->SetMain(!goesOn);
    backToLobbyBtn->SetActive(network->Room().IsMaster() && !GoesOnAlone());
    backToEditorBtn->SetActive(!PlayedOwnMap().empty());
    backToShipBtn->SetActive(true);
    playAgainBtn->object.SetActive(true);
    ShowWhoWantsMore();
    // For the others the button and the alert stay as they are, so who has already asked goes on
    // waiting. Who becomes master gets the button back and loses the alert.
    if (!network->Room().IsMaster())
        return;
    playAgainBtn->SetUsable(true);
    waitingForMasterAlert->SetActive(false);
}

void EndButtons::ShowWhoWantsMore() {
    const KnownRoom& room = network->Room();
    std::string who;
    std::size_t count = 0;
    // One who asks is shown by name; from the second on, the number replaces it. The own wish is
    // left out, since the master's consent is the press itself.
    for (const auto& [number, player] : room.Players())
        if (number != room.Me().number && PlayerKeys::WantsMore.Of(player).value_or(false))
            who = ++count > 1 ? std::to_string(count) : ShortName(player.nick);
    whoWantsMore->object.SetActive(room.IsMaster() && !who.empty());
    whoWantsMore->SetPlainText(LocalizationManager::GetText("Play again") + ": " + who);

    // With 4 players, 3 wishes and the master make 4, and the wait begins. Alone in the room the
    // count is 0, so nothing is ever awaited.
    const bool isAwaited = room.IsMaster() && count > 0 && count + 1 == room.Players().size();
    // Only a change starts or cancels the delay; otherwise each further change of properties would
    // start another. If a fifth player enters, 3 + 1 is no longer 5, and the delay is cancelled.
    if (std::exchange(wasAwaited, isAwaited) == isAwaited)
        return;
    if (isAwaited)
        Delay(SecondsOfWaiting, &EndButtons::PlayAgainUnasked);
    else
        CancelDelays(&EndButtons::PlayAgainUnasked);
}

void EndButtons::BtnExit() {
    CorePhotonLauncher::LeaveSession();
}

void EndButtons::BtnPlayAgain() {
    // The written wish reaches ShowWhoWantsMore on the master's peer as a change of properties. It
    // stays until ShowButtons clears it at the next end board.
    if (!network->Room().IsMaster()) {
        PlayerKeys::WantsMore.Write(network->Room().Me(), true);
        waitingForMasterAlert->SetActive(true);
        playAgainBtn->SetUsable(false);
        return;
    }
    if (!IsDifficultyFree())
        return PlayAgain();

    // Custom can be kept, but not chosen.
    const int current = static_cast<int>(AppSettings::instance->difficulty);
    std::vector<std::string> titles;
    // At a current index of 2 this gives the titles 0 to 3; at 4 it adds a fifth, so that
    // ShowIndex finds its entry.
    for (int i = 0; i < OfferedDifficulties || i == current; ++i)
        titles.push_back(
            LocalizationManager::GetText(std::string(NameOf(static_cast<AppSettings::Difficulty>(i)))));
    difficultyChoice->SetTitles(titles);
    // Who has lost may have missed what it was about.
    const std::string advice = GameControllerBase::instance->LastGameWon ? "" : PlayedMission() + "<br><br>";
    difficultyPopUp->SetText(advice + LocalizationManager::GetText("Difficulty"));
    difficultyPopUp->Open();
    difficultyChoice->ShowIndex(current);
    // -1 stands for no choice, and PlayAgain then leaves the difficulty alone. It is set last, so
    // that showing the current entry could not count as a choice.
    chosenDifficulty = -1;
}

void EndButtons::ChangeGameDifficulty(int num) {
    chosenDifficulty = num;
}

void EndButtons::PlayAgainUnasked() {
    // The master may have looked at another, and closed the dialog.
    chosenDifficulty = -1;
    PlayAgain();
}

// The comparison needs the old difficulty, so it comes before the assignment. From 0 to 2 the
// level is reset first; from 2 to 1 its progress stays. An index of 4 or more is never written,
// which keeps the current setting.
void EndButtons::PlayAgain() {
    // Or one base held at the new difficulty would win all the others too.
    if (chosenDifficulty > static_cast<int>(AppSettings::instance->difficulty))
        CoreSceneLoader::instance->ResetLevel();
    if (chosenDifficulty >= 0 && chosenDifficulty < OfferedDifficulties) {
        AppSettings::instance->difficulty = static_cast<AppSettings::Difficulty>(chosenDifficulty);
        RoomKeys::Difficulty.Write(AppSettings::instance->difficulty);
    }
    CoreSceneLoader::instance->ReloadCurrentLevel();
}

void EndButtons::BackToLobby() {
    // It offers what was chosen last, and who has won wants to go on.
    if (const AppSettings::LevelsData* next = HasWonMission() ? OpenNextLevel() : nullptr)
        ChooseLevel(*next);
    CoreSceneLoader::instance->ResetLevel();
    CoreSceneLoader::instance->LoadSceneLoader(LobbyLevel);
}

void EndButtons::BackToEditor() {
    EditOwnMap(PlayedOwnMap());
}

// Asks anew instead of relying on what Refresh found, as the level may no longer be on offer when
// the button is pressed.
void EndButtons::LoadNextMission() {
    const AppSettings::LevelsData* open = PlayableNextLevel();
    if (!open)
        return;
    // A copy, because ChooseLevel changes the settings from which the pointer came, and the scene
    // name is still needed at the end.
    const AppSettings::LevelsData next = *open;
    *GameControllerBase::checkpoint = 0;
    // Level and state are set before the room properties are written and the scene is loaded, so
    // that both steps already find the next level in the settings.
    ChooseLevel(next);
    AppSettings::instance->gameState = GameState::WaitingToStart;
    GameControllerBase::instance->SetRoomPropertiesFromConfig();
    CoreSceneLoader::instance->LoadSceneLoader(next.sceneName);
}
