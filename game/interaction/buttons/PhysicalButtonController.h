#pragma once

#include "game/interaction/buttons/PhysicalControl.h"

class Button;
class Group;

/// A button of a panel that is pressed with a fingertip: an object of the player's rig with the tag "Finger".
/// Its face sinks as the finger nears, and it clicks when that pushes through.
class PhysicalButtonController : public PhysicalControl {
public:
    static void Describe(ClassOf<PhysicalButtonController>& it);

    Ref<Button> thisButton;
    /// What sinks: the button's own object unless set.
    Ref<SceneObject> face;
    /// Where the press ends; it goes along this object's forward axis.
    Ref<SceneObject> canvas;
    /// If set, the button rests while this is faded out.
    Ref<Group> canvasGroup;
    /// The face's local depth while no finger is near, and the distance in metres at which it begins to sink.
    float nonPressedValue = -150;
    float maxDist = 0.08f;

    /// No more than once a second.
    void Click() override;

private:
    void OnLateFrame() override;

    Ref<SceneObject> NearestFinger();
    void ResetClick() { clicked = false; }

    std::vector<Ref<SceneObject>> fingers;
    Ref<SceneObject> closestFinger;
    Vector3 prevFingerPos;
    /// How far it has pushed without a break.
    float accumulated = 0;
    bool clicked = false;
};
