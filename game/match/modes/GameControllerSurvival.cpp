/*
 * Leads the living players from beacon to beacon and at last aboard a ship. On the master, Rule
 * takes at most one of its steps a frame: it reaches a beacon when enough players have gathered,
 * calls the ship when the extraction timer has run out, or ends the match as won when enough are
 * at the open ship. Publish sends the new state out and TakeProgress sets it on the others.
 * Refresh fits beacon, beam and radar to that state, while Follow counts who has gathered and runs
 * the wait for stragglers on each peer.
 */
#include "game/match/modes/GameControllerSurvival.h"

#include <cmath>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/StartingPlaces.h"
#include "game/match/modes/objects/Beacon.h"
#include "game/match/results/PlayedLevel.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/ships/ExtractionShipController.h"
#include "game/world/WorldBuilder.h"

namespace {

/// They say what to do, when to go on and when the ship is called, and let the fallen come back.
bool HasLessons() {
    return PlaceRules::Here().hasLessons;
}

/// On its ramp, in its hold or on a seat; there is no other vehicle. Who flies past it is not.
bool IsAboard(const ZelvorCharacter& player, const Transform& ship) {
    constexpr float HalfWidth = 1.8f, Nose = 5, FootOfRamp = -7.5f, Height = 3.4f, Sole = 0.3f;
    if (player.isInVehicle)
        return true;
    // In a headset one may stand anywhere in the room.
    const Vector3 head = ship.PointToLocal(player.Avatar->transform.Position());
    const float feet = ship.PointToLocal(player.transform.Position()).y;
    // Width and length are tested at the head, and height at the feet. In the ship's own space a
    // head at x 1.5 and z -7 is on board, and one at x 2 is beside it. Who is in the air while
    // jumping does not count.
    return !player.jumping && std::abs(head.x) < HalfWidth && head.z > FootOfRamp && head.z < Nose &&
           feet > -Sole && feet < Height;
}

}  // namespace

void GameControllerSurvival::Describe(ClassOf<GameControllerSurvival>& it) {
    it.Inherits<StagedMode>();
    it.Field("extractionShipTimer", &GameControllerSurvival::extractionShipTimer);
    it.Field("alertClips", &GameControllerSurvival::alertClips);
    it.Field("shipLocalizator", &GameControllerSurvival::shipLocalizator);
    it.Remote("BringAlong", &GameControllerSurvival::BringAlong, From::Master);
    it.Remote("NewtworkLoadStageConfigSurvival", &GameControllerSurvival::NewtworkLoadStageConfigSurvival,
              From::Master);
}

float GameControllerSurvival::GetExtractionTimer(bool getDefault) const {
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    // A map without rules, or with a time of 0 or less, falls back to the mode's own field.
    return map && map->survivalExtractionTimer > 0 ? static_cast<float>(map->survivalExtractionTimer)
                                                   : extractionShipTimer;
}

// ---- On every peer

void GameControllerSurvival::Begin() {
    constexpr float SecondsBetweenWaves = 100;
    StagedMode::Begin();
    GameControllerBase& hub = *GameControllerBase::instance;
    hub.waveManager->waveInterval = SecondsBetweenWaves;
    hub.GameStarted.Add(*this, &GameControllerSurvival::OnGameStarted);
    hub.GameEnded.Add(*this, &GameControllerSurvival::LeaveWithShip);
    if (!HasLessons())
        checkPointReached.Add(*SoundManager::instance, &SoundManager::PlayWaveCleared);
    EscortModeWarpgateHealthConfig();
    extractionTimer = GetExtractionTimer(false);
    // A level that starts at its last stage has no further beacon to go to, so the wait for the
    // ship begins at once. For a latecomer, progress that has already arrived is taken in after
    // Begin and replaces these first values.
    waitingForPlayers = !IsLastStage();
    waitingForExtraction = IsLastStage() && !HasLessons();
}

void GameControllerSurvival::OnGameStarted() {
    // The flag is set on the first start signal whatever the other tests say. Past the first stage
    // nobody is sent back to the beginning; PlaceOfNewcomers names a place there instead.
    if (!std::exchange(hasPlaced, true) && currentLevel == 0 && !HasLessons())
        MoveToStartingPlace(0);
}

