/*
 * Pairs each warp gate of the match with an occlusion group and hands it the gate's parts, once
 * the map is built or, without a `WorldBuilder`, after a zero delay. The objects behind the gate
 * become the group's inside, and the lids its outside.
 */
#include "game/effects/culling/WarpgateOcclusionManager.h"

#include "engine/objects/Create.h"
#include "game/actors/ZelvorActor.h"
#include "game/effects/culling/OcclusionGroup.h"
#include "game/effects/culling/WarpgateOcclusionElements.h"
#include "game/match/GameControllerBase.h"
#include "game/world/WorldBuilder.h"

void WarpgateOcclusionManager::Describe(ClassOf<WarpgateOcclusionManager>& it) {
    it.Field("occlusionGroups", &WarpgateOcclusionManager::occlusionGroups);
    it.Field("doorstep", &WarpgateOcclusionManager::doorstep);
}

void WarpgateOcclusionManager::OnFirstFrame() {
    if (const Ref<WorldBuilder> builder = WorldBuilder::instance)
        builder->OnMapCreatedEvent.Add(*this, &WarpgateOcclusionManager::SetWarpgateOcclusion);
    else
        Delay(0, &WarpgateOcclusionManager::SetWarpgateOcclusion);
}

void WarpgateOcclusionManager::SetWarpgateOcclusion() {
    const auto& gates = GameControllerBase::instance->warpGates;
    // Gates and groups pair by index, so a gate without parts leaves its group unused and shifts
    // no other. With two groups and three gates, the third gets a copy of `doorstep` as its child.
    for (std::size_t i = 0; i < gates.size(); ++i) {
        const auto parts = gates[i] ? gates[i]->object.Get<WarpgateOcclusionElements>() : nullptr;
        if (!parts)
            continue;
        Ref<OcclusionGroup> group;
        if (i < occlusionGroups.size())
            group = occlusionGroups[i];
        else if (doorstep)
            group = Create(*doorstep, {.parent = gates[i]->object})->Get<OcclusionGroup>();
        if (group)
            group->Add(parts->occlusionObjects, parts->lids);
    }
}
