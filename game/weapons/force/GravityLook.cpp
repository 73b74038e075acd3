/*
 * Turns two inputs, whether the ray is on and how fast a hurl would be, into light, movement and
 * sound. `SetRayActive` stores the switch in `rayActive`; `MoveClaws` reads it to ease the claws
 * open or shut and to set spin and pitch. `DrawRay` places the line and its marker anew at each
 * call and keeps nothing from the last one. Apart from the line, the linked objects are used
 * unchecked, so a template has to set them.
 */
#include "game/weapons/force/GravityLook.h"

#include <algorithm>

#include "engine/effects/WorldLine.h"
#include "engine/maths/Geometry.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/sound/SoundSource.h"

namespace {

constexpr float RestingPitch = -1.22f;
/// In degrees, and degrees a second.
constexpr float ClawsOpen = 24, IdleSpin = 40, ActiveSpin = 180, SpinByForce = 25;
/// Each second no more than two claws pass before the eyes: more would flicker.
constexpr float FastestSpin = 240;
constexpr int PointsOfABentRay = 50;

}  // namespace

void GravityLook::Describe(ClassOf<GravityLook>& it) {
    it.Field("pointerTransform", &GravityLook::pointerTransform);
    it.Field("lineRenderer", &GravityLook::lineRenderer);
    it.Field("marker", &GravityLook::marker);
    it.Field("glowEffectInstance", &GravityLook::glowEffectInstance);
    it.Field("GravityFieldControllers", &GravityLook::GravityFieldControllers);
    it.Field("loopSound", &GravityLook::loopSound);
    it.Field("startSound", &GravityLook::startSound);
    it.Field("endSound", &GravityLook::endSound);
    it.Field("shootEffectPrefab", &GravityLook::shootEffectPrefab);
}

// A repeated call with the same value ends at once, or the start sound would begin again each
// time. The new value is stored even without a line, so the claws still follow it.
void GravityLook::SetRayActive(bool active) {
    if (std::exchange(rayActive, active) == active || !lineRenderer)
        return;
    lineRenderer->SetEnabled(active);
    marker->SetActive(active);
    // A new ray holds nothing yet; `DrawRay` lights the glow once it does.
    glowEffectInstance->SetActive(false);
    loopSound->Stop();
    if (!lineRenderer->object.IsActive())
        return;
    (active ? startSound : endSound)->Play();
    loopSound->pitch = RestingPitch;
    if (active)
        loopSound->Play();
}

void GravityLook::DrawRay(Vector3 target, bool isGrabbing) const {
    const Vector3 start = pointerTransform->transform.Position();
    marker->transform.SetPosition(target);
    marker->transform.SetLocalScale(Vector3::One * (isGrabbing ? 3.f : 1.f));
    glowEffectInstance->SetActive(isGrabbing);
    lineRenderer->points = {start, target};
    if (!isGrabbing)
        return;
    // The middle control point lies half the distance ahead along the barrel. The curve therefore
    // leaves the muzzle straight and bends to the body later.
    const Vector3 bend = start + pointerTransform->transform.Forward() * (Distance(start, target) / 2);
    lineRenderer->points.clear();
    for (int i = 0; i < PointsOfABentRay; ++i)
        lineRenderer->points.push_back(OnBezier(start, bend, target, float(i) / PointsOfABentRay));
}

void GravityLook::MoveClaws(float seconds, float force) {
    // Opening takes a sixth of a second, closing a third.
    opening = Clamp01(opening + (rayActive ? 6 : -3) * seconds);
    // With open claws the spin is 180 degrees a second plus 25 for each unit of force, so the cap
    // of 240 is met at a force of 2.4.
    const float spin = std::min(Blend(IdleSpin, ActiveSpin, opening) + force * SpinByForce, FastestSpin);
    GravityFieldControllers->transform.Turn({0, 0, spin * seconds});
    for (const Ref<SceneObject>& claw : GravityFieldControllers->Children()) {
        // Dropping z leaves the direction away from the barrel, which becomes the claw's up axis;
        // the tilt about x then opens each claw outward, wherever it sits.
        const Vector3 outward = claw->transform.LocalPosition().Scaled({1, 1, 0});
        claw->transform.SetLocalRotation(Quaternion::Look(Vector3::Forward, outward.Normalized()) *
                                         Quaternion::Euler(-ClawsOpen * opening, 0, 0));
    }
    loopSound->pitch = RestingPitch - force / 100;
}

void GravityLook::ShowShot() const {
    const Transform& muzzle = pointerTransform->transform;
    Create(*shootEffectPrefab, {.position = muzzle.Position(), .rotation = muzzle.Rotation()});
}
