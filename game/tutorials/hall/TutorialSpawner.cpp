/*
 * Lets the player put together a wave of enemies on the range, start it and break it off. The
 * choice is kept in one wave, which is copied when the fight begins and then spawned bit by bit by
 * a routine. What is left is the sum of those still waiting and those alive in the match's wave
 * manager. That sum decides whether the panel shows the choice or the fight, and whether the
 * button begins or ends.
 */
#include "game/tutorials/hall/TutorialSpawner.h"

#include <algorithm>

#include "engine/Game.h"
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

// Counts up from 1 and stops at the first number that isn't found, so the points must be numbered
// without gaps: with 1, 2 and 4 placed, 4 is never used.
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
    it.Field("bugSwitch", &TutorialSpawner::bugSwitch);
    it.Field("choice", &TutorialSpawner::choice);
    it.Field("fight", &TutorialSpawner::fight);
    it.Field("remainingEnemies", &TutorialSpawner::remainingEnemies);
    it.Field("touch", &TutorialSpawner::touch);
    it.Method("AddRegularEnemyToWave", &TutorialSpawner::AddRegularEnemyToWave);
    it.Method("RemoveRegularEnemyFromWave", &TutorialSpawner::RemoveRegularEnemyFromWave);
    it.Method("AddBossToWave", &TutorialSpawner::AddBossToWave);
    it.Method("RemoveBossFromWave", &TutorialSpawner::RemoveBossFromWave);
    it.Method("CreateWave", &TutorialSpawner::CreateWave);
    it.Method("BeginOrEnd", &TutorialSpawner::BeginOrEnd);
}

void TutorialSpawner::OnFirstFrame() {
    SetDefaultValues();
}

void TutorialSpawner::OnFrame() {
    // Outside a match one only looks at it.
    if (!GameControllerBase::instance)
        return;
    // Who has felled the last one may still be shooting.
    constexpr double SecondsToCalm = 1.5;
    const Clock& clock = Game::Current()->clock;
    const int left = CountLeft();
    // While anyone is left, the calm keeps moving 1.5 seconds ahead. If the last one falls at
    // second 20, the choice comes back at about 21.5.
    if (left > 0)
        calmFrom = clock.Now() + SecondsToCalm;
    const bool isCalm = clock.HasReached(calmFrom);
    choice->SetActive(isCalm);
    touch->SetActive(isCalm);
    fight->SetActive(!isCalm);
    remainingEnemies->SetText(std::to_string(left));
}

// Fills in one kind only when nothing at all is chosen, and sets its switch to match. CreateWave
// calls it again, so that a wave never has to pick from two empty lists.
void TutorialSpawner::SetDefaultValues() {
    if (!thisWave.enemyTypes.empty() || !thisWave.bossTypes.empty())
        return;
    AddRegularEnemyToWave(Runner);
    bugSwitch->SetOn(true);
}

// ---- The choice

void TutorialSpawner::AddRegularEnemyToWave(const std::string& name) {
    // A name may stand here more than once, and is then picked that much more often.
    thisWave.enemyTypes.push_back(name);
}

// Takes out one entry, so a name added twice stays in the wave once. An unknown name changes
// nothing.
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
    // A reverse iterator's base lies one past its element, hence the step on. With A, B, A,
    // removing A erases the last one and leaves A, B.
    if (last != thisWave.bossTypes.rend())
        thisWave.bossTypes.erase(std::next(last).base());
}

// ---- The wave

void TutorialSpawner::CreateWave() {
    SetDefaultValues();
    const bool hasBosses = !thisWave.bossTypes.empty(), hasOthers = !thisWave.enemyTypes.empty();
    // The selector's title must begin with a number, or the conversion throws.
    const int count = std::stoi(enemyNumSelector->Title());
    // Bosses alone make up the whole count, and without bosses there are none. With both kinds it
    // is a throw between bounds: for 6 enemies they are 0 and 4. The upper bound never exceeds a
    // count of 1 or more, so the others can't become negative.
    const int bosses = !hasOthers ? count : hasBosses ? dice->Int(0, count / 2 + 1) : 0;
    thisWave.secondsBetweenEnemies = std::stof(timeBetweenEnemiesSelector->Title());
    // The whole count is added before the first one appears, so that the panel doesn't take a gap
    // between two spawns for the end of the fight.
    remainingEnemiesNum += count;
    Start(Spawn(thisWave, bosses, count - bosses));
}

// The wave comes by value, so changing the choice doesn't touch a wave under way. Bosses come
// first at even gaps; the others wait up to 1.35 times as long, so 2 seconds become 2 to 2.7.
Routine TutorialSpawner::Spawn(Wave wave, int bosses, int enemies) {
    constexpr float GapSpread = 0.35f;
    for (; bosses > 0; --bosses) {
        SpawnEnemy(dice->Pick(wave.bossTypes).enemyType);
        co_await Seconds(wave.secondsBetweenEnemies);
    }
    for (; enemies > 0; --enemies) {
        SpawnEnemy(dice->Pick(wave.enemyTypes));
        co_await Seconds(wave.secondsBetweenEnemies * dice->Float(1, 1 + GapSpread));
    }
}

void TutorialSpawner::SpawnEnemy(const std::string& enemyTag) {
    constexpr float LowFlight = 3, HighFlight = 5;
    // Counted off before the attempt, because one that fails to appear would otherwise keep the
    // fight going for ever.
    --remainingEnemiesNum;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    const std::vector<Ref<SceneObject>> points = SpawnPoints();
    const std::size_t before = director.aliveEnemies.size();
    director.target = ZelvorPlayerController::instance->object;
    if (!points.empty())
        director.SpawnEnemy(enemyTag, dice->Pick(points), nullptr, false);
    // An unchanged number alive means that nothing appeared. This check must come before the last
    // entry is taken as the new enemy, or an older one would be changed instead.
    if (director.aliveEnemies.size() == before)
        return;
    ++director.pendingToKill;
    TalvecAISystem& enemy = *director.aliveEnemies.back()->talvecRef;
    enemy.defaultTargetTransform = director.target;
    enemy.despawnOnDeath = true;
    // Flyers attack at the height they fly at: 5 for "Insect", 3 for the others.
    if (enemy.CanFlyRef == UnitTuning::CanFly::Yes)
        enemy.PreferredFlightHeight = enemy.PreferredAttackHeight =
            enemyTag == "Insect" ? HighFlight : LowFlight;
}

// Needs a running match. It counts everyone alive in the wave manager, whoever spawned them.
int TutorialSpawner::CountLeft() const {
    return remainingEnemiesNum + int(GameControllerBase::instance->waveManager->aliveEnemies.size());
}

// The routine is stopped first, so that it can't send another enemy or count below zero after the
// reset.
void TutorialSpawner::Clear() {
    StopRoutines();
    remainingEnemiesNum = 0;
    GameControllerBase::instance->waveManager->DestroyRemainingAliveEnemies();
}

void TutorialSpawner::BeginOrEnd() {
    // The same button does both: with even one enemy waiting or alive it ends the fight.
    if (CountLeft() == 0) {
        CreateWave();
        return;
    }
    Clear();
    // Who ends it wants the panel.
    calmFrom = 0;
}
