#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/network/Streamed.h"
#include "game/spares/things/ComponentInterpolator.h"

/// Shows the others how the owner moves an object: a little in the past, between the two states around that
/// moment. The object's view has to observe it. Kept for things that pass from parent to parent.
class NetworkObject : public Component, public Streamed {
public:
    static void Describe(ClassOf<NetworkObject>& it);

    /// Not sent; shown state by state; or blended between two.
    enum class UpdateMode { None, Set, Lerp };

    // Set by the template, the same for all peers.
    /// Also which object is its parent.
    bool parent = false;
    UpdateMode position = UpdateMode::Lerp;
    UpdateMode rotation = UpdateMode::Lerp;
    UpdateMode scale = UpdateMode::None;
    UpdateMode velocity = UpdateMode::Set;
    UpdateMode angularVelocity = UpdateMode::Set;
    /// Position and rotation are those below the parent, not those in the world.
    bool useLocalValues = true;
    /// Has no effect: states can be lost, so each one carries all channels.
    bool onChangeOnly = true;
    /// The moment that is shown is multiplied by this.
    float lerpMultiplicator = 1;

    /// Off, every object shows its newest state.
    static inline PerGame<bool> interpolationEnabled{true};

    /// For the transform, then for the rigid body if there is one.
    std::vector<ComponentInterpolator> cipols;

    /// How far in the past objects are shown, in seconds, with the present round trip or with the given one.
    static double GetInterpolationBackTime();
    static double GetInterpolationBackTime(int roundTripMilliseconds);

    void WriteState(ValueList& state) override;
    void ReadState(StateReader& state) override;
    bool IsUrgent() const override { return true; }

private:
    void OnCreated() override;
    void OnFrame() override;

    void ForgetStates();
};