ValueList GameControllerSurvival::Progress() const {
    ValueList progress = StagedMode::Progress();
    // The order is that in which TakeProgress reads. The ship goes as its network id, with 0 for
    // none, and the timer in whole seconds, so that it does not count as a change each frame.
    progress.push_back(waitingForExtraction);
    progress.push_back(WriteSeconds(extractionTimer));
    progress.push_back(extractionShip ? extractionShip->object.Get<NetworkView>()->id : 0);
    return progress;
}

void GameControllerSurvival::TakeProgress(StateReader& progress) {
    StagedMode::TakeProgress(progress);
    waitingForExtraction = progress.Read<bool>();
    extractionTimer = ReadSeconds(progress);
    // An id that finds no object here leaves the ship empty. Whether it can be boarded is not sent
    // but asked of the ship itself.
    const Ref<NetworkView> ship = NetworkView::Find(progress.Read<int>());
    extractionShip = ship ? ship->object.Get<ExtractionShipController>() : nullptr;
    boardShip = extractionShip && extractionShip->IsBoarding();
}

void GameControllerSurvival::Refresh() {
    AppSettings& settings = *AppSettings::instance;
    settings.waveTrigger = isFinalState ? WaveTrigger::External : WaveTrigger::FixedInterval;
    settings.durationType = DurationType::Endless;
    // Once the match is over no ship is awaited, so its voice and countdown stop too.
    if (settings.gameState == GameState::GameEnded)
        waitingForExtraction = false;
    StagedMode::Refresh();
    // The radar points at it.
    GameControllerBase::instance->MainObjective = BaseOf(ShownBase() < 0 ? currentLevel : ShownBase());

    if (const Ref<SceneObject> base = BaseOf(ShownBase()))
        if (const Ref<Beacon> beacon = base->Get<Beacon>())
            beacon->SetAwaitsPlayers(waitingForPlayers && !HasLessons());
    // The beam stands at the last stage until the ship is called or the match ends. Refresh may
    // run many times, so both branches look at whether the beam is there before they create or
    // remove it.
    const bool isShipAwaited = IsLastStage() && !extractionShip && settings.gameState != GameState::GameEnded;
    if (isShipAwaited && !shipBeam && shipLocalizator)
        shipBeam = Create(*shipLocalizator, {.position = BaseOf(currentLevel)->transform.Position()});
    else if (!isShipAwaited && shipBeam)
        shipBeam->Destroy();
    if (extractionShip && GameControllerBase::IsRunning())
        TellOfShip();
}

void GameControllerSurvival::TellOfShip() {
    // Whoever fights with the back to it would miss it.
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // The flag is tested last and so is set only once there is a HUD to show the message. Without
    // one, a later Refresh tries again, and the prize is not taken before that either.
    if (!rig || !rig->HUD || std::exchange(hasToldOfShip, true))
        return;
    if (!HasLessons())
        rig->HUD->ShowShipComing();
    TakePrize();
}

int GameControllerSurvival::ShownBase() const {
    if (IsLastStage() || AppSettings::instance->gameState == GameState::WaitingToStart)
        return -1;
    // The flag adds 0 or 1. While players are to move on from stage 1 the beacon of stage 2 is
    // shown, and while they hold out there it is that of stage 1.
    return currentLevel + waitingForPlayers;
}

void GameControllerSurvival::AimWaves() {
    // Each enemy draws a living player as it comes; this is for when there is none.
    GameControllerBase::instance->waveManager->SetWavesTarget(BaseOf(currentLevel));
}

std::optional<StagedMode::WayToShow> GameControllerSurvival::WayNow() const {
    if (extractionShip)
        return WayToShow{.goal = extractionShip->object};
    return waitingForPlayers ? std::optional(WayToShow{}) : std::nullopt;
}

