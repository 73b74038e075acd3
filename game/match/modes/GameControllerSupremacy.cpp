/*
 * Scores a contest of two teams over the gates of a level and tells each player how it goes. On
 * the master, Rule adds the points before the shared rules of BasesMode run, and a capture is told
 * to all peers through BaseOnNetworkedPVP. The scores reach the others through Progress and
 * TakeProgress, and the master also mirrors them as room properties. Once the match has started,
 * each peer places its own player, while the master places the bots.
 */
#include "game/match/modes/GameControllerSupremacy.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/time/Routine.h"
#include "game/actors/StartCountdown.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/bots/BotController.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/match/Comentator.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/StartingPlaces.h"
#include "game/match/modes/objects/GateTeamVisualizer.h"
#include "game/match/modes/objects/SideColours.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/units/TalvecAISystem.h"

void GameControllerSupremacy::Describe(ClassOf<GameControllerSupremacy>& it) {
    it.Inherits<BasesMode>();
    it.Field("contestedRadius", &GameControllerSupremacy::contestedRadius);
    it.Remote("BaseOnNetworkedPVP", &GameControllerSupremacy::BaseOnNetworkedPVP, From::Master);
}

// ---- The start

void GameControllerSupremacy::Begin() {
    BasesMode::Begin();
    GameControllerBase& hub = *GameControllerBase::instance;
    hub.GameStarted.Add(*this, &GameControllerSupremacy::OnGameStarted);
    // Minus one is neither team, so nobody counts as the winner until the match has ended.
    hub.WinnerTeam = -1;
    // No one gate is what a side fights for.
    hub.MainObjective = nullptr;
    if (!stages.front()->attackGroups.empty())
        hub.waveManager->attackGroups = stages.front()->attackGroups;
    for (const Ref<StageConfig>& stage : stages)
        if (const auto point = stage->mainBase->GetBelow<TeleportSnapPoint>(Inactive::Include))
            point->DisablePoint();
}

void GameControllerSupremacy::OnGameStarted() {
    // The flag is set by the same call that tests it, so a second start signal moves nobody back
    // to the start.
    if (std::exchange(hasPlaced, true))
        return;
    PlayCombatMusic();
    if (Decides())
        for (const Ref<BotController>& bot : FindAll<BotController>())
            MoveBotToSpawnPos(*bot);
    Start(PlacePlayer());
}

Routine GameControllerSupremacy::PlacePlayer() {
    // A newcomer hears of the match before it has a body and a team.
    while (!ZelvorCharacter::Local() || !PlayerKeys::Team.Of(network->Room().Me()))
        co_await NextFrame();
    SideColours::ShowAllTo(GameControllerBase::MyTeam());
    MoveToStartingPlace(GameControllerBase::MyTeam());
    // The teams are 0 and 1, so one minus the own team is the rival: 1 - 0 = 1 and 1 - 1 = 0.
    ForbidBuildingAtStartsOf(1 - GameControllerBase::MyTeam());
}

void GameControllerSupremacy::MoveBotToSpawnPos(const BotController& bot) const {
    const Ref<SceneObject> place = StartingPlaceOf(bot);
    if (!place)
        return;
    // Only the heading of the spawn point is used; a tilted one would tilt the bot too.
    bot.botTalvec->transform.SetRotation(Quaternion::Look(place->transform.Forward().Flat()));
    bot.MoveBotToPosition(place->transform.Position());
}

void GameControllerSupremacy::PlayCombatMusic() const {
    if (const Ref<LevelMusicManager> music = LevelMusicManager::instance; music && !music->IsPlaying())
        music->PlayClip("combat");
}

// ---- On every peer

ValueList GameControllerSupremacy::Progress() const {
    // What BasesMode writes comes first, then team 0's score and team 1's. TakeProgress has to
    // read in this same order.
    ValueList progress = BasesMode::Progress();
    progress.push_back(timeScoreTeam1);
    progress.push_back(timeScoreTeam2);
    return progress;
}

void GameControllerSupremacy::TakeProgress(StateReader& progress) {
    constexpr int Most = 100'000'000;
    BasesMode::TakeProgress(progress);
    // A received score is held between 0 and Most, whatever was sent.
    for (int* score : {&timeScoreTeam1, &timeScoreTeam2})
        *score = std::clamp(progress.Read<int>(), 0, Most);
}

void GameControllerSupremacy::Refresh() {
    BasesMode::Refresh();
    if (Decides())
        MirrorInRoom();
}

void GameControllerSupremacy::Follow() {
    // The announcer's lines for 5 seconds down to 1.
    constexpr int FirstSecond = 5, ItsAlert = 6;
    // The fraction is cut off and one added, so 4.3 seconds left count as second 5 and 0.4 as
    // second 1. Without a holder of all gates it is 0.
    const int second = allBasesOn() ? static_cast<int>(allBasesOnTimer) + 1 : 0;
    // The exchange stands first so that secondSaid follows every change, even to seconds without a
    // line. A broken countdown sets it back to 0, and the next one is spoken again. Second 5 plays
    // alert 6, and second 1 plays alert 10.
    if (std::exchange(secondSaid, second) != second && second > 0 && second <= FirstSecond)
        if (const Ref<Comentator> announcer = object.Get<Comentator>())
            announcer->PlayAlert(ItsAlert + FirstSecond - second);
}

