#pragma once

#include <array>

#include "engine/network/Streamed.h"
#include "game/multiplayer/replication/NetworkReference.h"

class NetworkObject;
class RigidBody;

/// The last states of a `NetworkObject`'s transform, or of its rigid body, and the moments between them.
class ComponentInterpolator {
public:
    struct State {
        /// When it was sent, on the shared clock.
        double timestamp = 0;
        NetworkReference parent;
        Vector3 pos;
        Quaternion rot;
        Vector3 scale = Vector3::One;
        Vector3 v, angv;
    };

    explicit ComponentInterpolator(NetworkObject& nit) : nit(nit) {}
    ComponentInterpolator(NetworkObject& nit, Ref<RigidBody> body) : nit(nit), isOfBody(true), body(body) {}

    void Write(ValueList& stream) const;
    /// Leaves out a state that is older than the newest. Throws at one that no object can be in.
    void Read(StateReader& stream);
    /// Shows a moment of the shared clock; beyond the newest state nothing is guessed.
    void Update(double interpolationTime);
    void Clear() { slotsUsed = 0; }

private:
    static constexpr int Slots = 20;

    State ReadChannels(StateReader& stream) const;
    /// The state so many before the newest.
    const State& Recent(int age) const { return states[(lastRcvdSlot + Slots - age) % Slots]; }
    /// `t` leads from the older state to the newer.
    void updateStates(const State& lhs, const State& rhs, float t);
    void updateParent(const State& state);

    NetworkObject& nit;
    /// Stays so when the body is gone: the stream has to keep its form.
    bool isOfBody = false;
    Ref<RigidBody> body;

    std::array<State, Slots> states;
    int lastRcvdSlot = 0;
    int nextFreeSlot = 0;
    int slotsUsed = 0;
};
