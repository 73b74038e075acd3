/*
 * Decides how the hive defends itself and when it attacks. StrategyCycle rates the threat to the
 * main nest, defends and fortifies, and switches to Attack once the nests are covered or patience
 * runs out; AttackCycle uses up that switch and falls back to Defend. New aliens come as waves,
 * through LaunchAt and StartWave, after the wave director has been given its targets. Those alive
 * already are sent by id to all peers, each of which sets their targets itself. Most of it needs a
 * valid mainBase, which Rule sees to before it calls the cycle.
 */
#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/time/Routine.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/strategist/Overmind.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"

namespace {

// The third value holds for each difficulty other than Easy and Normal.
template <class T>
T ByDifficulty(T easy, T normal, T other) {
    using enum AppSettings::Difficulty;
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    return difficulty == Easy ? easy : difficulty == Normal ? normal : other;
}

float MetresBetween(const Transform& one, const Transform& other) {
    return Distance(one.Position(), other.Position());
}

// Larvae are left out, since they are to settle and not to fight.
bool IsAttacker(const Ref<ZelvorActor>& alien) {
    return alien && !alien->IsDead && alien->actorNameId != ZelvorActor::ActorNameId::Larva;
}

}  // namespace

// ---- Defence

void Overmind::StrategyCycle() {
    strategyTimer = strategyPeriod;
    resources += GetCollectionRate(false);
    // There is always a nest here, so this is a number, or infinite.
    ratioL1L2Current = countL2Spawners > 0 ? static_cast<float>(countL1Spawners) / countL2Spawners : INFINITY;
    // The emergency begins with one nest and ends with three, so it doesn't flicker while the
    // second is being built or lost.
    if (spawners.size() > 2)
        expansionEmergency = false;

    const int threat = CalcMainBaseThreatLevel();
    if (threat != Safe)
        currentStrategy = Strategy::Defend;
    if (threat == Approached && spawners.size() == 1 && !expansionEmergency &&
        wavemanager->larvas < LarvaCap()) {
        expansionEmergency = true;
        // Sent at once, because the counter that Expand waits for may still be long.
        SpawnWorm(spawners);
    }
    // currentThreatLevel still holds the value of the last cycle, so this must come before it is
    // overwritten. It starts at 0, so the first cycle doesn't set off a counter attack.
    if (threat == Safe && currentThreatLevel >= Exposed) {
        DebugMessage("Overmind - Counter attack ");
        SendAllAttackUnitsToBase();
    }
    currentThreatLevel = threat;
    if (currentStrategy != Strategy::Defend)
        return;
    --cyclesInDefend;
    // With half its nests after 9 minutes, Vigour is 0.3, and 25 * 0.3 = 7.5: it raises a wave
    // with up to 7 aliens alive.
    if (threat == Approached && !wavemanager->IsSpawningWave() &&
        wavemanager->totalAliveUnits < maxUnits * Vigour())
        DefendMainBase();
    Fortify();
}

int Overmind::CalcMainBaseThreatLevel() const {
    constexpr float Guarding = 35;
    constexpr int EnoughGuards = 10;
    // On Easy and Normal the scene's threatLevelDistance has no effect.
    const float alertDistance = ByDifficulty(60.0f, 75.0f, threatLevelDistance);
    for (const Ref<ZelvorCharacter>& player : GameControllerBase::instance->players)
        if (player && MetresBetween(player->transform, mainBase->transform) < alertDistance)
            return Approached;
    const auto guards = std::ranges::count_if(wavemanager->aliveEnemies, [&](const Ref<ZelvorActor>& alien) {
        return alien && MetresBetween(alien->transform, mainBase->transform) < Guarding;
    });
    return guards >= EnoughGuards || mainBase->HasEnoughSentinels() ? Safe : Exposed;
}

void Overmind::DefendMainBase() {
    DebugMessage("Overmind - Threat level " + std::to_string(currentThreatLevel));
    SendAllAttackUnitsToPlayer();
    wavemanager->ResetEnemyCounters();
    const Ref<SceneObject> player = GetClosestEnemyPlayer();
    // At the default of 0.25, a quarter goes for the gate and the rest for the player. With no
    // living player, all of it goes for the gate.
    const float toBase = player ? GetGateProbability(false) : 1;
    wavemanager->SetMultipleWavesTarget({{SelectTarget(), toBase}, {player, 1 - toBase}});
    DebugMessage("Overmind - Spawn DEFEND WAVE ");
    StartWave(Vigour());
}

