/*
 * Grows, arms and buries a nest. Several methods come in pairs, of which one sends a call to all
 * peers and the other does the work on each, so that level, mode and spawn stay alike. InitSpawner
 * sets the first level half a second after the first frame; a bud then ripens by itself, and the
 * second level brings toughness and mostly size and a shield. The mode decides how spawning
 * starts: a Slave begins when activated, another only if the match has reached its stage. Ripening
 * and removal are tried on every peer while only the master acts, so that a new master can take
 * over.
 */
#include "game/actors/hive/AlienSpawner.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/effects/Particles.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/actors/AskLessons.h"
#include "game/actors/LivingActors.h"
#include "game/actors/hive/SpawnerMineralExtractor.h"
#include "game/actors/structures/PermanentShield.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/strategist/Overmind.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/world/WorldBuilder.h"

namespace {

/// How often a peer that waits for something looks whether it has become the master, in seconds.
constexpr float MasterWatch = 0.5f;

Ref<GameControllerProtect> ProtectOfMatch() {
    // Gives none in other modes and outside a match, which callers take as a match without stages.
    const bool isPlayed = GameControllerBase::instance && ModeNow().hasNestsOfStages;
    return isPlayed ? GameControllerBase::instance->object.Get<GameControllerProtect>() : nullptr;
}

Ref<Overmind> OvermindOfConquer() {
    const Ref<Overmind> overmind = Overmind::instance;
    return overmind && ModeNow().isAgainstHive ? overmind : nullptr;
}

}  // namespace

void AlienSpawner::Describe(ClassOf<AlienSpawner>& it) {
    it.Inherits<ZelvorStructure>();
    it.Field("mode", &AlienSpawner::mode);
    it.Field("spawnerLevel", &AlienSpawner::spawnerLevel);
    it.Field("visualStates", &AlienSpawner::visualStates);
    it.Field("spawnPositions", &AlienSpawner::spawnPositions);
    it.Field("allowedEnemies", &AlienSpawner::allowedEnemies);
    it.Field("stageNum", &AlienSpawner::stageNum);
    it.Field("selfDefense", &AlienSpawner::selfDefense);
    it.Field("spawnTimer", &AlienSpawner::spawnTimer);
    it.Field("corruptorTimer", &AlienSpawner::corruptorTimer);
    it.Field("bossesInterval", &AlienSpawner::bossesInterval);
    it.Field("secondsToBurst", &AlienSpawner::secondsToBurst);
    // What is sent to AllBuffered is declared Kept::Latest, and what is sent to All is not; the
    // two belong together. ActivateSpawnerNetworked is not kept, but SetActiveSpawnerNetworked is,
    // and that one activates as well.
    it.Remote("SetSpawnerVisualStateNetworked", &AlienSpawner::SetSpawnerVisualStateNetworked, From::Master,
              Kept::Latest);
    it.Remote("SetEnergyShieldActor", &AlienSpawner::SetEnergyShieldActor, From::Master, Kept::Latest);
    it.Remote("SetActiveSpawnerNetworked", &AlienSpawner::SetActiveSpawnerNetworked, From::Master,
              Kept::Latest);
    it.Remote("SetSpawnerInSelfDefenseModeNetWorked", &AlienSpawner::SetSpawnerInSelfDefenseModeNetWorked,
              From::Master, Kept::Latest);
    it.Remote("JoinStageNetworked", &AlienSpawner::JoinStageNetworked, From::Master, Kept::Latest);
    it.Remote("ActivateSpawnerNetworked", &AlienSpawner::ActivateSpawnerNetworked, From::Master);
    it.Remote("StartAnimationNetworked", &AlienSpawner::StartAnimationNetworked, From::Master);
    it.Remote("InitSpawnerEnemyAI", &AlienSpawner::InitSpawnerEnemyAI, From::Master);
}

void AlienSpawner::OnCreated() {
    ZelvorStructure::OnCreated();
    DeathEvent.Add(*this, &AlienSpawner::OnDeath);
    DamageEvent.Add(*this, [this] {
        justDamaged = true;
        justDamagedTimer = 0;
    });
}

void AlienSpawner::OnFirstFrame() {
    counter = spawnTimer;
    corruptorCounter = corruptorTimer;
    Delay(0.5f, &AlienSpawner::InitSpawner);
    const ModeTraits& mode = ModeNow();
    // A nest that was switched on before its first frame stays on.
    if ((mode.isAgainstHive || mode.hasNestsOfStages) && !spawnerIsEnabled)
        object.SetActive(false);
    if (mode.isAgainstHive && WorldBuilder::instance)
        WorldBuilder::instance->OnMapCreatedEvent.Add(*this, &AlienSpawner::RefreshEnemySpawnPoints);
}

