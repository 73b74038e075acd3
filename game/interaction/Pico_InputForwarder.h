#pragma once

#include <set>
#include <string>

#include "engine/objects/SceneObject.h"
#include "game/interaction/VRInput.h"

/// Plays its hand in the build for the Pico store, whose controllers have one fixed set of actions, whatever
/// they call themselves. In other builds, and on a flat screen, it does nothing.
class Pico_InputForwarder : public Component, public IInputForwarder {
public:
    static void Describe(ClassOf<Pico_InputForwarder>&) {}

    bool ActionPressed(const std::string& action) const override { return held.contains(action); }
    Vector2 PadPos(int hand) const override;
    float TriggerPressure() const override;
    float GripPressure() const override;
    bool PadPressed() const override;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Follow(Key leftKey, const std::string& action);

    Ref<VRInput> vrInput;
    std::set<std::string> held;
};