void Overmind::Fortify() {
    constexpr float SmallNestsForAnUpgrade = 3;
    constexpr int CyclesOfPatience = 2;
    // The guards of the main nest cost nothing.
    if (!mainBase->HasEnoughSentinels()) {
        // Until the main nest is covered, the other nests get nothing and the strategy doesn't
        // turn to Attack.
        mainBase->BuildSentinels();
        return;
    }
    bool areAllCovered = true;
    for (const Ref<AlienSpawner>& nest : spawners) {
        const bool isCovered = nest->HasEnoughSentinels();
        areAllCovered = areAllCovered && isCovered;
        // BuildSentinels comes last, so it isn't tried without the minerals, and is paid for only
        // if it says yes.
        if (!isCovered && resources >= sentinelCost && nest->BuildSentinels()) {
            DebugMessage("Overmind - Building sentinel");
            resources -= sentinelCost;
        }
        // Needs three small nests for each large one, or no large one at all, as the ratio is then
        // infinite. The ratio is that of the start of the cycle, so two nests can be upgraded in
        // one pass if there is enough for both.
        if (nest->spawnerLevel == 1 && currentThreatLevel < Approached && resources >= upgradeToL2Cost &&
            ratioL1L2Current >= SmallNestsForAnUpgrade) {
            DebugMessage("Overmind - Upgrading to L2");
            resources -= upgradeToL2Cost;
            nest->SetSpawnerVisualState(2);
        }
    }
    // The count goes from 2 to 1, 0 and -1, so with a covered main nest the third cycle in defence
    // turns to attack even if others are still bare.
    if (areAllCovered || cyclesInDefend < 0) {
        currentStrategy = Strategy::Attack;
        cyclesInDefend = CyclesOfPatience;
    }
}

void Overmind::PlayerDied() {
    if (currentThreatLevel >= Approached && mainBase && network->Room().IsMaster())
        SendAllAttackUnitsToPlayer();
}

// ---- Attack

void Overmind::AttackCycle() {
    // The timer runs on in defence too. If it has passed 0 by then, the attack follows in the same
    // frame in which Fortify changes the strategy.
    if ((attackTimer -= FrameTime()) > 0 || currentStrategy != Strategy::Attack)
        return;
    currentStrategy = Strategy::Defend;
    attackTimer = attackPeriod;
    // Each skipped attack costs a whole period and a new switch to Attack. With 5 cycles and 30
    // seconds, the next attack comes after 180 seconds at the earliest.
    if (cyclesToNewAttack > 0) {
        --cyclesToNewAttack;
        return;
    }
    const int least = GetMinCycles(false);
    // The larger of the two keeps the range from being reversed when a map sets a least above the
    // most.
    cyclesToNewAttack = dice->Int(least, std::max(GetMaxCycles(false), least));
    // Or the next master would attack again at once.
    ShareState();
    if (CanRaiseAttackers()) {
        DebugMessage("Overmind - Spawn ATTACK WAVE ");
        // With an attackGrowth of 0.1 and all nests standing, the strength after ten minutes is 1
        // + 0.1 * 10 = 2; with half of them it is 1.5.
        LaunchAt(SelectTarget(),
                 1 + attackGrowth * NestsLeft() * GameControllerBase::instance->gameDuration / 60);
        return;
    }
    DebugMessage("Overmind - Still spawning enemies or limit reached... ");
    if (currentThreatLevel < Approached) {
        DebugMessage("Overmind - ... Sending everyone else to atack the base");
        SendAllAttackUnitsToBase();
    } else {
        DebugMessage("Overmind - ... We are at L3 already, send them to the player!");
        SendAllAttackUnitsToPlayer();
    }
}