// ---- Growth

void AlienSpawner::InitSpawner() {
    // A look may be active already, from the template or an earlier call, and then stays.
    // Otherwise the master tells everybody, and the others set their own level without waiting for
    // that.
    if (!IsAnyLevelSet() && network->Room().IsMaster())
        SetSpawnerVisualState(spawnerLevel);
    else if (!IsAnyLevelSet())
        SetSpawnerVisualStateNetworked(spawnerLevel);
    spawnerIsEnabled = spawnerIsEnabled || spawnerLevel > 1;
    LeaveOutPockets();
}

bool AlienSpawner::IsAnyLevelSet() const {
    return std::ranges::any_of(visualStates,
                               [](const Ref<SceneObject>& look) { return look->IsActiveSelf(); });
}

void AlienSpawner::SetSpawnerVisualState(int state) {
    Call(To::AllBuffered, &AlienSpawner::SetSpawnerVisualStateNetworked, state);
}

void AlienSpawner::SetSpawnerVisualStateNetworked(int state) {
    constexpr float SecondsAsBud = 10;
    if (state < 0 || state > 3 || IsDead)
        return;
    for (std::size_t level = 0; level < visualStates.size(); ++level)
        visualStates[level]->SetActive(static_cast<int>(level) == state);
    // Each new level stops the ripening, also the level that the ripening itself has set. A bud
    // waits 10 seconds and then tries every half second until a master acts.
    CancelDelays(&AlienSpawner::ActivateSpawnerFirstLevel);
    if (state == 0)
        Repeat(SecondsAsBud, MasterWatch, &AlienSpawner::ActivateSpawnerFirstLevel);
    // Has to come before spawnerLevel takes the new value, because GrowToSecondLevel tells by the
    // old one whether the nest has grown already.
    if (state == 2)
        GrowToSecondLevel();
    spawnerLevel = state;
}

void AlienSpawner::ActivateSpawnerFirstLevel() {
    if (IsDead || !network->Room().IsMaster())
        return;
    SetSpawnerVisualState(1);
    if (const Ref<Overmind> overmind = OvermindOfConquer())
        overmind->SpawnerReady(*this);
}

void AlienSpawner::GrowToSecondLevel() {
    // A repeated call must not enlarge the nest again, to 1.6 * 1.6 = 2.56 times its size. A nest
    // whose template starts it at 2 counts as grown, and gets neither size nor shield here.
    if (spawnerLevel != 2) {
        transform.SetLocalScale(transform.LocalScale() * 1.6f);
        // Its places have moved outward.
        LeaveOutPockets();
        if (network->Room().IsMaster() && !energyShieldActor) {
            // Only one peer may create the shield; all get to know it by its id.
            const Ref<SceneObject> shield = network->Create("PermanentShieldSpawner", transform.Position(),
                                                            Quaternion::Identity, OwnedBy::Room);
            Call(To::AllBuffered, &AlienSpawner::SetEnergyShieldActor, shield->Get<NetworkView>()->id);
        }
    }
    DamageableComponent& hide = *object.Get<DamageableComponent>();
    hide.explosiveMultiplier = 0.1f;
    hide.fireMultiplier = 0.2f;
    const Ref<Overmind> overmind = OvermindOfConquer();
    // A nestHealth of 0 leaves the template's own health in force.
    if (overmind && overmind->nestHealth > 0)
        StartingHealth = overmind->nestHealth;
    CurrentHealth = StartingHealth;
    if (overmind) {
        SpawnerMineralExtractor& roots = *object.Get<SpawnerMineralExtractor>();
        roots.extractionRadius = 16;
        roots.StartExtraction();
    }
}

void AlienSpawner::SetEnergyShieldActor(int viewId) {
    const Ref<ZelvorActor> actor = Find(viewId);
    if (const Ref<PermanentShield> shield = actor ? Cast<PermanentShield>(*actor) : nullptr) {
        shield->spawnerShield = true;
        energyShieldActor = shield->object;
    }
}

// ---- Switches

void AlienSpawner::SetActiveSpawner() {
    Call(To::AllBuffered, &AlienSpawner::SetActiveSpawnerNetworked);
}

