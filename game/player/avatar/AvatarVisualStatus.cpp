/*
 * Switches an avatar between its living, ghostly and hidden looks, and passes jumps and landings
 * on to a jet pack if it has one. Looks are applied to one list joined from body and head at
 * creation, so later changes to either list do not reach it.
 */
#include "game/player/avatar/AvatarVisualStatus.h"

#include <bit>

#include "engine/physics/Layers.h"
#include "engine/scenery/Drawn.h"
#include "game/player/movement/JetPackController.h"

void AvatarVisualStatus::Describe(ClassOf<AvatarVisualStatus>& it) {
    it.Field("bodyMeshes", &AvatarVisualStatus::bodyMeshes);
    it.Field("headMeshes", &AvatarVisualStatus::headMeshes);
    it.Field("ghostMaterial", &AvatarVisualStatus::ghostMaterial);
    it.Field("hoverOutline", &AvatarVisualStatus::hoverOutline);
    it.Field("jetPack", &AvatarVisualStatus::jetPack);
}

void AvatarVisualStatus::OnCreated() {
    meshes = bodyMeshes;
    meshes.insert(meshes.end(), headMeshes.begin(), headMeshes.end());
}

void AvatarVisualStatus::SetVisualState(VisualStatus::VisualState newState) {
    using enum VisualStatus::VisualState;
    object.SetActive(newState != Hidden);
    // Material and outline stay as they were while hidden; the next visible state sets both.
    if (newState == Hidden)
        return;
    for (const Ref<Drawn>& mesh : meshes) {
        mesh->material = newState == Alive ? MaterialAsset() : ghostMaterial;
        // Each visible state ends a hover outline, so SetHoverMaterial has to come after it.
        mesh->outline = {0, 0, 0, 0};
    }
}

void AvatarVisualStatus::SetHoverMaterial() {
    for (const Ref<Drawn>& mesh : meshes)
        mesh->outline = hoverOutline;
}

// Switches the meshes and not their objects, so it leaves alone what ActivateHead has set.
void AvatarVisualStatus::Draw(bool draws) const {
    for (const Ref<Drawn>& mesh : meshes)
        mesh->SetEnabled(draws);
}

void AvatarVisualStatus::ShowHeadToOnlookers() const {
    // LayersNamed gives a mask, but an object takes a layer's number: a mask of 256 has eight
    // zeros below its bit, and so means layer 8.
    ActivateHead(true, std::countr_zero(LayersNamed({"OwnHead"})));
}

void AvatarVisualStatus::ActivateHead(bool active, int layer) const {
    for (const Ref<Drawn>& part : headMeshes) {
        part->object.SetActive(active);
        part->object.layer = layer;
    }
}

void AvatarVisualStatus::Jump() {
    if (jetPack)
        jetPack->Jump();
}

void AvatarVisualStatus::Land() {
    if (jetPack)
        jetPack->Land();
}
