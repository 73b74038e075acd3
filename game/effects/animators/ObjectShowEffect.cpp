/*
 * Glides an object to its place with a tween, and may scale it with a second one. `OnCreated`
 * notes the starting place and applies `startScale`, so both are set before the delayed `Animate`
 * runs.
 */
#include "game/effects/animators/ObjectShowEffect.h"

#include "engine/maths/Ease.h"
#include "engine/time/Tween.h"

void ObjectShowEffect::Describe(ClassOf<ObjectShowEffect>& it) {
    it.Field("scaleFunction", &ObjectShowEffect::scaleFunction);
    it.Field("scaleAnimation", &ObjectShowEffect::scaleAnimation);
    it.Field("endPoint", &ObjectShowEffect::endPoint);
    it.Field("duration", &ObjectShowEffect::duration);
    it.Field("delay", &ObjectShowEffect::delay);
    it.Field("startScale", &ObjectShowEffect::startScale);
    it.Field("endScale", &ObjectShowEffect::endScale);
    it.Method("Animate", &ObjectShowEffect::Animate);
}

void ObjectShowEffect::OnCreated() {
    startPoint = transform.LocalPosition();
    transform.SetLocalScale(startScale);
}

void ObjectShowEffect::Animate() {
    // Indexed by the value of `ScaleFunction`, so the order must match that enum: `EaseOut` is 1
    // and picks `Ease::Out`.
    constexpr Ease Paces[] = {Ease::In, Ease::Out, Ease::InOut};
    Tween<Vector3>(*this, "AnimationEffect", startPoint, endPoint, duration, Paces[int(scaleFunction)],
                   [this](Vector3 place, float) { transform.SetLocalPosition(place); });
    // The growth eases out whatever `scaleFunction` says.
    if (scaleAnimation == ScaleAnimation::Enabled)
        Tween<Vector3>(*this, "ScaleEffect", startScale, endScale, duration, Ease::Out,
                       [this](Vector3 scale, float) { transform.SetLocalScale(scale); });
}
