/*
 * Keeps timestamped states from the stream in a ring and puts a chosen moment of them onto a
 * transform or a rigid body. Write and ReadChannels pass through the same channels in the same
 * order, because the values carry no names. Read stores what ReadChannels has built, Update finds
 * the two states around a time, and updateStates applies them by the mode of each channel. The
 * modes and isOfBody decide which values are in the stream, so sender and receiver need the same
 * settings.
 */
#include "game/spares/things/ComponentInterpolator.h"

#include "engine/physics/RigidBody.h"
#include "game/spares/things/NetworkObject.h"

namespace {

using Mode = NetworkObject::UpdateMode;

// A channel in Set mode holds the older value until the shown time reaches the newer state.
// Between 4 and 8 at a share of 0.25, Lerp gives 5 and Set gives 4.
Vector3 Between(Mode mode, Vector3 older, Vector3 newer, float share) {
    return mode == Mode::Lerp ? Blend(older, newer, share) : older;
}

Quaternion Between(Mode mode, Quaternion older, Quaternion newer, float share) {
    return mode == Mode::Lerp ? Slerp(older, newer, share) : older;
}

}  // namespace

void ComponentInterpolator::Write(ValueList& stream) const {
    const auto write = [&](Mode mode, const Value& value) {
        if (mode != Mode::None)
            stream.push_back(value);
    };
    if (isOfBody) {
        // A body that is gone is sent as zeros, so the reader still finds as many values as it
        // expects.
        write(nit.velocity, body ? body->Velocity() : Vector3());
        write(nit.angularVelocity, body ? body->TurnVelocity() : Vector3());
        return;
    }
    if (nit.parent) {
        const NetworkReference parent = NetworkReference::FromObject(nit.object.Parent());
        stream.push_back(parent.parentHandleId);
        stream.push_back(NetUtils::ToValue(parent.pathFromParent));
    }
    const Transform& transform = nit.transform;
    write(nit.position, nit.useLocalValues ? transform.LocalPosition() : transform.Position());
    write(nit.rotation, nit.useLocalValues ? transform.LocalRotation() : transform.Rotation());
    write(nit.scale, transform.LocalScale());
}

ComponentInterpolator::State ComponentInterpolator::ReadChannels(StateReader& stream) const {
    const auto read = [&](Mode mode, Vector3& value) {
        if (mode != Mode::None)
            value = stream.ReadPlausible();
    };
    State state{stream.time};
    if (isOfBody) {
        read(nit.velocity, state.v);
        read(nit.angularVelocity, state.angv);
        return state;
    }
    if (nit.parent) {
        state.parent.parentHandleId = stream.Read<int>();
        state.parent.pathFromParent = NetUtils::ToPath(stream.Read<Value>());
    }
    read(nit.position, state.pos);
    if (nit.rotation != Mode::None)
        state.rot = stream.Read<Quaternion>();
    read(nit.scale, state.scale);
    return state;
}

void ComponentInterpolator::Read(StateReader& stream) {
    // The state is complete before the ring is touched: if reading throws, the earlier states stay
    // as they were.
    State state = ReadChannels(stream);
    // Keeps timestamps from falling between one slot and the next, which the search in Update
    // relies on. An equal timestamp gets through.
    if (slotsUsed > 0 && Recent(0).timestamp > state.timestamp)
        return;
    states[nextFreeSlot] = std::move(state);
    lastRcvdSlot = nextFreeSlot;
    nextFreeSlot = (nextFreeSlot + 1) % Slots;
    // With all 20 slots in use, nextFreeSlot points at the oldest state, and the next one replaces
    // it.
    slotsUsed = std::min(slotsUsed + 1, Slots);
}

void ComponentInterpolator::Update(double interpolationTime) {
    if (slotsUsed == 0)
        return;
    if (Recent(0).timestamp <= interpolationTime || !*NetworkObject::interpolationEnabled) {
        updateStates(Recent(0), Recent(0), 0);
        return;
    }
    for (int age = 1; age < slotsUsed; ++age) {
        const State& older = Recent(age);
        // Only a full ring shows its oldest state for earlier times. Before that the loop runs out
        // and the object stays where it is.
        if (older.timestamp > interpolationTime && age < Slots - 1)
            continue;
        const State& newer = Recent(age - 1);
        const double span = newer.timestamp - older.timestamp;
        // States at 10 and 10.1 give a share of 0.25 at 10.025. Nearly equal timestamps give 0,
        // which avoids dividing by next to nothing.
        const double share = span > 0.0001 ? (interpolationTime - older.timestamp) / span : 0;
        updateStates(older, newer, static_cast<float>(share));
        return;
    }
}

void ComponentInterpolator::updateStates(const State& lhs, const State& rhs, float t) {
    if (isOfBody) {
        if (body && nit.velocity != Mode::None)
            body->SetVelocity(Between(nit.velocity, lhs.v, rhs.v, t));
        if (body && nit.angularVelocity != Mode::None)
            body->SetTurnVelocity(Between(nit.angularVelocity, lhs.angv, rhs.angv, t));
        return;
    }
    // Comes before the place is set, since local values count from the parent.
    if (nit.parent)
        updateParent(lhs);
    // Places below different parents have nothing between them.
    if (nit.useLocalValues && lhs.parent != rhs.parent)
        t = 0;

    Transform& transform = nit.transform;
    if (nit.position != Mode::None) {
        const Vector3 position = Between(nit.position, lhs.pos, rhs.pos, t);
        nit.useLocalValues ? transform.SetLocalPosition(position) : transform.SetPosition(position);
    }
    if (nit.rotation != Mode::None) {
        const Quaternion rotation = Between(nit.rotation, lhs.rot, rhs.rot, t);
        nit.useLocalValues ? transform.SetLocalRotation(rotation) : transform.SetRotation(rotation);
    }
    if (nit.scale != Mode::None)
        transform.SetLocalScale(Between(nit.scale, lhs.scale, rhs.scale, t));
}

void ComponentInterpolator::updateParent(const State& state) {
    if (NetworkReference::FromObject(nit.object.Parent()) == state.parent)
        return;
    // If no object is found, the loop is skipped and the object ends up without a parent.
    const Ref<SceneObject> parent = state.parent.FindObject();
    // Two objects that swap places can ask for a circle until the states of both have come.
    for (Ref<SceneObject> above = parent; above; above = above->Parent())
        if (above.Get() == &nit.object)
            return;
    nit.object.SetParent(parent);
}
