#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/input/Key.h"
#include "engine/objects/Component.h"
#include "game/interaction/IInputForwarder.h"

/// What the player does with one hand; it belongs on that hand's object. The object's components get the
/// message "InputReceived" with the name of each action, and with "Released" behind it when its button is let
/// go. Nobody else sees buttons, so all works alike for every controller, for keys and for bots.
class VRInput : public Component {
public:
    static void Describe(ClassOf<VRInput>& it);

    /// Controllers with a pad, and those with a stick and two buttons for the thumb.
    enum class HMDType { VIVE, OCULUS };
    /// The buttons of both kinds. "Menu" is the thumb's upper button, B or Y.
    // clang-format off
    enum class Keys {
        TRIGGER, PAD_TOP, PAD_LEFT, PAD_RIGHT, PAD_BOTTOM, PAD_CENTRE, PAD_TOUCH, GRIP, MENU, AX,
        TRIGGER_OCULUS, PAD_TOP_OCULUS, PAD_LEFT_OCULUS, PAD_RIGHT_OCULUS, PAD_BOTTOM_OCULUS,
        PAD_CENTRE_OCULUS, PAD_TOUCH_OCULUS, GRIP_OCULUS, MENU_OCULUS, AX_OCULUS,
    };
    // clang-format on
    /// A row of the hand's table. A button may have several rows, and so may an action.
    struct Binding {
        Keys key = Keys::TRIGGER;
        std::string action;

        static void Describe(ClassOf<Binding>& it);
    };

    Side controllerHand = Side::Right;
    std::vector<Binding> VRActions;

    /// A bot's hand: every action is held, and no controller is read.
    bool botMode = false;
    /// While this is set, `fpsBridge` answers and the controller rests.
    bool fpsMode = false;
    Ref<IInputForwarder> fpsBridge;
    /// Sets both; none gives the hand back to its controller.
    void ForwardFrom(Ref<IInputForwarder> forwarder);

    bool ActionPressed(const std::string& action) const;
    /// Every listener has run when this returns.
    void SendMessageToInteractor(const std::string& action);
    std::vector<std::string> GetAllActionsForButton(Keys key, bool released) const;

    bool LeftHand() const { return controllerHand == Side::Left; }
    HMDType hmdType() const;
    /// The controller is strapped to the hand, and feels a grip whenever it is merely held.
    bool IsStrapped() const;

    // From 0 to 1.
    float TriggerPressure() const;
    float GripPressure() const;
    bool TriggerPressed() const { return TriggerPressure() > 0.5f; }
    bool GripPressed() const { return GripPressure() > 0.9f; }
    bool MenuPressed() const;
    bool AXPressed() const;

    /// The stick, or the pad in its place: x to the right and y forward, from -1 to 1.
    Vector2 PadPosition() const;
    /// It is pushed in.
    bool PadPressed() const;
    bool PadTouched() const;
    // A stick leans that way; a pad is pressed there.
    bool PadTopPressed() const;
    bool PadLeftPressed() const;
    bool PadRightPressed() const;
    bool PadBottomPressed() const;
    bool PadCentrePressed() const;

private:
    static constexpr int KeysOfAKind = 10;

    void OnFrame() override;

    bool ReadsController() const { return !fpsMode && !botMode; }
    Ref<IInputForwarder> Forwarder() const { return fpsMode ? fpsBridge : nullptr; }
    /// Whether the pad points along this axis rather than across it, and a stick at least so far.
    bool Leans(Vector2 axis, float stickReach) const;

    // These take the keys of the first kind, whatever the hand holds.
    bool IsHeld(Keys key) const;
    /// Notes the state of a button; true when that is news.
    bool Changes(Keys key, bool isDown);
    void Tell(Keys key, bool released);
    void FollowButton(Keys key, Key source);
    void FollowPad();
    void FollowStick();

    std::array<bool, KeysOfAKind> wasDown{};
    /// Where the pad went down; the thumb may be elsewhere when it comes up.
    Keys pressedZone = Keys::PAD_CENTRE;
};