void GameControllerSupremacy::BaseOnNetworkedPVP(int teamId, int stageIndex) {
    // Both numbers come over the network and are used below to pick names and letters, so they are
    // checked before anything is shown.
    if (!IsPlayed() || !IsSide(teamId) || !IsStage(stageIndex))
        return;
    PlayCombatMusic();
    ShowBaseAlert(LocalizationManager::GetText("Captured bases") + " " +
                  LocalizationManager::GetText(teamId == 0 ? "Team 1" : "Team 2") + " " +
                  std::to_string(CountOf(teamId)) + "/" + std::to_string(stages.size()));
    if (const Ref<Comentator> announcer = object.Get<Comentator>(); announcer && allBasesOn())
        announcer->PlayAllBasesOn(teamId);
    else if (announcer)
        announcer->PlayBaseAlert(teamId, stageIndex);

    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig || !rig->HUD)
        return;
    const bool isOurs = teamId == GameControllerBase::MyTeam();
    const std::string letter = GateTeamVisualizer::LetterOf(stageIndex);
    if (allBasesOn())
        isOurs ? rig->HUD->ShowAllBasesCaptured() : rig->HUD->ShowAllBasesCapturedByEnemy();
    else if (isOurs)
        rig->HUD->ShowNewSpecificBaseCaptured(letter);
    else
        rig->HUD->ShowNewSpecificBaseCapturedByEnemy(letter);
}

std::string GameControllerSupremacy::Task() const {
    // When all gates have one owner, gate 0 can speak for the rest.
    const bool hasAll = allBasesOn() && OwnerOf(0) == GameControllerBase::MyTeam();
    return LocalizationManager::GetText(hasAll         ? "Hold all bases"
                                        : allBasesOn() ? "Take a base back"
                                                       : "Hold more bases than the rivals");
}

std::string GameControllerSupremacy::WhyItEnded() const {
    const GameControllerBase& hub = *GameControllerBase::instance;
    // The text is for a win by holding all gates. The winner must own them and the countdown must
    // be down to its last second; otherwise the match was decided in another way and the reason
    // stays empty.
    if (!allBasesOn() || OwnerOf(0) != hub.WinnerTeam || allBasesOnTimer > 1)
        return "";
    return hub.LastGameWon ? "Team0WinsSupremacy" : "Team1WinsSupremacy";
}

bool GameControllerSupremacy::IsGateContested(const Transform& gate, int team) const {
    return std::ranges::any_of(GameControllerBase::instance->players, [&](const Ref<ZelvorCharacter>& one) {
        // Empty entries in the list are passed over. A rival at exactly contestedRadius still
        // counts as near.
        return one && one->teamId != team &&
               Distance(one->GetFollowPosition(), gate.Position()) <= contestedRadius;
    });
}

// ---- As the master

void GameControllerSupremacy::Rule() {
    UpdateTeamsScore();
    BasesMode::Rule();
}

void GameControllerSupremacy::UpdateTeamsScore() {
    // The order of the tests matters: the counter runs down only while some gate is held and no
    // start countdown is on, so neither of those times earns points later.
    if (CountOf(0) + CountOf(1) == 0 || AreCountedDownToStart() || (timeScoreCounter -= FrameTime()) > 0)
        return;
    // Adding 1 instead of setting it keeps the overshoot. A counter at -0.02 goes on from 0.98, so
    // the rate stays at one step a second. With gates held 3 to 2, a step gives 3 and 2 points.
    timeScoreCounter += 1;
    timeScoreTeam1 += CountOf(0);
    timeScoreTeam2 += CountOf(1);
    MirrorInRoom();
}

void GameControllerSupremacy::MirrorInRoom() const {
    ValueTable table{RoomKeys::Team1Bases.Is(std::to_string(CountOf(0))),
                     RoomKeys::Team2Bases.Is(std::to_string(CountOf(1))),
                     RoomKeys::TimeScoreTeam1.Is(std::to_string(timeScoreTeam1)),
                     RoomKeys::TimeScoreTeam2.Is(std::to_string(timeScoreTeam2))};
    // Each gate gets a key of its own, made of its index and a common ending, with the owner as
    // text.
    for (int gate = 0; gate < std::ssize(owners); ++gate)
        table[std::to_string(gate) + RoomKeys::AfterGateIndex] = std::to_string(owners[gate]);
    network->Client().SetRoomProperties(table);
}

void GameControllerSupremacy::TellCapture(int gate, int team) {
    // The remote method takes the team first and the gate second, the reverse of this method's
    // parameters.
    Call(To::All, &GameControllerSupremacy::BaseOnNetworkedPVP, team, gate);
}

void GameControllerSupremacy::WinWithAllBases(int team) {
    GameControllerBase::instance->SetGameEndedTeams(team);
}
