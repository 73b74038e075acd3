/*
 * Takes a match from wave to wave. The state goes from WaitingToStart over GameStarting to
 * Spawning and CoolDown, and only the master counts time and starts waves. It changes its books
 * first, then Tell shares them and calls a remote method on everyone, where events are raised and
 * music changes. The fallen are gathered once a frame from aliveEnemies and taken off
 * pendingToKill; when only captives are left in that count, the wave is complete. A new master
 * calls TakeOver to rebuild its lists from the scene and go on from the shared books.
 */
#include "game/match/WaveManager.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/time/Routine.h"
#include "game/actors/StartCountdown.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/MatchMode.h"
#include "game/match/waves/WaveEnemy.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/units/TalvecAISystem.h"
#include "game/world/WorldBuilder.h"

namespace {

/// The time between two flights is up to this share longer.
constexpr float FlightSpread = 0.3f;

GameControllerBase& HubOfWaves() {
    return *GameControllerBase::instance;
}

void PlayLevelMusic(const std::string& key) {
    if (LevelMusicManager::instance)
        LevelMusicManager::instance->PlayClip(key);
}

// A won versus match changes to the victory music; in other cases the music stops. The voice is
// kept for a real defeat, neither won nor drawn, in modes whose board doesn't tell it already.
void PlayEndOfMatch(bool hasWon) {
    const AppSettings& settings = *AppSettings::instance;
    if (hasWon && settings.IsPlayingInVersusMode())
        return PlayLevelMusic("victory");
    if (LevelMusicManager::instance)
        LevelMusicManager::instance->StopMusic();
    const bool hasLost = !hasWon && !HubOfWaves().IsDrawn();
    if (hasLost && !ModeNow().isDefeatToldByBoard && SoundManager::instance)
        SoundManager::instance->PlayVoice("Defeat");
}

bool IsGoneOrDead(const Ref<ZelvorActor>& actor) {
    return !actor || actor->IsDead;
}

/// Counts down, and says when it has begun anew.
bool IsFlightDue(float& timer, float period, float seconds) {
    // The new time is drawn afresh and the overshoot is dropped: a period of 60 gives a next
    // flight after 60 to 78 seconds.
    if ((timer -= seconds) > 0)
        return false;
    timer = period * dice->Float(1, 1 + FlightSpread);
    return true;
}

/// All networked objects go when the room or its scene does, and that is no victory.
bool DirectsWaves() {
    return network->Client().IsInRoom() && network->Room().IsMaster() && !network->IsLoadingScene();
}

}  // namespace

void WaveManager::Describe(ClassOf<WaveManager>& it) {
    it.Inherits<WaveSpawner>();
    it.Inherits<WaveFiles>();
    // OnFirstFrame uses the controller without asking whether it is there, so the controller has
    // to come first.
    it.RunsAfter<GameControllerBase>();
    it.Field("enemyKinds", &WaveManager::enemyKinds);
    it.Field("secondaryTargets", &WaveManager::secondaryTargets);
    it.Field("gameStartCoolDown", &WaveManager::gameStartCoolDown);
    it.Field("startOnWaveIndex", &WaveManager::startOnWaveIndex);
    it.Field("externalSpawn", &WaveManager::externalSpawn);
    it.Field("rewards", &WaveManager::rewards);
    it.Field("probOfKillReward", &WaveManager::probOfKillReward);
    it.Field("dropShipPeriod", &WaveManager::dropShipPeriod);
    it.Field("defaultDropShipPeriod", &WaveManager::defaultDropShipPeriod);
    it.Field("callEagle", &WaveManager::callEagle);
    it.Field("eaglePeriod", &WaveManager::eaglePeriod);

    it.Event("GameStartingEvent", &WaveManager::GameStartingEvent);
    it.Event("WaveStartedEvent", &WaveManager::WaveStartedEvent);
    it.Event("AliensComeEvent", &WaveManager::AliensComeEvent);
    it.Event("WaveClearedEvent", &WaveManager::WaveClearedEvent);
    it.Event("BossKilledEvent", &WaveManager::BossKilledEvent);
    it.Event("DropshipRewardEvent", &WaveManager::DropshipRewardEvent);

    it.Remote("SetNetworkGameStarted", &WaveManager::SetNetworkGameStarted, From::Master);
    it.Remote("SetNetworkGameSpawning", &WaveManager::SetNetworkGameSpawning, From::Master);
    it.Remote("SetNetworkGameWaveCompleted", &WaveManager::SetNetworkGameWaveCompleted, From::Master);
    it.Remote("SetNetworkGameCooldown", &WaveManager::SetNetworkGameCooldown, From::Master);
    it.Remote("SetNetworkLastWaveCompleted", &WaveManager::SetNetworkLastWaveCompleted, From::Master);
    it.Remote("SetNetworkNestsFallen", &WaveManager::SetNetworkNestsFallen, From::Master);
    it.Remote("EnemyKilledNetwork", &WaveManager::EnemyKilledNetwork, From::Master);
    it.Remote("BossKilledNetwork", &WaveManager::BossKilledNetwork, From::Master);
}

