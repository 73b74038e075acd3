#include "game/effects/culling/WarpgateOcclusionManager.h"

#include <algorithm>

#include "game/actors/ZelvorActor.h"
#include "game/effects/culling/OcclusionGroup.h"
#include "game/effects/culling/WarpgateOcclusionElements.h"
#include "game/match/GameControllerBase.h"
#include "game/world/WorldBuilder.h"

void WarpgateOcclusionManager::Describe(ClassOf<WarpgateOcclusionManager>& it) {
    it.Field("occlusionGroups", &WarpgateOcclusionManager::occlusionGroups);
}

void WarpgateOcclusionManager::OnFirstFrame() {
    if (const Ref<WorldBuilder> builder = WorldBuilder::instance)
        builder->OnMapCreatedEvent.Add(*this, &WarpgateOcclusionManager::SetWarpgateOcclusion);
}

void WarpgateOcclusionManager::SetWarpgateOcclusion() {
    const auto& gates = GameControllerBase::instance->warpGates;
    for (std::size_t i = 0; i < std::min(gates.size(), occlusionGroups.size()); ++i)
        if (const auto inner = gates[i] ? gates[i]->object.Get<WarpgateOcclusionElements>() : nullptr)
            occlusionGroups[i]->AddInside(inner->occlusionObjects);
}
