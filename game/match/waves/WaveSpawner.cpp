/*
 * Spawns a wave bit by bit over many frames. SpawnWave works out how many enemies and bosses are
 * due, books them in the inherited counters and then awaits SpawnBosses and SpawnEnemies, which
 * choose a group for each and hand it to SpawnCounted. That one takes it off what is left and
 * calls Spawn, which creates the object and enlists it through its WaveEnemy. If this fails, the
 * enemy is also taken out of pendingToKill, so that the wave can still end. Both loops ask before
 * each round whether they must wait or stop.
 */
#include "game/match/waves/WaveSpawner.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "engine/time/Routine.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/waves/EnemyPool.h"
#include "game/match/waves/WaveEnemy.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/units/TalvecAISystem.h"

namespace {

using Prey = ModeTraits::Prey;

/// The gap between two enemies is up to this share longer.
constexpr float GapSpread = 0.35f;
// A machine that is this slow gets so many seconds more.
constexpr int StrugglingFrameRate = 50;
constexpr float SecondsToRecover = 5;
/// In metres. Nearer to an escort, enemies would be seen to appear.
constexpr float LeastEscortDistance = 15;

int PlayersInRoom() {
    return static_cast<int>(network->Room().Players().size());
}

// Normal counts as hard here; Easy and Custom do not.
bool IsHardOnPlayers() {
    using enum AppSettings::Difficulty;
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    return difficulty == Normal || difficulty == Hard || difficulty == Insane;
}

/// None when no player lives.
Ref<SceneObject> AnyLivingPlayer() {
    // This is a copy, so erasing from it leaves the controller's own list as it is.
    std::vector<Ref<ZelvorCharacter>> living = GameControllerBase::instance->players;
    std::erase_if(living, [](const Ref<ZelvorCharacter>& player) { return !player || player->IsDead; });
    return living.empty() ? nullptr : Ref<SceneObject>(dice->Pick(living)->object);
}

/// That of a player without friends and rivals, else either. None in the modes where they go for something
/// else.
Ref<SceneObject> AnyTeamBase() {
    const auto mode = GameControllerBase::instance->object.Get<GameControllerCTF>();
    if (!mode || ModeNow().prey != Prey::GateOfEitherSide)
        return {};
    // The upper bound of Int is exclusive, so this draws 0 or 1.
    const int side = GameControllerBase::instance->soloPlay ? GameControllerBase::MyTeam() : dice->Int(0, 2);
    return side == 0 ? mode->TeamABase : mode->TeamBBase;
}

}  // namespace

void WaveSpawner::Describe(ClassOf<WaveSpawner>& it) {
    it.Inherits<WaveBooks>();
    it.Field("waves", &WaveSpawner::waves);
    it.Field("attackGroups", &WaveSpawner::attackGroups);
    it.Field("target", &WaveSpawner::target);
    it.Field("mainAttackRatio", &WaveSpawner::mainAttackRatio);
    it.Field("probOfRunningEnemy", &WaveSpawner::probOfRunningEnemy);
    it.Field("waveInterval", &WaveSpawner::waveInterval);
    it.Field("maxAliveEnemies", &WaveSpawner::maxAliveEnemies);
    it.Field("maxBosses", &WaveSpawner::maxBosses);
    it.Field("enemyMultiplierOverride", &WaveSpawner::enemyMultiplierOverride);
    it.Field("useSpawnPool", &WaveSpawner::useSpawnPool);
    it.Event("BossSpawnedEvent", &WaveSpawner::BossSpawnedEvent);
    it.Remote("BossSpawnedNetwork", &WaveSpawner::BossSpawnedNetwork, From::Master);
}

void WaveSpawner::CountAttackUnitTypes() {
    attackUnits = larvas = aliveBosses = 0;
    for (const Ref<ZelvorActor>& enemy : aliveEnemies) {
        if (!enemy || enemy->IsDead)
            continue;
        // A larva counts only as a larva, whatever its size. A big unit of another kind counts
        // both as an attack unit and as a boss, which is why the total below leaves the bosses
        // out.
        const bool isLarva = enemy->actorNameId == ZelvorActor::ActorNameId::Larva;
        ++(isLarva ? larvas : attackUnits);
        aliveBosses += !isLarva && enemy->actorSize == ZelvorActor::ActorSize::Big;
    }
    totalAliveUnits = attackUnits + larvas;
}

const Wave& WaveSpawner::CurrentWave() const {
    // It is static because the caller gets a reference, which must stay valid after the return.
    static const Wave none;
    // The index wraps around: with 3 waves, index 4 means wave 1.
    return waves.empty() ? none : waves[static_cast<std::size_t>(currentWaveIndex) % waves.size()];
}