// ---- Setting up

void WaveManager::OnFirstFrame() {
    const AppSettings& settings = *AppSettings::instance;
    PlayLevelMusic("desert");
    HubOfWaves().GameStarted.Add(*this, &WaveManager::OnGameStarted);
    HubOfWaves().GameEnded.Add(*this, &WaveManager::OnGameEnded);

    totalDurationMins = settings.GameDuration;
    dropShipPeriod = GetDropShipPeriod(false);
    // With a WorldBuilder, neither targets nor waves are set up here; SetWavesTarget and
    // LoadConfig do that work when they are called from elsewhere.
    if (WorldBuilder::instance)
        return;
    RefreshTargetListeners();
    // Done before ReadWaves, so that a level without insane waves has the hard ones in their
    // place.
    if (waveConfigJsonInsane.IsNone())
        waveConfigJsonInsane = waveConfigJsonHard;
    if (const std::optional<WaveManagerConfig> config = ReadWaves())
        LoadConfig(*config);
}

void WaveManager::LoadConfig(const WaveManagerConfig& config) {
    std::vector<Wave> playable = PlayableWaves(config.waves, enemyKinds);
    if (playable.empty())
        return LogWarning("None of these waves has enemies of a known kind, so the level keeps its own");
    waves = std::move(playable);
    // At least one wave is there by now, so this can only cut the list and never adds an empty
    // wave.
    if (AppSettings::instance->OnlyOneEnemy)
        waves.resize(1);
}

// Without map rules the present period stays as it is. With them, a frequency of zero or less
// means that the default period holds.
float WaveManager::GetDropShipPeriod(bool getDefault) const {
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    if (!map)
        return dropShipPeriod;
    return static_cast<float>(map->dropshipFrequency > 0 ? map->dropshipFrequency : defaultDropShipPeriod);
}

void WaveManager::AddResources(int additional) {
    HubOfWaves().purse.minerals += static_cast<float>(additional);
}

// ---- Targets

void WaveManager::SetWavesTarget(Ref<SceneObject> newTarget) {
    possibleTargets.clear();
    target = newTarget;
    RefreshTargetListeners();
}

// Takes the handler off the actors watched so far before adding it to the present ones. Without
// that, a target kept through a change would report its death twice, and an old one could still
// end the match.
void WaveManager::RefreshTargetListeners() {
    for (const Ref<ZelvorActor>& actor : std::exchange(watchedTargets, {}))
        if (actor)
            actor->DeathEvent.Remove(*this, &WaveManager::TargetDestroyed);
    // A copy, so that adding the main target leaves the secondaryTargets field as it was.
    std::vector<Ref<SceneObject>> all = secondaryTargets;
    all.push_back(target);
    for (const Ref<SceneObject>& one : all)
        if (const Ref<ZelvorActor> actor = one ? one->Get<ZelvorActor>() : nullptr) {
            actor->DeathEvent.Add(*this, &WaveManager::TargetDestroyed);
            watchedTargets.push_back(actor);
        }
}

void WaveManager::TargetDestroyed() {
    // The others hear of it from the master, whose health holds.
    if (IsMine() && ModeNow().isBaseDefended)
        HubOfWaves().SetGameEnded(false);
}

// ---- Start and end

void WaveManager::OnGameStarted() {
    // A newcomer has missed the start of this wave.
    if (state == Spawnstate::Spawning && !IsMine())
        PlayLevelMusic("combat");
    // A second press of the start button, or the end of a pause, begins nothing anew.
    const bool isHeld = MatchMode::played && MatchMode::played->HoldsWaves();
    if (IsMine() && state == Spawnstate::WaitingToStart && !isHeld)
        Tell(&WaveManager::SetNetworkGameStarted);
}