void GameControllerSurvival::Follow() {
    if (waitingForExtraction)
        voice.Say(alertClips, extractionTimer);
    const Ref<SceneObject> goal = GatheringPlace();
    const Gathering gathering = goal ? GatheredAt(goal->transform.Position()) : Gathering();
    const bool isWaiting = extractionShip ? boardShip : waitingForPlayers;
    // The clock runs only while at least half are there and somebody is missing; in any other case
    // it goes back to LongestWait. With 4 players 2 are enough, with 3 it also takes 2, as one
    // alone gives 2 < 3.
    secondsToWait = isWaiting && gathering.IsHalfThere() && !gathering.IsComplete()
                        ? secondsToWait - FrameTime()
                        : LongestWait;
    if (extractionShip && boardShip)
        extractionShip->ShowSlots(gathering.players, gathering.present);
    else if (goal && goal->Get<Beacon>())
        goal->Get<Beacon>()->ShowSlots(gathering.players, gathering.present);
}

Ref<SceneObject> GameControllerSurvival::GatheringPlace() const {
    return extractionShip ? Ref<SceneObject>(extractionShip->object) : BaseOf(ShownBase());
}

bool GameControllerSurvival::CanGoOn(const Gathering& gathering) const {
    // A full group may go on at once. Half a group must still be there when its wait is over,
    // since secondsToWait starts anew as soon as too few are left. Nobody alive means neither
    // holds.
    return gathering.IsComplete() || (gathering.IsHalfThere() && secondsToWait <= 0);
}

void GameControllerSurvival::BringAlong(Vector3 place) {
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    // Each peer moves only its own player. The dead stay where they are, and so does who already
    // stands within the gathering radius.
    if (IsPlausible(place) && me && !me->IsDead &&
        Distance(me->transform.Position(), place) > Beacon::GatheringRadius)
        ZelvorPlayerController::instance->MovePlayerToPosition(place);
}

GameControllerSurvival::Gathering GameControllerSurvival::GatheredAt(Vector3 place) const {
    // Who is told to get on board should do so, and not just come near.
    const bool endsAboard = extractionShip && HasLessons();
    Gathering gathering;
    for (const Ref<ZelvorCharacter>& player : GameControllerBase::instance->players) {
        // The dead and those who have left the room are not counted at all, so they cannot keep
        // the living waiting.
        if (!player || player->IsDead || !network->Room().FindPlayer(player->ownerId))
            continue;
        ++gathering.players;
        // The test yields 0 or 1 and is added as such.
        gathering.present += endsAboard
                                 ? IsAboard(*player, extractionShip->transform)
                                 : Distance(player->transform.Position(), place) < Beacon::GatheringRadius;
    }
    return gathering;
}

std::string GameControllerSurvival::Task() const {
    if (HasLessons())
        return "";
    if (isAtCheckPoint)
        return LocalizationManager::GetText("Hold out for the next beacon");
    if (waitingForExtraction)
        return LocalizationManager::GetText("Hold out for the ship");
    if (extractionShip)
        return LocalizationManager::GetText("Gather at the ship");
    return waitingForPlayers ? LocalizationManager::GetText("Gather at the beacon") : "";
}

std::string GameControllerSurvival::Countdown() const {
    if (isAtCheckPoint)
        return HasLessons() ? "" : GetCheckPointTImer();
    // Learners are told when they can board, and not when it comes into view.
    if (HasLessons() && waitingForExtraction)
        return AsClock(extractionTimer +
                       Template("ExtractionShip")->Get<ExtractionShipController>()->arrivalSeconds);
    if (HasLessons() && extractionShip && !extractionShip->IsBoarding())
        return AsClock(extractionShip->SecondsToLand());
    // shipLeavesAt is a moment and not a span, so the present time is taken off, and the result is
    // held at 0 once that moment has passed.
    if (extractionShip && shipLeavesAt > 0)
        return AsClock(std::max(float(shipLeavesAt - Game::Current()->clock.Now()), 0.0f));
    if (waitingForExtraction)
        return GetExtractionTimerFormat();
    // A value below LongestWait means that the wait for stragglers is running; at the full value
    // there is nothing to show.
    return secondsToWait < LongestWait ? AsClock(secondsToWait) : "";
}

