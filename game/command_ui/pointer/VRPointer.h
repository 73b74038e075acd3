#pragma once

#include <optional>
#include <string>

#include "engine/objects/Component.h"
#include "engine/panels/Pointer.h"
#include "engine/scenery/Camera.h"

class VRInteractor;
class WorldLine;

/// Lets the hand on its object work panels: "ACTION" presses, the stick scrolls. It goes on in a pause. At a
/// flat screen the mouse works the panels, and this only tells hand and rig when it is on one.
class VRPointer : public Component {
public:
    static void Describe(ClassOf<VRPointer>& it);

    // Set by the template.
    /// Where the ray starts, and which way it goes; the hand itself unless set.
    Ref<SceneObject> pointerTransform;
    /// Drawn up to the panel, and hidden while there is none.
    Ref<WorldLine> lineRenderer;
    /// In metres, for a player of ordinary size.
    float maxPointerRange = 100;

    /// Whoever acts on the trigger holds back meanwhile.
    bool IsOverUI() const { return isOverUI; }

    /// From the hand to what it points at.
    Camera::Ray Way() const;

    /// The trigger was meant for something else: what it has pressed does nothing.
    void LetGo() { pointer.Rest(); }

    void InputReceived(const std::string& action);

    /// In metres, to the panel on which the mouse is, or the crosshair in its place. None if it is on none.
    static std::optional<float> PanelUnderMouse();
    static bool IsMouseOverUI() { return PanelUnderMouse().has_value(); }

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;

    void Aim();
    void Rest();
    void Tell(bool isOver);
    void Feel(const Theme::Feedback& feedback);

    Ref<VRInteractor> interactor;
    Pointer pointer;
    Vector3 hitPoint;
    bool isOverUI = false;
};
