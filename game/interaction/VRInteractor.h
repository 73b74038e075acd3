#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/interaction/VRInput.h"

class VRInteractableItem;
class WorldLine;

/// A hand. It hovers over the nearest item in its reach, takes it and lets it go. Each action of its
/// `VRInput` goes to the held item, or else the hovered one: all components of that object which have a
/// method of the action's name are called, with this hand as their argument.
class VRInteractor : public Component {
public:
    static void Describe(ClassOf<VRInteractor>& it);

    /// The length of a physics step wherever there are hands; with longer ones held things spin out.
    static constexpr float PhysicsStep = 0.006f;

    // Set by the template.
    /// What the hand's point hangs on; its own object unless set.
    Ref<SceneObject> controllerAnchor;
    /// The hand's point: reach is measured from here, and items are held here. Made when first needed.
    Ref<SceneObject> controllerAnchorOffset;
    /// Where the visible body puts this hand. It stays a child of the hand, also while it rests on an item.
    Ref<SceneObject> ikTarget;
    /// The controller as it is seen, if at all. Parts with `DontHide` stay while something is held.
    Ref<SceneObject> controllerModel;
    bool hideControllersWhileHolding = true;
    /// Drawn to the hovered item.
    Ref<WorldLine> hoverLine;
    bool useHoverLine = false;
    /// An item that the hand takes half a second after its start.
    Ref<SceneObject> objectReference;
    bool objectReferenceIsPrefab = false;
    /// The axis and length of the cone in which things are grabbed from afar. The right hand mirrors x.
    Vector3 forceGrabDirection{1, 0, 0};
    float forceGrabDistance = 0;

    /// Off, it feels nothing.
    bool triggerHapticPulse = true;
    /// The hand's pointer rests on a panel.
    bool overUI = false;
    /// On a list nearby, which has the hand's stick.
    bool scrollsList = false;
    /// It is busy with a gesture of both hands.
    bool manipulating = false;
    /// Whatever these two say.
    bool alwaysCanGrab = false;
    /// The hand looks for nothing by itself; others tell it by `Hover`.
    bool disableCheckHover = false;

    Ref<VRInput> vrInput;
    // None while there is none. To hand an item over, make it the hovered one and call `TryPickup`.
    Ref<VRInteractableItem> hoverItem;
    Ref<VRInteractableItem> heldItem;

    /// Moves the highlight to this item, or to none.
    void Hover(Ref<VRInteractableItem> item);
    /// Takes the hovered item. False when the hand is full, may not grab, or the item is in another one.
    bool TryPickup();
    /// Lets go, with the speed that the hand has.
    virtual void Drop();
    bool CanGrabObjects() const;
    void InputReceived(const std::string& action);

    bool IsLeftHand() const { return vrInput && vrInput->LeftHand(); }
    Ref<VRInteractor> GetOtherController();
    /// The player's rig, or the top of whatever else this hand belongs to.
    Ref<SceneObject> GetVRRigRoot();
    Ref<SceneObject> getControllerAnchor();
    Ref<SceneObject> getControllerAnchorOffset();

    /// `forceGrabDirection` in the world.
    Vector3 ForceGrabAxis();

    /// How the arm moves it, along the axes of the world; walking and flying don't count.
    Vector3 Velocity();
    /// In radians a second.
    Vector3 AngularVelocity();
    /// A tap, whose strength the device chooses; with 0 there is none.
    virtual void TriggerHapticPulse(int frames);
    /// From 0 to 1, for so long.
    void Feel(float strength, float seconds) const;
    void ToggleControllers(bool enable);

    /// Lets `ikTarget` rest on an object from now on; with none it returns to its own place.
    void SetIKTarget(Ref<SceneObject> anchor);
    /// Takes the present place of `ikTarget` as its own. Hands do so when they are created.
    void ResetIkTargets();
    bool IkInitialized() const { return ikTargetInitialized; }
    /// Frees the hand of whatever it holds or rests on.
    void ResetHandIk();

protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    struct Place {
        Vector3 position;
        Quaternion rotation;
    };

    void LockObjectToController();
    void CheckHover();
    /// What would grab an item that the hand sweeps over; empty when nothing is held down.
    std::string HeldGrabAction() const;
    void PositionHoverLine();
    void PlaceIkTarget();
    void CheckHandStuck();
    void MeasureMotion();
    bool IsTracked() const;

    Ref<VRInteractor> otherHand;
    int checkHover = 0;
    /// Listeners of a drop may ask for it once more.
    bool isDropping = false;
    double lastDropped = 0;

    bool ikTargetInitialized = false;
    Place ikRest;
    Ref<SceneObject> ikAnchor;

    // For hands that no device tracks, as seen from the rig.
    Place lastPlace;
    Vector3 measuredVelocity, measuredSpin;
};
