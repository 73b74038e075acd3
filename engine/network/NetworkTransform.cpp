/*
 * Sends position, rotation and, if wanted, scale, and replays them from a timeline. `Read` takes
 * the values in the order in which `Write` lists them, so `isLocal` and `withScale` must be the
 * same on both sides. `Show` works out the place for the moment, and `Put` moves the object there.
 */
#include "engine/network/NetworkTransform.h"

void NetworkTransform::Describe(ClassOf<NetworkTransform>& it) {
    it.Field("isLocal", &NetworkTransform::isLocal);
    it.Field("withScale", &NetworkTransform::withScale);
    it.Field("jumpFrom", &NetworkTransform::jumpFrom);
}

void NetworkTransform::Write(ValueList& state) {
    state.emplace_back(isLocal ? transform.LocalPosition() : transform.Position());
    state.emplace_back(isLocal ? transform.LocalRotation() : transform.Rotation());
    if (withScale)
        state.emplace_back(isLocal ? transform.LocalScale() : transform.WorldScale());
}

void NetworkTransform::Read(StateReader& state, double now) {
    Place place{state.ReadPlausible(), state.Read<Quaternion>()};
    if (withScale)
        place.scale = state.ReadPlausible();
    timeline.Add(place, state.time, now);
}

void NetworkTransform::Show(double now) {
    const auto moment = timeline.Advance(now);
    if (!moment)
        return;
    const auto& [before, after, share] = *moment;
    // With `jumpFrom` at 5, states 4 metres apart and a share of 0.5 show the object 2 metres on.
    // If they are 6 metres apart, it stays at the first until the timeline has passed on to the
    // next.
    if (before == after || Distance(before.position, after.position) > jumpFrom)
        Put(before);
    else
        Put({Blend(before.position, after.position, share), Blend(before.rotation, after.rotation, share),
             Blend(before.scale, after.scale, share)});
}

void NetworkTransform::Put(const Place& place) {
    // Every move costs physics and drawing, so what rests is left alone.
    if (isLocal) {
        // The present scale is handed back unchanged, since scale is dealt with separately below.
        if (place.position != transform.LocalPosition() || !IsNear(place.rotation, transform.LocalRotation()))
            transform.SetLocalPlace(place.position, place.rotation, transform.LocalScale());
    } else if (!IsNear(place.position, transform.Position()) ||
               !IsNear(place.rotation, transform.Rotation())) {
        transform.SetPlace(place.position, place.rotation);
    }
    if (!withScale)
        return;
    const Ref<SceneObject> parent = isLocal ? nullptr : object.Parent();
    const Vector3 outer = parent ? parent->transform.WorldScale() : Vector3::One;
    // Turns a world scale into a local one: 2 below a parent of 4 becomes 0.5. A parent scaled to
    // 0 gives nothing finite, and then the scale stays as it is. With `isLocal` the divisor is 1.
    const Vector3 scale = place.scale.Scaled({1 / outer.x, 1 / outer.y, 1 / outer.z});
    if (scale.IsFinite() && scale != transform.LocalScale())
        transform.SetLocalScale(scale);
}