void WaveManager::SetNetworkGameStarted() {
    // Must come first: it sets waveCountdown to the rest between waves, which gameStartCoolDown
    // then replaces.
    WaitForStart();
    // With a last index of 4, a start on 7 becomes 4. The inner max keeps the upper bound from
    // falling below zero, which std::clamp does not allow.
    currentWaveIndex = std::clamp(startOnWaveIndex, 0, std::max(LastIndex(), 0));
    waveCountdown = gameStartCoolDown;
    state = Spawnstate::GameStarting;
    GameStartingEvent.Raise();
}

// Goes back to before the start. The books are shared last, so that they carry the reset values.
void WaveManager::StopWaves() {
    StopRoutines();
    state = Spawnstate::WaitingToStart;
    currentWaveIndex = pendingSpawners = 0;
    WaitForStart();
    ShareBooks();
}

// Unlike StopWaves, this leaves the state at GameStarting, so StartDueWave opens the first wave
// once gameStartCoolDown is over. pendingToKill isn't reset, as StartWave takes it from the
// enemies still alive.
void WaveManager::BeginAnew() {
    StopRoutines();
    currentWaveIndex = enemiesLeftToSpawn = bossesLeftToSpawn = 0;
    waveCountdown = gameStartCoolDown;
    state = Spawnstate::GameStarting;
    ShareBooks();
}

void WaveManager::OnGameEnded() {
    // From here on CheckCompleted lets late deaths pass without completing a wave.
    state = Spawnstate::WaitingToStart;
    StopRoutines();
    // The one whose blow has ended the match is still in the middle of it.
    Delay(0, &WaveManager::DestroyRemainingAliveEnemies);
    PlayEndOfMatch(HubOfWaves().LastGameWon);
}

void WaveManager::DestroyRemainingAliveEnemies() {
    if (!IsMine())
        return;
    // Emptied before anything is destroyed, so that CollectFallen doesn't take the removed enemies
    // for kills, with news and rewards.
    aliveEnemies.clear();
    capturedEnemies.clear();
    for (const Ref<ZelvorActor>& corruptor : std::exchange(aliveCorruptors, {}))
        if (corruptor)
            network->Destroy(corruptor->object);
    // Also those that have died, and would have been taken away in a moment.
    for (const Ref<WaveEnemy>& enemy : FindAll<WaveEnemy>())
        if (enemy && enemy->IsEnlisted())
            network->Destroy(enemy->object);
}

void WaveManager::TakeOver() {
    // The last master may have left between a target's death and the end.
    if (std::ranges::any_of(watchedTargets, IsGoneOrDead))
        TargetDestroyed();
    // Asked after the targets, since a fallen one may just have ended the match.
    if (!GameControllerBase::IsRunning())
        return;
    // The match runs but its start was never told, so it is told now.
    if (state == Spawnstate::WaitingToStart)
        return OnGameStarted();

    // The lists are filled again from the enlisted enemies in the scene, while the counts come
    // from the books.
    aliveEnemies.clear();
    capturedEnemies.clear();
    for (const Ref<WaveEnemy>& enemy : FindAll<WaveEnemy>()) {
        const Ref<ZelvorActor> actor = enemy->object.Get<ZelvorActor>();
        if (!enemy->IsEnlisted() || actor->IsDead)
            continue;
        aliveEnemies.push_back(actor);
        // Captives stand in both lists, because they still count in pendingToKill until they die.
        if (actor->teamId != TalvecAISystem::AlienTeam)
            capturedEnemies.push_back(actor);
    }
    if (pendingToKill <= 0)
        return;

    // What this wave can't spawn is struck from the counts, or the wave would wait for enemies
    // that never come.
    const Wave& wave = CurrentWave();
    if (externalSpawn || wave.enemyTypes.empty())
        enemiesLeftToSpawn = 0;
    if (externalSpawn || wave.bossTypes.empty())
        bossesLeftToSpawn = 0;
    // If 4 enemies and 1 boss are still to spawn and 6 are alive, 11 are expected. A pendingToKill
    // of 12 would then hold one that nobody can kill any more, and the wave would never end.
    const int expected = enemiesLeftToSpawn + bossesLeftToSpawn + static_cast<int>(aliveEnemies.size());
    if (pendingToKill != expected)
        LogInfo("Fixing pendingToKill, was " + std::to_string(pendingToKill) + " now is " +
                std::to_string(expected));
    pendingToKill = expected;
    // Spawning goes on with the remaining counts rather than the whole wave. If it was already
    // done, the last enemy may have died during the change, so completion is checked at once.
    if (IsSpawningWave())
        Start(SpawnWave(wave, enemiesLeftToSpawn, bossesLeftToSpawn));
    else if (state != Spawnstate::CoolDown)
        CheckCompleted();
}