std::string GameControllerSurvival::WhyItEnded() const {
    // Who is alone may have left units outside.
    if (GameControllerBase::instance->LastGameWon)
        return IsSinglePlayerMode() ? "YouAboard" : "Everybody is aboard";
    return IsSinglePlayerMode() ? "YouDead" : "TeamDead";
}

bool GameControllerSurvival::IsShipLeaving() const {
    return extractionShip && extractionShip->HasAsGoodAsLanded() && GameControllerBase::instance->LastGameWon;
}

void GameControllerSurvival::LeaveWithShip() {
    // This is called at any end of the match, also a lost one or one before the ship came, and
    // then the ship is left alone.
    if (IsShipLeaving())
        extractionShip->TakeOff();
}

std::optional<Vector3> GameControllerSurvival::PlaceOfNewcomers() const {
    // No place is given at the first stage. Later it is the first spawn point of the present
    // stage, which must have one, as at() throws otherwise.
    if (currentLevel == 0)
        return {};
    return stages.at(currentLevel)->playerSpawnPoints.at(0)->transform.Position();
}

float GameControllerSurvival::SecondsToSeeTheEnd() const {
    constexpr float UntilTheShipIsFarAway = 7.4f;
    return IsShipLeaving() ? UntilTheShipIsFarAway : 0;
}

void GameControllerSurvival::ChangeToFinalState() {
    WaveManager& director = *GameControllerBase::instance->waveManager;
    // The flag has to be set before Refresh, which reads it to switch the waves from a fixed
    // interval to an outside trigger.
    isFinalState = true;
    // With 5 waves the index becomes 4; with none it is held at 0 and not -1.
    director.currentWaveIndex = std::max(static_cast<int>(director.waves.size()) - 1, 0);
    Refresh();
}

// ---- As the master

void GameControllerSurvival::Rule() {
    GameControllerBase& hub = *GameControllerBase::instance;
    const Ref<SceneObject> goal = GatheringPlace();
    const Gathering gathering = GatheredAt(goal ? goal->transform.Position() : Vector3());
    RestAtCheckPoint();
    // The chain does one thing a frame, and the timer for the ship is counted down only in its own
    // test, so it stands still while players are still awaited at a beacon.
    if (waitingForPlayers && goal && IsTimeToLook() && CanGoOn(gathering))
        ReachBeacon();
    else if (waitingForExtraction && (extractionTimer -= FrameTime()) <= 0)
        CallShip();
    else if (extractionShip && extractionShip->IsBoarding() && CanGoOn(gathering))
        hub.SetGameEnded(true);
    // The last master may have left in the moment of the start.
    else if (hub.waveManager->state == WaveManager::Spawnstate::WaitingToStart)
        hub.StartGameBase();
}

void GameControllerSurvival::ReachBeacon() {
    // The place depends on currentLevel and waitingForPlayers, so the stragglers are sent for
    // before the checkpoint is dealt with.
    Call(To::All, &GameControllerSurvival::BringAlong, PlaceBefore(*GatheringPlace())->transform.Position());
    ReachCheckPoint();
    waitingForExtraction = IsLastStage() && !HasLessons();
    extractionTimer = GetExtractionTimer(false);
    // The extraction state is set first, so that the others get it together with the new stage in
    // one message.
    Publish();
    TellStage(false);
    // What is left of the last wave would come from behind, or leave it quiet here for a minute and more.
    GameControllerBase::instance->waveManager->BeginAnew();
    TellCheckPoint();
}

void GameControllerSurvival::CallShip() {
    constexpr Vector3 BesideTheBeacon{0, 0, 2};
    // It comes from behind the beacon.
    const Transform& beacon = BaseOf(currentLevel)->transform;
    extractionShip =
        network
            ->Create("ExtractionShip", beacon.PointToWorld(BesideTheBeacon), beacon.Rotation(), OwnedBy::Room)
            ->Get<ExtractionShipController>();
    waitingForExtraction = false;
    // It is sent once the ship exists and the wait is off, so the others learn its id and stop
    // waiting in the same step.
    Publish();
}

void GameControllerSurvival::TellStage(bool showWay) {
    Call(To::All, &GameControllerSurvival::NewtworkLoadStageConfigSurvival, currentLevel, showWay);
}