int WaveSpawner::GetEnemyMultiplier() const {
    // Five players count as 3, and an empty room still counts as 1.
    return enemyMultiplierOverride > 0 ? enemyMultiplierOverride : std::clamp(PlayersInRoom(), 1, 3);
}

bool WaveSpawner::DoAliensCome() {
    const AppSettings& settings = *AppSettings::instance;
    return !settings.IsPlayingInVersusMode() || settings.allowPvPAliens;
}

void WaveSpawner::GetNewTarget(TalvecAISystem& unit) const {
    const Ref<Agent> agent = unit.m_NavMeshAgent;
    // Unless the mode has bases to go for one after the other, the unit's destination becomes its
    // own position, so it has no way left to go.
    if (agent && agent->IsOnGround())
        agent->SetDestination(ModeNow().prey == Prey::OneBaseAfterTheOther ? unit.defaultTargetPosition
                                                                           : unit.transform.Position());
}

// ---- A wave

Routine WaveSpawner::SpawnWave(Wave wave, int enemiesOverride, int bossesOverride) {
    const AppSettings& settings = *AppSettings::instance;
    if (!DoAliensCome())
        co_return;
    // This comes before the first enemy, since target is the last resort for destinations and
    // spawn points.
    AimAtPlayers();

    int enemies = enemiesOverride, bosses = bossesOverride;
    const bool isByClock = settings.waveTrigger == WaveTrigger::FixedInterval;
    // One negative override is enough to have both numbers worked out and booked anew.
    if (enemies < 0 || bosses < 0) {
        enemies = settings.OnlyOneEnemy ? 1 : GetEnemyMultiplier() * wave.enemiesToSpawn;
        bosses = settings.OnlyOneEnemy ? 0 : GetEnemyMultiplier() * wave.bossesToSpawn;
        // By the clock, waves overlap, and each may only fill what is free under the cap: with a
        // cap of 35 and 30 in the list, 20 become 5. A negative rest becomes 0 below.
        if (isByClock)
            enemies = std::min(enemies, maxAliveEnemies - static_cast<int>(aliveEnemies.size()));
        enemies = wave.enemyTypes.empty() ? 0 : std::max(enemies, 0);
        // Without types there is nothing to pick from, so the number is 0. The cap relies on
        // aliveBosses as CountAttackUnitTypes has last left it.
        bosses = wave.bossTypes.empty() ? 0 : std::max(std::min(bosses, maxBosses - aliveBosses), 0);
        // These add rather than assign, because by the clock an earlier wave may still be
        // spawning.
        enemiesLeftToSpawn += enemies;
        bossesLeftToSpawn += bosses;
        pendingToKill += enemies + bosses;
        // Set before the spawning, so the interval runs from the start of one wave to the start of
        // the next.
        if (isByClock)
            waveCountdown = waveInterval;
        // With nobody to spawn, neither loop below reaches SpawnCounted, so no later step of this
        // routine would ask whether the wave is over.
        if (enemies + bosses == 0)
            CheckCompleted();
    }

    // Planned once, so bosses and the others share the same main group.
    const MainAttack attack = PlanAttack(wave);
    co_await SpawnBosses(wave, attack, bosses);
    co_await SpawnEnemies(wave, attack, enemies);
}

// The wave is a copy, as in the other routines: a coroutine sleeps across frames, and a reference
// could dangle when waves is replaced meanwhile.
Routine WaveSpawner::SpawnBosses(Wave wave, MainAttack attack, int count) {
    int group = 0;
    for (int spawned = 0; spawned < count; ++spawned) {
        while (HasToWait())
            co_await NextFrame();
        // Asked after the wait, as the match can end during it. Leaving here ends only this
        // routine and keeps the rest booked as left to spawn; SpawnEnemies then asks for itself.
        if (!MaySpawn())
            co_return;
        // The first boss follows the plan, and each further one is drawn with the group of the one
        // before excluded. With getClosestAttackGroup, GroupOfNext decides for all of them.
        group = spawned == 0 || getClosestAttackGroup ? GroupOfNext(attack, true) : OtherGroup(group);
        SpawnCounted(wave, dice->Pick(wave.bossTypes).enemyType, group, true, false);
        co_await Seconds(wave.secondsBetweenEnemies);
    }
    // The pause after the last boss may have outlasted the match, so this is asked once more.
    if (count > 0 && MaySpawn())
        Call(To::All, &WaveSpawner::BossSpawnedNetwork);
}