// ---- From wave to wave

void WaveManager::OnFrame() {
    // Before the question of who directs, as everyone keeps these lists free of the dead.
    CollectFallen();

    if (!DirectsWaves())
        return;
    // Refilled every frame, so that no timer runs down before the match starts.
    if (state == Spawnstate::WaitingToStart)
        return WaitForStart();
    if (!GameControllerBase::IsRunning())
        return;
    // Looks at the countdown before this frame's time is taken off, so a wave starts one frame
    // after the countdown has reached zero.
    StartDueWave();
    CountDown();
}

void WaveManager::WaitForStart() {
    waveCountdown = AppSettings::instance->GetWaveCoolDownTime(false);
    gameCountDown = totalDurationMins * 60;
    dropShipTimer = dropShipPeriod;
    eagleTimer = eaglePeriod;
    pendingToKill = enemiesLeftToSpawn = bossesLeftToSpawn = 0;
}

void WaveManager::StartDueWave() {
    const AppSettings& settings = *AppSettings::instance;
    if (waveCountdown > 0 || waves.empty() || settings.waveTrigger == WaveTrigger::External)
        return;
    if (state == Spawnstate::GameStarting || state == Spawnstate::CoolDown) {
        if (state == Spawnstate::CoolDown && ModeNow().isAgainstHive && currentWaveIndex >= LastIndex())
            currentWaveIndex = 0;
        return StartWave();
    }
    // From here on a wave is still being fought when its interval runs out, and the next one comes
    // on top of it.
    if (state != Spawnstate::Spawning || settings.waveTrigger != WaveTrigger::FixedInterval)
        return;
    // With a last index of 4, wave 2 is followed by 3, and 4 by 1. With a single wave, min gives 0
    // and that wave is repeated.
    const bool wasLast = currentWaveIndex >= LastIndex();
    if (wasLast && settings.durationType == DurationType::FixedWaves)
        return Tell(&WaveManager::SetNetworkGameWaveCompleted);
    // The opening wave isn't played again.
    currentWaveIndex = wasLast ? std::min(1, LastIndex()) : currentWaveIndex + 1;
    StartWave();
}

void WaveManager::StartWave() {
    // Filled at the start of the wave, not at its end, so that the interval runs while the enemies
    // are still being fought.
    if (AppSettings::instance->waveTrigger == WaveTrigger::FixedInterval)
        waveCountdown = waveInterval;
    ResetEnemyCounters();
    // Those that are left from the last stage count for this one.
    if (state == Spawnstate::GameStarting)
        pendingToKill = static_cast<int>(aliveEnemies.size());
    // First, so that the books which go out with the news already count its enemies.
    state = Spawnstate::Spawning;
    if (!externalSpawn)
        Start(SpawnWave(CurrentWave()));
    // The hive says itself when it attacks.
    if (state == Spawnstate::Spawning && !ModeNow().isAgainstHive)
        SetGameSpawning();
}

void WaveManager::CountDown() {
    const float seconds = FrameTime();
    // A lesson can hold back only the next wave; flights and the match clock go on.
    if (!OnBoardingManager::instance || !OnBoardingManager::instance->stopWaves)
        waveCountdown = std::max(waveCountdown - seconds, 0.0f);
    if (IsFlightDue(dropShipTimer, dropShipPeriod, seconds))
        DropShipDue.Raise();
    if (callEagle && IsFlightDue(eagleTimer, eaglePeriod, seconds))
        EagleDue.Raise();
    if (!AreCountedDownToStart())
        gameCountDown = std::max(gameCountDown - seconds, 0.0f);
    if (gameCountDown <= 0 && AppSettings::instance->durationType == DurationType::FixedTime)
        HubOfWaves().SetGameEnded(true);
}