// Who first builds a base would else wait for his first fights.
void Overmind::Probe() {
    constexpr float FirstAfter = 8, Opening = 150;
    constexpr int Probers = 2, EnoughToFight = 4;
    const float now = GameControllerBase::instance->gameDuration;
    const bool isOpening =
        now >= FirstAfter && now < Opening && static_cast<int>(spawners.size()) >= mostNests;
    const Wave& wave = wavemanager->CurrentWave();
    const Ref<SceneObject> base = SelectTarget();
    // Four attackers alive are fights enough, so the probe waits without losing its turn.
    if (probePeriod <= 0 || !isOpening || now < nextProbe || wavemanager->attackUnits >= EnoughToFight ||
        wave.enemyTypes.empty() || !base)
        return;
    // With a period of 40 seconds, probes can come at about 8, 48, 88 and 128 seconds, so 8 aliens
    // at most.
    nextProbe = now + probePeriod;
    Ref<AlienSpawner> nearest;
    for (const Ref<AlienSpawner>& nest : spawners)
        if (nest->spawnerLevel >= 1 && !nest->spawnPositions.empty() &&
            (!nearest || MetresBetween(nest->transform, base->transform) <
                             MetresBetween(nearest->transform, base->transform)))
            nearest = nest;
    for (int prober = 0; nearest && prober < Probers; ++prober)
        Hatch(wave.enemyTypes.front(), dice->Pick(nearest->spawnPositions));
}

void Overmind::Avenge(Vector3 place) {
    if (!CanRaiseAttackers())
        return DebugMessage("Overmind - Still spawning enemies... Do nothing ");
    DebugMessage("Overmind - Spawn ATTACK REVENGE WAVE ");
    // A wave needs an object as its target, so an empty one marks the place. It is made once and
    // moved for each later revenge.
    if (!counterAttack)
        counterAttack = CreateEmpty("SpawnerCounterAttack");
    counterAttack->transform.SetPosition(place);
    LaunchAt(counterAttack);
}

void Overmind::MakeLastStand() {
    DebugMessage("Overmind - LAST STAND ");
    // Comes from SpawnerDestroyed, before Rule has replaced a fallen main nest, and
    // GetClosestEnemyPlayer measures from it.
    SelectNewMainBase();
    if (mainBase->spawnerLevel < 2)
        mainBase->SetSpawnerVisualState(2);
    // Tells the others that the stand has been made, so that a new master doesn't repeat it.
    ShareState();
    const Ref<SceneObject> player = GetClosestEnemyPlayer();
    wavemanager->ResetEnemyCounters();
    wavemanager->SetMultipleWavesTarget({{player ? player : SelectTarget(), 1}});
    // Doesn't go through StartWave, since this wave isn't drawn from the templates and its
    // strength doesn't depend on Vigour.
    Start(wavemanager->SpawnWave(
        {.bossTypes = {{dice->Pick(guardians)}}, .bossesToSpawn = 1, .alwaysRunOverride = true}));
}

bool Overmind::CanRaiseAttackers() const {
    return !wavemanager->IsSpawningWave() && wavemanager->attackUnits < ByDifficulty(7, 15, maxAttackUnits);
}

void Overmind::LaunchAt(Ref<SceneObject> target, float strength) {
    constexpr std::size_t NearestNests = 2;
    if (!target)
        return;
    wavemanager->ResetEnemyCounters();
    wavemanager->SetWavesTarget(target);
    // Sorts the hive's own list, so the first nests in it are the nearest when RefreshAttackGroups
    // takes two. The new order stays afterwards.
    std::ranges::stable_sort(spawners, {}, [&](const Ref<AlienSpawner>& nest) {
        return MetresBetween(nest->transform, target->transform);
    });
    RefreshAttackGroups(NearestNests);
    wavemanager->SetGameSpawning();
    StartWave(strength);
}

void Overmind::StartWave(float strength) {
    const std::vector<Wave>& waves = waveTemplates.empty() ? wavemanager->waves : waveTemplates;
    // Buds breed nothing.
    if (waves.empty() ||
        std::ranges::none_of(spawners, [](const Ref<AlienSpawner>& nest) { return nest->spawnerLevel >= 1; }))
        return;
    // A copy, since the strength changes its number and must not add up in the template. With 10
    // enemies and a strength of 0.3, 3 come.
    Wave wave = dice->Pick(waves);
    wave.enemiesToSpawn = static_cast<int>(std::lround(wave.enemiesToSpawn * strength));
    Start(wavemanager->SpawnWave(wave));
}