Routine WaveSpawner::SpawnEnemies(Wave wave, MainAttack attack, int count) {
    while (count > 0) {
        while (HasToWait())
            co_await NextFrame();
        if (!MaySpawn())
            co_return;
        const int group = GroupOfNext(attack, false);
        const std::string kind = dice->Pick(wave.enemyTypes);
        SpawnCounted(wave, kind, group, false, false);
        // Pairs keep the larger waves of several players from lasting longer.
        if (--count > 0 && PlayersInRoom() > 1 && IsHardOnPlayers() && !HasToWait()) {
            // The partner has the same kind and group but sets out later. Five enemies come as 2,
            // 2 and 1, since the count is lowered before it is compared.
            SpawnCounted(wave, kind, group, false, true);
            --count;
        }
        // A gap of 2 seconds becomes 2 to 2.7.
        co_await Seconds(wave.secondsBetweenEnemies * dice->Float(1, 1 + GapSpread));
        if (AppSettings::instance->FPSCounter() < StrugglingFrameRate)
            co_await Seconds(SecondsToRecover);
    }
}

bool WaveSpawner::MaySpawn() const {
    const bool hasEscortArrived = getClosestAttackGroup && state == Spawnstate::WaitingToStart;
    return IsMine() && network->Client().IsInRoom() && !network->IsLoadingScene() && !hasEscortArrived &&
           AppSettings::instance->gameState != GameState::GameEnded;
}

bool WaveSpawner::HasToWait() const {
    const Ref<OnBoardingManager> lessons = OnBoardingManager::instance;
    // The plain size of the list counts, including entries that are dead but not yet removed.
    return aliveEnemies.size() >= MostLivingEnemies ||
           (PlaceRules::Here().hasLessons && lessons && lessons->pauseWaves);
}

void WaveSpawner::AimAtPlayers() {
    Ref<SceneObject> aim = AnyTeamBase();
    if (ModeNow().prey == Prey::OnePlayer) {
        // AnyLivingPlayer picks from this list, so it is brought up to date first.
        GameControllerBase::instance->UpdatePlayerList();
        aim = AnyLivingPlayer();
    }
    // When nobody lives and there is no base, the former target stays.
    if (aim)
        target = aim;
}

// ---- Lanes

WaveSpawner::MainAttack WaveSpawner::PlanAttack(const Wave& wave) const {
    // At least 1, so that neither the draw nor the division below meets a zero.
    const int groups = std::max(static_cast<int>(attackGroups.size()), 1);
    const int any = dice->Int(0, groups);
    if (!wave.mainAttackOverride)
        return {any, mainAttackRatio};
    // A negative index means any group, and one beyond the last falls back to 0. A negative ratio
    // means an equal share, which is 0.25 with 4 groups.
    const int group = wave.mainAttackIndex < 0 ? any : wave.mainAttackIndex;
    return {group < groups ? group : 0,
            wave.mainAttackRatio < 0 ? 1 / static_cast<float>(groups) : wave.mainAttackRatio};
}

int WaveSpawner::OtherGroup(int group) const {
    return CoreUtils::GetRandomExcluding(group, 0, static_cast<int>(attackGroups.size()));
}

int WaveSpawner::GroupOfNext(MainAttack attack, bool isBoss) const {
    const Ref<GameControllerProtect> escort = GameControllerProtect::Escort();
    // In the last stage, which is currentLevel 2 of 3, only bosses still come from near the
    // escort; the others follow the plan of the wave.
    if (getClosestAttackGroup && escort && escort->actorToProtect &&
        (isBoss || escort->currentLevel + 1 != std::ssize(escort->stages)))
        return GetEscortAttackGroup(escort->actorToProtect->transform.Position());
    return dice->Float() <= attack.ratio ? attack.group : OtherGroup(attack.group);
}

int WaveSpawner::GetEscortAttackGroup(Vector3 actorPosition) const {
    std::vector<std::pair<float, int>> far;
    for (int group = 0; group < std::ssize(attackGroups); ++group)
        if (const float distance = (attackGroups[group].GetAveragePosition() - actorPosition).Length();
            distance > LeastEscortDistance)
            far.emplace_back(distance, group);
    // When every group is too near, any of them is drawn rather than none.
    if (far.empty())
        return dice->Int(0, static_cast<int>(attackGroups.size()));
    // Pairs are ordered by distance first, so the nearest come to the front.
    std::ranges::sort(far);
    return far[dice->Int(0, far.size() > 1 ? 2 : 1)].second;
}

// ---- One enemy