void WaveManager::CheckCompleted() {
    // A straggler's death must not count as a wave that has not come yet.
    const bool isResting = state == Spawnstate::CoolDown || state == Spawnstate::GameStarting;
    // With 3 pending and 3 captured, nobody is left to fight and the wave is complete. std::ssize
    // keeps the comparison signed.
    if (pendingToKill <= std::ssize(capturedEnemies) && !externalSpawn && !isResting &&
        state != Spawnstate::WaitingToStart && state != Spawnstate::GameEnded)
        WaveCompleted();
}

void WaveManager::WaveCompleted() {
    const AppSettings& settings = *AppSettings::instance;
    // Set before the branches, since RestBefore only changes index and state and relies on this
    // countdown.
    waveCountdown = settings.GetWaveCoolDownTime(false);
    if (currentWaveIndex < LastIndex() && state != Spawnstate::WaveSpawnCompleted)
        return RestBefore(currentWaveIndex + 1);
    if (settings.waveTrigger == WaveTrigger::OnClear)
        return CompleteLastWave();
    if (state != Spawnstate::Spawning && state != Spawnstate::WaveSpawnCompleted)
        return RestBefore(0);
    // For other durations the state stays Spawning, and under FixedInterval StartDueWave brings
    // the next wave when the countdown ends.
    if (settings.durationType == DurationType::FixedWaves)
        HubOfWaves().SetGameEnded(true);
}

void WaveManager::CompleteLastWave() {
    using enum ModeTraits::AfterLastWave;
    const ModeTraits& mode = ModeNow();
    const DurationType duration = AppSettings::instance->durationType;
    if (mode.afterLastWave == Victory && duration == DurationType::FixedWaves)
        return HubOfWaves().SetGameEnded(true);

    currentWaveIndex = 0;
    if (mode.afterLastWave == FirstWave || (mode.isBaseDefended && duration == DurationType::Endless))
        return RestBefore(0);
    if (mode.afterLastWave != NextStage)
        return;
    // The state isn't changed on this path, so no further wave starts by itself; going on is up to
    // those who hear StageEnded.
    HubOfWaves().StageEnded.Raise();
    Tell(&WaveManager::SetNetworkLastWaveCompleted);
}

// Index and state are set here before the news goes out, so the shared books already name the
// coming wave.
void WaveManager::RestBefore(int nextWave) {
    currentWaveIndex = nextWave;
    state = Spawnstate::CoolDown;
    Tell(&WaveManager::SetNetworkGameCooldown);
}

void WaveManager::Tell(void (WaveManager::*news)()) {
    // Listeners ask which wave it is.
    ShareBooks();
    Call(To::All, news);
}

void WaveManager::SetGameSpawning() {
    Tell(&WaveManager::SetNetworkGameSpawning);
}

void WaveManager::SetNetworkGameSpawning() {
    state = Spawnstate::Spawning;
    WaveStartedEvent.Raise();
    if (DoAliensCome())
        AliensComeEvent.Raise();
    PlayLevelMusic("combat");
}

void WaveManager::SetNetworkGameCooldown() {
    state = Spawnstate::CoolDown;
    SetNetworkLastWaveCompleted();
    PlayLevelMusic("desert");
}

// Leaves the state alone, so that a rest, the end of a stage and fallen nests can all use it.
void WaveManager::SetNetworkLastWaveCompleted() {
    WaveClearedEvent.Raise();
    if (HubOfWaves().announceWaves && SoundManager::instance)
        SoundManager::instance->PlayWaveCleared();
}

void WaveManager::SetNetworkNestsFallen() {
    // True only while the listeners of WaveClearedEvent are called, so that they can tell fallen
    // nests from a cleared wave.
    haveNestsFallen = true;
    SetNetworkLastWaveCompleted();
    haveNestsFallen = false;
}

// ---- The fallen

