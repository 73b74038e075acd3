#pragma once

#include <set>

#include "engine/objects/SceneObject.h"
#include "game/interaction/IInputForwarder.h"

class FPSController;
class VRInteractor;
class ZelvorPlayerController;

/// Plays the controller of one hand with mouse and keys while it is on, so that weapons, tools and vehicles
/// get the same actions, pressures and sticks as in a headset. There is one for each hand.
class FPSVRInputBridge : public Component, public IInputForwarder {
public:
    static void Describe(ClassOf<FPSVRInputBridge>& it);

    Ref<VRInteractor> hand;

    bool ActionPressed(const std::string& action) const override;
    Vector2 PadPos(int side) const override;
    bool PadPressed() const override;

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    /// The action is held while that input is, if it went down when it was allowed, and stays allowed.
    void Follow(const std::string& action, std::string_view source, bool isAllowed);
    void Release(const std::string& action);

    Ref<ZelvorPlayerController> rig;
    Ref<FPSController> controller;
    std::set<std::string> held;
};
