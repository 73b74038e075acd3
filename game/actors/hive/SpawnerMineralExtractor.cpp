/*
 * Draws minerals from a source within reach once a second and adds them to the Overmind's
 * resources. It looks for sources at the start and again when one yields nothing, and stops when
 * none is left.
 */
#include "game/actors/hive/SpawnerMineralExtractor.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/strategist/Overmind.h"

void SpawnerMineralExtractor::Describe(ClassOf<SpawnerMineralExtractor>& it) {
    it.Field("extractionSpeed", &SpawnerMineralExtractor::extractionSpeed);
    it.Field("extractionRadius", &SpawnerMineralExtractor::extractionRadius);
}

void SpawnerMineralExtractor::StartExtraction() {
    // A second start would otherwise extract twice a second.
    CancelDelays(&SpawnerMineralExtractor::ExtractMinerals);
    if (Overmind::instance && FindMineralSource())
        Repeat(1, 1, &SpawnerMineralExtractor::ExtractMinerals);
}

bool SpawnerMineralExtractor::FindMineralSource() {
    availableSources.clear();
    // A source may have several colliders, but is listed once.
    for (const Ref<Collider>& collider : physics->InSphere(transform.Position(), extractionRadius))
        if (const auto source = collider->object.GetAbove<MineralSource>();
            source && source->currentResources > 0)
            AddOnce(availableSources, source);
    Overmind::instance->MineralSourcesCaptured(availableSources);
    return !availableSources.empty();
}

void SpawnerMineralExtractor::ExtractMinerals() {
    if (!GameControllerBase::IsRunning() || object.Get<ZelvorActor>()->IsDead)
        return;
    // The list isn't empty here, since a search that finds nothing ends the repetition. The source
    // itself may be gone, which counts as nothing extracted.
    const Ref<MineralSource> currentSource = availableSources.back();
    const int extracted = currentSource ? currentSource->ExtractResources(extractionSpeed) : 0;
    Overmind::instance->AddResources(extracted);
    if (extracted == 0 && !FindMineralSource())
        CancelDelays(&SpawnerMineralExtractor::ExtractMinerals);
}