void AlienSpawner::SetActiveSpawnerNetworked() {
    spawnerIsEnabled = true;
    object.SetActive(true);
    if (const Ref<Overmind> overmind = OvermindOfConquer()) {
        // Set before the activation below, which starts a Slave at once but would ask any other
        // nest for its stage.
        mode = SpawnerMode::Slave;
        RefreshEnemySpawnPoints();
        overmind->SpawnerCreated(*this);
    }
    object.Get<SpawnerMineralExtractor>()->StartExtraction();
    ActivateSpawnerNetworked();
}

void AlienSpawner::JoinStage(int stage) {
    Call(To::AllBuffered, &AlienSpawner::JoinStageNetworked, stage);
}

void AlienSpawner::JoinStageNetworked(int stage) {
    const Ref<SpawnerController> controller = SpawnerController::OfStage(stage);
    if (!controller)
        return;
    stageNum = stage;
    mode = SpawnerMode::Independent;
    // The call may come again for the same stage, and the nest must stand in the list only once.
    AddOnce(controller->spawners, Ref<AlienSpawner>(*this));
}

void AlienSpawner::ActivateSpawner() {
    Call(To::All, &AlienSpawner::ActivateSpawnerNetworked);
}

void AlienSpawner::ActivateSpawnerNetworked() {
    if (IsDead)
        return;
    // An independent nest of stage 3 stays quiet when it is activated at level 2, and needs
    // another activation at level 3 or later.
    if (mode == SpawnerMode::Slave) {
        spawn = true;
    } else if (const Ref<GameControllerProtect> protect = ProtectOfMatch();
               protect && protect->currentLevel >= stageNum) {
        spawn = true;
        // With 4 seconds between enemies and a bossesInterval of 5, this becomes 20 seconds.
        timeBetweenBosses =
            GameControllerBase::instance->waveManager->CurrentWave().secondsBetweenEnemies * bossesInterval;
    }
}

void AlienSpawner::SetSpawnerInSelfDefenseMode() {
    Call(To::AllBuffered, &AlienSpawner::SetSpawnerInSelfDefenseModeNetWorked);
}

void AlienSpawner::SetSpawnerInSelfDefenseModeNetWorked() {
    selfDefense = true;
    mode = SpawnerMode::Slave;
}

// ---- Sentinels and places

bool AlienSpawner::BuildSentinels() {
    // One at a time: false means that one is under way, whose delay goes on untouched. A sentinel
    // takes 60 seconds below the second level and 10 from there on.
    if (std::exchange(isBuildingSentinel, true))
        return false;
    Delay(spawnerLevel < 2 ? 60 : 10, &AlienSpawner::SentinelReady);
    return true;
}

void AlienSpawner::SentinelReady() {
    // Cleared before the checks, so that a peer that does not act now can still order one later.
    isBuildingSentinel = false;
    if (IsDead || !network->Room().IsMaster())
        return;
    // Where no place around the nest will do, the sentinel comes up at the nest itself.
    const std::vector<Vector3> places = GetEnemySpawnPositions(SentinelRing);
    network->Create("AlienSentinel", places.empty() ? transform.Position() : dice->Pick(places),
                    Quaternion::Identity, OwnedBy::Room);
}

std::vector<Ref<ZelvorActor>> AlienSpawner::Sentinels(float within) const {
    std::vector<Ref<ZelvorActor>> around = livingActors->Within(transform.Position(), within);
    std::erase_if(around,
                  [](const Ref<ZelvorActor>& one) { return one->actorNameId != ActorNameId::AlienSentinel; });
    return around;
}

bool AlienSpawner::HasEnoughSentinels() const {
    // Where sentinels are not allowed, true says that no more are wanted.
    if (Overmind::instance && !Overmind::instance->allowedSentinels)
        return true;
    // One more from Normal to Hard, and one more at the second level.
    const int hardness = std::min(static_cast<int>(AppSettings::instance->difficulty),
                                  static_cast<int>(AppSettings::Difficulty::Hard));
    // With hardness 2 the first level wants 1 and the second 2. With hardness 0 the first level
    // wants -1, which is met without a single sentinel.
    const int wanted = spawnerLevel == 0 ? 0 : spawnerLevel == 1 ? hardness - 1 : hardness;
    return static_cast<int>(Sentinels().size()) >= wanted;
}

