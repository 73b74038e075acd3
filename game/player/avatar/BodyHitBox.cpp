/*
 * Each frame puts the object under the head and refits its capsule once the height is off by five
 * centimetres or more.
 */
#include "game/player/avatar/BodyHitBox.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/CapsuleCollider.h"

void BodyHitBox::OnFrame() {
    // In metres.
    constexpr float NeckBelowEyes = 0.17f, Shortest = 0.6f, Tallest = 2.1f;
    /// A new shape costs more than a move.
    constexpr float Tolerance = 0.05f;
    const Vector3 eyes = head->transform.LocalPosition();
    if (!eyes.IsFinite())
        return;
    transform.SetLocalPosition(eyes.Flat());
    // Eyes at 1.7 give 1.53; eyes at 0.5 end at the shortest, 0.6.
    const float height = std::clamp(eyes.y - NeckBelowEyes, Shortest, Tallest);
    const Ref<CapsuleCollider> capsule = object.Get<CapsuleCollider>();
    if (std::abs(capsule->Height() - height) < Tolerance)
        return;
    capsule->SetHeight(height);
    capsule->SetCentre(Vector3::Up * (height / 2));
}
