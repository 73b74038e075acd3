#include "game/tutorials/hall/TutorialSpawner.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "engine/time/Routine.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAISystem.h"

namespace {

constexpr const char* Runner = "BugModel2AI";
constexpr const char* FirstPlace = "Range spawn ";

std::vector<Ref<SceneObject>> SpawnPoints() {
    std::vector<Ref<SceneObject>> points;
    while (const Ref<SceneObject> point = FindByName(FirstPlace + std::to_string(points.size() + 1)))
        points.push_back(point);
    return points;
}

}  // namespace

void TutorialSpawner::Describe(ClassOf<TutorialSpawner>& it) {
    it.Field("enemyNumSelector", &TutorialSpawner::enemyNumSelector);
    it.Field("timeBetweenEnemiesSelector", &TutorialSpawner::timeBetweenEnemiesSelector);
    it.Field("spawnBtn", &TutorialSpawner::spawnBtn);
    it.Field("cancelBtn", &TutorialSpawner::cancelBtn);
    it.Field("bugSwitch", &TutorialSpawner::bugSwitch);
    it.Field("remainingEnemies", &TutorialSpawner::remainingEnemies);
    it.Method("AddRegularEnemyToWave", &TutorialSpawner::AddRegularEnemyToWave);
    it.Method("RemoveRegularEnemyFromWave", &TutorialSpawner::RemoveRegularEnemyFromWave);
    it.Method("AddBossToWave", &TutorialSpawner::AddBossToWave);
    it.Method("RemoveBossFromWave", &TutorialSpawner::RemoveBossFromWave);
    it.Method("CreateWave", &TutorialSpawner::CreateWave);
    it.Method("CancelSpawn", &TutorialSpawner::CancelSpawn);
}

void TutorialSpawner::OnFirstFrame() {
    SetDefaultValues();
    CountDown(0);
}

void TutorialSpawner::SetDefaultValues() {
    if (!thisWave.enemyTypes.empty() || !thisWave.bossTypes.empty())
        return;
    AddRegularEnemyToWave(Runner);
    bugSwitch->SetOn(true);
}

// ---- The choice

void TutorialSpawner::AddRegularEnemyToWave(const std::string& name) {
    thisWave.enemyTypes.push_back(name);
}

void TutorialSpawner::RemoveRegularEnemyFromWave(const std::string& name) {
    if (const auto found = std::ranges::find(thisWave.enemyTypes, name); found != thisWave.enemyTypes.end())
        thisWave.enemyTypes.erase(found);
}

void TutorialSpawner::AddBossToWave(const std::string& name) {
    thisWave.bossTypes.push_back({name});
}

void TutorialSpawner::RemoveBossFromWave(const std::string& name) {
    const auto last =
        std::ranges::find(thisWave.bossTypes.rbegin(), thisWave.bossTypes.rend(), name, &WaveBoss::enemyType);
    if (last != thisWave.bossTypes.rend())
        thisWave.bossTypes.erase(std::next(last).base());
}

// ---- The wave

void TutorialSpawner::CreateWave() {
    const bool hasBosses = !thisWave.bossTypes.empty(), hasOthers = !thisWave.enemyTypes.empty();
    if (!hasBosses && !hasOthers)
        return;
    const int count = std::stoi(enemyNumSelector->Title());
    const int bosses = !hasOthers ? count : hasBosses ? dice->Int(0, count / 2 + 1) : 0;
    thisWave.secondsBetweenEnemies = std::stof(timeBetweenEnemiesSelector->Title());
    CountDown(count);
    Start(Spawn(bosses, count - bosses));
}

Routine TutorialSpawner::Spawn(int bosses, int enemies) {
    constexpr float GapSpread = 0.35f;
    // The player may take kinds off the list meanwhile.
    for (; bosses > 0 && !thisWave.bossTypes.empty(); --bosses) {
        SpawnEnemy(dice->Pick(thisWave.bossTypes).enemyType);
        co_await Seconds(thisWave.secondsBetweenEnemies);
    }
    for (; enemies > 0 && !thisWave.enemyTypes.empty(); --enemies) {
        SpawnEnemy(dice->Pick(thisWave.enemyTypes));
        co_await Seconds(thisWave.secondsBetweenEnemies * dice->Float(1, 1 + GapSpread));
    }
    CountDown(-bosses - enemies);
}

void TutorialSpawner::SpawnEnemy(const std::string& enemyTag) {
    constexpr float LowFlight = 3, HighFlight = 5;
    CountDown(-1);
    WaveManager& director = *GameControllerBase::instance->waveManager;
    const std::vector<Ref<SceneObject>> points = SpawnPoints();
    const std::size_t before = director.aliveEnemies.size();
    director.target = ZelvorPlayerController::instance->object;
    if (!points.empty())
        director.SpawnEnemy(enemyTag, dice->Pick(points), nullptr, false);
    if (director.aliveEnemies.size() == before)
        return;
    ++director.pendingToKill;
    TalvecAISystem& enemy = *director.aliveEnemies.back()->talvecRef;
    enemy.defaultTargetTransform = director.target;
    enemy.despawnOnDeath = true;
    if (enemy.CanFlyRef == UnitTuning::CanFly::Yes)
        enemy.PreferredFlightHeight = enemy.PreferredAttackHeight =
            enemyTag == "Insect" ? HighFlight : LowFlight;
}

void TutorialSpawner::CountDown(int change) {
    remainingEnemiesNum += change;
    remainingEnemies->SetText(std::to_string(remainingEnemiesNum));
    cancelBtn->SetActive(remainingEnemiesNum > 0);
    spawnBtn->SetActive(remainingEnemiesNum <= 0);
}

void TutorialSpawner::CancelSpawn() {
    StopRoutines();
    CountDown(-remainingEnemiesNum);
}

void TutorialSpawner::Clear() {
    CancelSpawn();
    GameControllerBase::instance->waveManager->DestroyRemainingAliveEnemies();
}
