/*
 * Joins several volumes into one inside and switches two sets of meshes against each other. Setup
 * collects the meshes and assumes the starting side; after that a repeated check asks the volumes
 * where the player's head is and switches only on a change. Hand-filled groups set up on a timer,
 * while those with `AutoInit` wait for the map and fill themselves from what their volumes touch.
 */
#include "game/effects/culling/OcclusionGroup.h"

#include <algorithm>
#include <utility>

#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "game/effects/culling/OcclusionManager.h"
#include "game/world/WorldBuilder.h"

void OcclusionGroup::Describe(ClassOf<OcclusionGroup>& it) {
    it.Field("PlayerStartsOutside", &OcclusionGroup::PlayerStartsOutside);
    it.Field("AutoInit", &OcclusionGroup::AutoInit);
    it.Field("occlusionVolumes", &OcclusionGroup::occlusionVolumes);
    it.Field("InsideGameObjects", &OcclusionGroup::InsideGameObjects);
    it.Field("OutsideGameObjects", &OcclusionGroup::OutsideGameObjects);
}

// The meshes are collected at 1 second, ahead of the first check at 2. With `AutoInit` but no
// `WorldBuilder` neither happens.
void OcclusionGroup::OnFirstFrame() {
    if (!AutoInit) {
        Delay(1, &OcclusionGroup::SetRenderersList);
        Repeat(2, 0.2f, &OcclusionGroup::CheckPlayerInVolume);
    } else if (const Ref<WorldBuilder> builder = WorldBuilder::instance) {
        builder->OnMapCreatedEvent.Add(*this, &OcclusionGroup::InitOcclusionGroup);
    }
}

// What is inside comes from the group's own volumes, since touching ones join only afterwards;
// those just widen the space that counts as inside. Anything listed by hand in `InsideGameObjects`
// is dropped.
void OcclusionGroup::InitOcclusionGroup() {
    InsideGameObjects.clear();
    for (const Ref<OcclusionManager>& volume : occlusionVolumes)
        std::ranges::copy(volume->GetOverlappingObjects(object), std::back_inserter(InsideGameObjects));
    SetRenderersList();
    GetOverlappingTriggers();
    Repeat(2, 0.2f, &OcclusionGroup::CheckPlayerInVolume);
}

void OcclusionGroup::SetRenderersList() {
    insideRenderers.Collect(InsideGameObjects);
    outsideRenderers.Collect(OutsideGameObjects);
    playerInVolume = !PlayerStartsOutside;
    Show();
}

// This shows the new meshes at once, because the repeated check does so only when the player
// crosses over. It adds to the collected ones, so it may come before or after the setup.
void OcclusionGroup::Add(const std::vector<Ref<SceneObject>>& inside,
                         const std::vector<Ref<SceneObject>>& outside) {
    insideRenderers.Collect(inside);
    outsideRenderers.Collect(outside);
    Show();
}

// The query takes half extents, so a scale of 10 reaches 5 to each side. It can find the group's
// own volumes too, hence the test against duplicates.
void OcclusionGroup::GetOverlappingTriggers() {
    for (const Ref<Collider>& collider :
         physics->InBox(transform.Position(), transform.LocalScale() / 2, Quaternion::Identity,
                        LayersNamed({"OcclusionVolume"}))) {
        const Ref<OcclusionManager> volume = collider->object.GetAbove<OcclusionManager>();
        if (volume && std::ranges::find(occlusionVolumes, volume) == occlusionVolumes.end())
            occlusionVolumes.push_back(volume);
    }
}

// One volume is enough, so walking from one into another that overlaps it switches nothing.
void OcclusionGroup::CheckPlayerInVolume() {
    const bool isInside = std::ranges::any_of(occlusionVolumes, [](const Ref<OcclusionManager>& volume) {
        return volume && volume->IsPlayerInVolume();
    });
    if (std::exchange(playerInVolume, isInside) != isInside)
        Show();
}

void OcclusionGroup::Show() const {
    insideRenderers.Show(playerInVolume);
    outsideRenderers.Show(!playerInVolume);
}