void WaveManager::CollectFallen() {
    // Moves the living to the front in their old order and returns the rest, which are the fallen.
    const auto fallen = std::ranges::stable_partition(aliveEnemies, std::not_fn(IsGoneOrDead));
    if (fallen.empty())
        return;
    // Copied out first, because the erase ends the range they stand in.
    const std::vector<Ref<ZelvorActor>> collected(fallen.begin(), fallen.end());
    aliveEnemies.erase(fallen.begin(), fallen.end());
    std::erase_if(capturedEnemies, IsGoneOrDead);
    if (!DirectsWaves())
        return;
    // Also for one that has vanished without dying no wave must wait.
    pendingToKill = std::max(pendingToKill - static_cast<int>(collected.size()), 0);
    // Comes before CheckCompleted, which may move on to the next wave, while EnemyDied looks for
    // bosses in the wave they fell in. Those that have vanished are counted off but bring no kill.
    for (const Ref<ZelvorActor>& enemy : collected)
        if (enemy)
            EnemyDied(*enemy);
    if (GameControllerBase::IsRunning())
        CheckCompleted();
}

void WaveManager::EnemyDied(ZelvorActor& enemy) {
    const bool isAlwaysABoss = enemy.actorName == "TurtleBoss";
    ++(isAlwaysABoss ? waveKilledBosses : waveKilledEnemies);
    const bool isBoss =
        isAlwaysABoss || std::ranges::any_of(CurrentWave().bossTypes, [&](const WaveBoss& boss) {
            // Spawned objects carry this suffix, so a boss type "BugModel2AI" is found as
            // "BugModel2AI(Clone)". Renaming a spawned boss would make it an ordinary kill.
            return enemy.object.Name() == boss.enemyType + "(Clone)";
        });
    Call(To::All, isBoss ? &WaveManager::BossKilledNetwork : &WaveManager::EnemyKilledNetwork,
         enemy.KilledById);
    if (leavesRewards && dice->Float() < probOfKillReward)
        SpawnKillReward(enemy);
}

void WaveManager::SpawnKillReward(const ZelvorActor& enemy) const {
    if (rewards.empty())
        return;
    const Ref<TalvecAISystem> unit = enemy.object.Get<TalvecAISystem>();
    // A flyer's reward appears at its flyingRoot, that of others one unit above their position.
    const Vector3 place =
        unit->flyingRoot ? unit->flyingRoot->transform.Position() : enemy.transform.Position() + Vector3::Up;
    // Only the first reward is ever used. It belongs to the room, not to the player who creates
    // it.
    network->Create(rewards.front()->Name(), place, {}, OwnedBy::Room);
}

void WaveManager::EnemyKilledNetwork(int killer) {
    // Everyone gets the call, but only the killer's own machine raises the event.
    if (killer == network->Room().Me().number)
        KilledByMe.Raise();
}

void WaveManager::BossKilledNetwork(int killer) {
    EnemyKilledNetwork(killer);
    BossKilledEvent.Raise();
}

// ---- Captives, corruptors and nests

void WaveManager::AddCapturedEnemy(ZelvorActor& enemy) {
    if (!IsMine() || !Contains(aliveEnemies, Ref<ZelvorActor>(enemy)))
        return;
    // Listed twice, one captive would count for two: with 2 pending, the wave would end while a
    // free enemy still fights.
    AddOnce(capturedEnemies, Ref<ZelvorActor>(enemy));
    if (state != Spawnstate::CoolDown)
        CheckCompleted();
}

// pendingToKill stays as it is, so a freed enemy must be killed or captured again before the wave
// can end.
void WaveManager::RemoveCapturedEnemy(ZelvorActor& enemy) {
    std::erase(capturedEnemies, Ref<ZelvorActor>(enemy));
}

void WaveManager::AddAliveCorruptor(ZelvorActor& corruptor) {
    aliveCorruptors.push_back(corruptor);
}

// Dead and vanished corruptors are dropped only here, so the list itself may hold more than are
// alive.
int WaveManager::CountAliveCorruptors() {
    std::erase_if(aliveCorruptors, IsGoneOrDead);
    return static_cast<int>(aliveCorruptors.size());
}

void WaveManager::OnAlienSpawnerDestroyed() {
    // With 3 spawners, the first two calls end here and the third goes on.
    if (--pendingSpawners > 0)
        return;
    GameControllerBase& hub = HubOfWaves();
    std::erase_if(hub.activeAlerts, [](const GameControllerBase::Alert& alert) {
        return alert.type == GameControllerBase::Alert::AlertType::Spawner;
    });
    // Everyone takes down the spawner alerts, but only the owner ends the stage and tells the
    // others.
    if (!IsMine())
        return;
    hub.StageEnded.Raise();
    Tell(&WaveManager::SetNetworkNestsFallen);
}
