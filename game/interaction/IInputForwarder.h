#pragma once

#include <string>

#include "engine/maths/Vector.h"

/// Plays a hand in the place of its controller. It hands itself to `VRInput::ForwardFrom`, answers that
/// input's questions from then on, and tells presses and releases by `VRInput::SendMessageToInteractor`.
class IInputForwarder {
public:
    virtual ~IInputForwarder() = default;

    virtual bool ActionPressed(const std::string& action) const = 0;
    /// The stick of the left (0) or right (1) hand.
    virtual Vector2 PadPos(int hand) const = 0;

    // Keys know no pressure: unless these are overridden, they are all the way down while their action is.
    virtual float TriggerPressure() const { return ActionPressed("ACTION") ? 1 : 0; }
    virtual float GripPressure() const { return ActionPressed("PICKUP_DROP") ? 1 : 0; }
    virtual bool PadPressed() const { return false; }
};