std::vector<Vector3> AlienSpawner::GetEnemySpawnPositions(float radius) const {
    constexpr float AnyDepth = 10000, OnTheWays = 0.3f;
    const Vector3 eye = transform.Position() + Vector3::Up * 1.5f;
    std::vector<Vector3> places;
    // Twelve directions are tried, 30 degrees apart. One is left out when something blocks the way
    // to the ring at 1.5 metres above the nest's origin, when no ground lies below, or when no
    // point of the ways is within 0.3 metres of that ground. The result may therefore be empty.
    for (float degrees = 0; degrees < 360; degrees += 30) {
        const Vector3 outward = Quaternion::Euler(0, -degrees, 0).Right();
        if (physics->Ray(eye, outward, radius, LayersForRays, Triggers::Skip))
            continue;
        if (const auto ground =
                physics->Ray(eye + outward * radius, -Vector3::Up, AnyDepth, LayersForRays, Triggers::Skip))
            if (const std::optional<Vector3> place = Paths::instance->NearestPoint(ground->point, OnTheWays))
                places.push_back(*place);
    }
    return places;
}

void AlienSpawner::RefreshEnemySpawnPoints() {
    constexpr float BroodRing = 4;
    spawnPositions.clear();
    for (const Vector3 place : GetEnemySpawnPositions(BroodRing))
        spawnPositions.push_back(CreateEmpty("SpawnerSpawnPoint", {.position = place}));
    // The nest itself stands in, so that there is a place to spawn at in any case.
    if (spawnPositions.empty())
        spawnPositions.push_back(object);
    LeaveOutPockets();
}

void AlienSpawner::LeaveOutPockets() {
    if (!GameControllerBase::instance)
        return;
    const std::vector<Ref<SceneObject>>& starts = GameControllerBase::instance->SpawnPointsOf(0);
    // This reads the front of starts, so the condition below has to check first that there is one.
    // When every place is a pocket all of them are kept, so a list that had places never becomes
    // empty.
    const auto isPocket = [&](const Ref<SceneObject>& place) {
        return !Paths::instance->CanReach(place->transform.Position(), starts.front()->transform.Position());
    };
    // While the ways of a map are being baked, no place leads anywhere.
    if (!starts.empty() && starts.front() && !std::ranges::all_of(spawnPositions, isPocket))
        std::erase_if(spawnPositions, isPocket);
}

// ---- Death

void AlienSpawner::OnDeath() {
    constexpr float SecondsAsRuin = 15, GuardedWay = 12;
    spawn = false;
    AskLessons::NoteFallenNest(*this);
    if (SpawnerController::Counts(*this)) {
        SpawnerController::TellOfFallenNest();
        // The books of the waves are the master's, and reach the others with this death counted.
        if (network->Room().IsMaster())
            GameControllerBase::instance->waveManager->OnAlienSpawnerDestroyed();
    }
    if (const Ref<Overmind> overmind = OvermindOfConquer())
        overmind->WatchNests();
    for (std::size_t level = 0; level < visualStates.size(); ++level)
        if (level != 1)
            visualStates[level]->SetActive(false);
    if (const Ref<Animator> anim = object.GetBelow<Animator>())
        anim->Set("Dead", true);
    if (const Ref<Particles> spores = object.GetBelow<Particles>())
        spores->Stop();
    if (energyShieldActor && network->Room().IsMaster())
        network->Destroy(*energyShieldActor);
    // Nobody expects a ruin to be guarded, nor by those that the level has put on the way to it.
    const auto hasAnotherNest = [](const Ref<ZelvorActor>& sentinel) {
        // The ruin itself lies in this range too, and is passed over only because it is dead;
        // IsDead must be set before this runs.
        return std::ranges::any_of(livingActors->Within(sentinel->transform.Position(), SentinelRing + 1),
                                   [](const Ref<ZelvorActor>& one) {
                                       return one->actorNameId == ActorNameId::Spawner && !one->IsDead;
                                   });
    };
    for (const Ref<ZelvorActor>& sentinel : Sentinels(GuardedWay))
        if (!hasAnotherNest(sentinel))
            sentinel->ActorDeath();
    Delay(SecondsAsRuin, &AlienSpawner::DespawnSpawner);
}

void AlienSpawner::DespawnSpawner() {
    object.Get<ActorVisualStatus>()->StartDissolve();
    // Every peer repeats the attempt, so that the nest goes even if the master leaves during the
    // dissolve.
    Repeat(AppSettings::instance->StructuresDefaultDespawnTime, MasterWatch, &AlienSpawner::DestroySpawner);
}

void AlienSpawner::DestroySpawner() {
    if (!network->Room().IsMaster())
        return;
    // OnDeath has done this already, unless the master of that time left too early or the shield
    // became known only later. It goes before the nest, which holds the reference to it.
    if (energyShieldActor)
        network->Destroy(*energyShieldActor);
    network->Destroy(object);
}
