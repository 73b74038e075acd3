#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Camera;
class Drawn;
class VRGunHandler;

/// A telescopic sight on the gun above it. In a headset its lens shows a camera's picture while it is near
/// the eyes, and a press of the holding hand's stick changes the zoom. On a screen that press narrows the
/// whole view, and the next widens it again.
class Scope : public Component {
public:
    static void Describe(ClassOf<Scope>& it);

    Ref<Camera> camera;
    Ref<Drawn> lens;
    /// Degrees that the lens shows, one after the other.
    std::vector<float> zooms{8, 4};
    /// Those of the view on a screen.
    float screenZoom = 16;

    void ScopeToggle();

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { Widen(); }

    void Widen();

    Ref<VRGunHandler> gunHandler;
    bool wasPressed = false;
    std::size_t zoom = 0;
    /// The player's camera while it is narrowed, and how it was.
    Ref<Camera> narrowed;
    float usualView = 0;
};
