/*
 * Sends the channels of an object from its owner and shows them to the others with a delay.
 * WriteState and ReadState hand the stream to the interpolators in turn, and OnFrame asks these
 * for a moment in the past that depends on the round trip. When the owner changes, the collected
 * states are dropped.
 */
#include "game/spares/things/NetworkObject.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/physics/RigidBody.h"

void NetworkObject::Describe(ClassOf<NetworkObject>& it) {
    it.Field("parent", &NetworkObject::parent);
    it.Field("position", &NetworkObject::position);
    it.Field("rotation", &NetworkObject::rotation);
    it.Field("scale", &NetworkObject::scale);
    it.Field("velocity", &NetworkObject::velocity);
    it.Field("angularVelocity", &NetworkObject::angularVelocity);
    it.Field("useLocalValues", &NetworkObject::useLocalValues);
    it.Field("onChangeOnly", &NetworkObject::onChangeOnly);
    it.Field("lerpMultiplicator", &NetworkObject::lerpMultiplicator);
}

double NetworkObject::GetInterpolationBackTime() {
    return GetInterpolationBackTime(Truncate(network->Client().RoundTrip() * 1000));
}

double NetworkObject::GetInterpolationBackTime(int roundTripMilliseconds) {
    // The limits themselves belong to the next step: 49 gives 0.05 seconds, 50 gives 0.1, and from
    // 600 on it is 1.
    for (const int limit : {50, 100, 200, 400, 600})
        if (roundTripMilliseconds < limit)
            return limit / 1000.0;
    return 1;
}

void NetworkObject::WriteState(ValueList& state) {
    for (const ComponentInterpolator& interpolator : cipols)
        interpolator.Write(state);
}

void NetworkObject::ReadState(StateReader& state) {
    for (ComponentInterpolator& interpolator : cipols)
        interpolator.Read(state);
}

void NetworkObject::OnCreated() {
    // The order in this list is the order in the stream, so the transform has to come first for
    // all peers.
    cipols.emplace_back(*this);
    if (const Ref<RigidBody> body = object.Get<RigidBody>())
        cipols.emplace_back(*this, body);
    // States from the time before the change would otherwise pull the object back to where it was.
    if (const Ref<NetworkView> view = object.GetAbove<NetworkView>(Inactive::Include))
        view->OwnerChanged.Add(*this, &NetworkObject::ForgetStates);
}

void NetworkObject::OnFrame() {
    // The owner moves the object itself; showing received states would overwrite that.
    if (IsMine())
        return;
    // Just below a step of the back time, the next state would still be on its way when it is needed.
    const double way = network->Client().RoundTrip() + 2 * SecondsBetweenUrgentStates;
    // At a round trip of 49 ms the step gives 50 ms, while the way is 49 ms plus two sending
    // intervals; the longer one counts.
    const double shown =
        (network->Client().Time() - std::max(GetInterpolationBackTime(), way)) * lerpMultiplicator;
    for (ComponentInterpolator& interpolator : cipols)
        interpolator.Update(shown);
}

void NetworkObject::ForgetStates() {
    for (ComponentInterpolator& interpolator : cipols)
        interpolator.Clear();
}
