/*
 * Looks for fingers near the button's collider each frame and raises the click when a touch
 * begins.
 */
#include "game/spares/panels/HoverButton.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/foundation/utilities/FindIn.h"

void HoverButton::Describe(ClassOf<HoverButton>& it) {
    it.Event("ClickEvent", &HoverButton::ClickEvent);
}

void HoverButton::OnLateFrame() {
    constexpr float FingerRadius = 0.01f;
    const Ref<Collider> own = object.Get<Collider>();
    const bool isTouched = std::ranges::any_of(FindAllByTag("Finger"), [&](const Ref<SceneObject>& finger) {
        // The search covers only this object's layer, so the collider must be on that layer to be
        // found.
        return Contains(physics->InSphere(finger->transform.Position(), FingerRadius, LayerBit(object.layer)),
                        own);
    });
    if (!std::exchange(Pressed, isTouched) && isTouched)
        ClickEvent.Raise();
}
