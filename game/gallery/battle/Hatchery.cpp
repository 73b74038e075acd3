/*
 * Every two seconds the master takes the nest a step further: it plants it, lets it age, raises it
 * to the second level, has sentinels built and starts the birth animation while the skirmish lacks
 * bred troops. The nest answers with `GaveBirth`, and only then does `Skirmish::Bear` make the
 * unit, at a spawn position picked at random.
 */
#include "game/gallery/battle/Hatchery.h"

#include "engine/network/Network.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/foundation/utilities/Dice.h"
#include "game/gallery/battle/Skirmish.h"

namespace {

constexpr float SecondsBetweenBirths = 2;

}  // namespace

void Hatchery::Describe(ClassOf<Hatchery>& it) {
    it.Field("skirmish", &Hatchery::skirmish);
    it.Field("secondsToGrow", &Hatchery::secondsToGrow);
}

void Hatchery::OnFirstFrame() {
    Repeat(0.1f, SecondsBetweenBirths, &Hatchery::Tend);
}

void Hatchery::Tend() {
    if (!network->Room().IsMaster())
        return;
    if (!nest)
        return Plant();
    // Age grows by the interval of the calls, so 30 seconds are reached on the 15th call after the
    // planting.
    age += SecondsBetweenBirths;
    // A dead nest, or one still below the first level, gets no further care, though its age has
    // been counted.
    if (nest->IsDead || nest->spawnerLevel < 1)
        return;
    if (nest->spawnerLevel == 1 && age >= secondsToGrow)
        nest->InitSpawnerL2();
    if (nest->spawnerLevel == 2 && nest->Sentinels().empty())
        nest->BuildSentinels();
    if (skirmish->LacksBrood())
        nest->StartAnimation();
}

void Hatchery::Plant() {
    age = 0;
    nest = network->Create("SK_ScaramarSpawner", transform.Position(), transform.Rotation(), OwnedBy::Room)
               ->Get<AlienSpawner>();
    nest->SetSpawnerVisualState(0);
    nest->RefreshEnemySpawnPoints();
    nest->GaveBirth.Add(*this,
                        [this] { skirmish->Bear(dice->Pick(nest->spawnPositions)->transform.Position()); });
}