float Overmind::Vigour() const {
    constexpr float OfTheLastNest = 0.2f, FreshMinutes = 6, MinutesToHalf = 3;
    const float tiredMinutes = std::max(GameControllerBase::instance->gameDuration / 60 - FreshMinutes, 0.0f);
    // With 2 of 4 nests after 9 minutes: 0.2 + 0.8 * 0.5 = 0.6, halved by three tired minutes to
    // 0.3.
    return (OfTheLastNest + (1 - OfTheLastNest) * NestsLeft()) / (1 + tiredMinutes / MinutesToHalf);
}

float Overmind::NestsLeft() const {
    // mostNests is at least 1 here, so that it doesn't divide by 0 before a nest has woken.
    return static_cast<float>(spawners.size()) / static_cast<float>(std::max(mostNests, 1));
}

// Takes nests in list order up to the limit, and skips buds, which don't count towards it.
void Overmind::RefreshAttackGroups(std::size_t most) {
    std::vector<AttackGroup> groups;
    for (const Ref<AlienSpawner>& nest : spawners)
        if (nest && !nest->IsDead && nest->spawnerLevel >= 1 && groups.size() < most)
            groups.push_back({.name = nest->object.Name(), .spawnPoint = nest->spawnPositions});
    // Without any, the rest of a wave would appear at its target.
    if (!groups.empty())
        wavemanager->attackGroups = std::move(groups);
}

// ---- Those who live already

Ref<SceneObject> Overmind::SelectTarget() const {
    for (const Ref<ZelvorActor>& gate : GameControllerBase::instance->warpGates)
        if (gate)
            return gate->object;
    return nullptr;
}

Ref<SceneObject> Overmind::GetClosestEnemyPlayer() const {
    Ref<SceneObject> closest;
    // Distances are compared only from the second living player on, so mainBase must be set by
    // then.
    for (const Ref<ZelvorCharacter>& player : GameControllerBase::instance->players)
        if (player && !player->IsDead &&
            (!closest || MetresBetween(player->transform, mainBase->transform) <
                             MetresBetween(closest->transform, mainBase->transform)))
            closest = player->object;
    return closest;
}

void Overmind::SendAllAttackUnitsToBase() {
    std::vector<int> attackers;
    for (const Ref<ZelvorActor>& alien : wavemanager->aliveEnemies)
        if (IsAttacker(alien))
            attackers.push_back(alien->id);
    Call(To::All, &Overmind::SendAttackersNetworked, attackers, ViewIdOf(SelectTarget()));
}

void Overmind::SendAllAttackUnitsToPlayer() {
    constexpr float ShareThatStays = 0.1f;
    const Ref<SceneObject> base = SelectTarget(), player = GetClosestEnemyPlayer();
    std::vector<int> toBase, toPlayer;
    for (const Ref<ZelvorActor>& alien : wavemanager->aliveEnemies) {
        // Each alien rolls for itself, so about one in ten keeps the target that it has.
        if (!IsAttacker(alien) || dice->Float() < ShareThatStays)
            continue;
        // Without a player all go to the base, and without a base all go to the player.
        const bool isPlayerNearer = player && (!base || MetresBetween(alien->transform, player->transform) <
                                                            MetresBetween(alien->transform, base->transform));
        (isPlayerNearer ? toPlayer : toBase).push_back(alien->id);
    }
    Call(To::All, &Overmind::SendAttackersNetworked, toBase, ViewIdOf(base));
    Call(To::All, &Overmind::SendAttackersNetworked, toPlayer, ViewIdOf(player));
}

// Every peer moves them, so every peer must know where to.
void Overmind::SendAttackersNetworked(const std::vector<int>& attackers, int targetId) {
    const Ref<ZelvorActor> target = ZelvorActor::Find(targetId);
    // If the target isn't found on this peer, the aliens keep the one they have.
    for (const int id : attackers)
        if (const Ref<ZelvorActor> alien = ZelvorActor::Find(id); target && alien && alien->talvecRef)
            alien->talvecRef->defaultTargetTransform = target->object;
}
