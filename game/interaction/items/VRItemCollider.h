#pragma once

#include "engine/physics/Collider.h"
#include "game/interaction/VRInteractableItem.h"

/// Says which item the collider of its object is a part of.
class VRItemCollider : public Component {
public:
    static void Describe(ClassOf<VRItemCollider>& it) { it.Field("item", &VRItemCollider::item); }

    Ref<VRInteractableItem> item;

    Ref<Collider> col() const { return object.Get<Collider>(); }
};