void WaveSpawner::SpawnCounted(const Wave& wave, const std::string& kind, int group, bool isBoss,
                               bool delayMoving) {
    using enum ZelvorActor::ActorSize;
    // A group that does not exist gives no lane and no point; Spawn then looks for a point
    // elsewhere.
    const AttackGroup* lane = group >= 0 && group < std::ssize(attackGroups) ? &attackGroups[group] : nullptr;
    const Ref<SceneObject> point =
        lane ? lane->GetRandomSpawnPoint(kind, wave, isBoss ? Big : Medium) : nullptr;
    int& left = isBoss ? bossesLeftToSpawn : enemiesLeftToSpawn;
    // Lowered before Spawn, so that CheckCompleted below meets the new number when the spawning
    // fails.
    left = std::max(left - 1, 0);
    if (Spawn(wave, kind, point, lane, delayMoving)) {
        ++(isBoss ? spawnedBosses : spawnedEnemies);
        return;
    }
    // What was never created can't be killed, and would hold up the end of the wave if it stayed
    // counted.
    --pendingToKill;
    CheckCompleted();
}

void WaveSpawner::SpawnEnemy(const std::string& enemyTag, Ref<SceneObject> point,
                             const AttackGroup* attackGroup, bool delayMoving) {
    // This goes past SpawnCounted, so the numbers of those left and those spawned don't change.
    if (IsMine())
        Spawn(CurrentWave(), enemyTag, point, attackGroup, delayMoving);
}

bool WaveSpawner::Spawn(const Wave& wave, const std::string& kind, Ref<SceneObject> point,
                        const AttackGroup* group, bool delayMoving) {
    const Ref<SceneObject> original = Template(kind);
    if (!point)
        point = GetSpawnPointFallback(wave, kind);
    // Tested before anything is created, so a refusal leaves no object behind. The template is
    // asked for its WaveEnemy because the component is used below without a test.
    if (!point || !original || !original->Get<WaveEnemy>()) {
        LogError("\"" + kind +
                 "\" can't join a wave: it needs a spawn point, and a template with a WaveEnemy");
        return false;
    }
    const Vector3 place = point->transform.Position();
    const Ref<SceneObject> enemy = CreateEnemy(kind, point->transform);
    if (!enemy)
        return false;

    // In the mode where each hunts any player, this also changes target, which InitEnemyAI hands
    // to the unit. The draw must therefore come before Enlist.
    const Ref<SceneObject> destination = DrawDestination(group);
    enemy->Get<WaveEnemy>()->Enlist(destination ? destination->transform.Position() : place,
                                    ShouldEnemyRun(wave), wave.hpBonus, wave.damageBonus, delayMoving);
    network->Create("MaterializeEnemySFX", place, {});
    return true;
}

Ref<SceneObject> WaveSpawner::CreateEnemy(const std::string& kind, const Transform& point) const {
    // When the pool has nothing to give, the enemy is created in the ordinary way.
    if (useSpawnPool && EnemyPool::instance)
        if (const Ref<SceneObject> pooled =
                EnemyPool::instance->SpawnFromPool(kind, point.Position(), point.Rotation()))
            return pooled;
    return network->Create(kind, point.Position(), point.Rotation(), OwnedBy::Room);
}

Ref<SceneObject> WaveSpawner::GetSpawnPointFallback(const Wave& wave, const std::string& kind) const {
    // The groups are asked in order for a point that suits the kind. If none has one, the rules
    // are ignored and the first group with points gives any of them; the last resort is the target
    // itself.
    for (const AttackGroup& group : attackGroups)
        if (const Ref<SceneObject> point =
                group.GetRandomSpawnPoint(kind, wave, ZelvorActor::ActorSize::Medium))
            return point;
    LogInfo("SPAWN FALLBACK!");
    for (const AttackGroup& group : attackGroups)
        if (!group.spawnPoint.empty())
            return dice->Pick(group.spawnPoint);
    return target;
}

Ref<SceneObject> WaveSpawner::DrawDestination(const AttackGroup* group) {
    if (ModeNow().prey == Prey::EachAnyPlayer)
        if (const Ref<SceneObject> player = AnyLivingPlayer())
            return target = player;
    if (const Ref<SceneObject> base = AnyTeamBase())
        return base;
    if (group && group->preferredTarget)
        return group->preferredTarget;
    // With shares of 0.5 and 0.3, a draw of 0.6 falls to 0.1 and then to -0.2, so the second is
    // taken. If the shares add up to less than 1, the rest of the draws get target. An entry
    // without a target passes its turn to the next that has one.
    float drawn = dice->Float();
    for (const Targets& one : possibleTargets)
        if ((drawn -= one.probability) <= 0 && one.target)
            return one.target;
    return target;
}

bool WaveSpawner::ShouldEnemyRun(const Wave& wave) const {
    return wave.alwaysRunOverride || IsHardOnPlayers() || dice->Float() < probOfRunningEnemy;
}
