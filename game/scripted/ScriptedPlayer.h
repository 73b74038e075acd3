#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/maths/Random.h"
#include "engine/time/Routine.h"
#include "game/player/Controls.h"
#include "game/scripted/ScriptedBody.h"
#include "game/scripted/Senses.h"
#include "game/scripted/Thing.h"

struct ControlPlace;

/// Plays the game as a person does, and only so: by mouse and keys, or with a headset. It outlasts scenes.
/// Its steps are routines, which throw when they can't be done within its `patience`.
///
///     Routine Visit(ScriptedPlayer& player) {
///         co_await player.PressControl("Play");
///         co_await player.WalkTo("WarpGate");
///     }
///     player->Perform(Visit(*player));
///
/// `Script` says the same in a text.
class ScriptedPlayer : public Component {
public:
    static void Describe(ClassOf<ScriptedPlayer>&) {}

    using Gear = ScriptedBody::Gear;
    /// Sits down at the current game. With a headset, best before the first scene.
    static Ref<ScriptedPlayer> Seat(Gear gear, const std::string& controllers = "oculus/touch_controller");

    std::shared_ptr<ScriptedBody> body;
    /// Seconds that one step may take.
    float patience = 20;
    /// The share of its shots that are aimed well; the others pass beside the enemy.
    float marksmanship = 1;
    Random luck{1};
    /// It shoots at this before all that is not close; may be none.
    Ref<SceneObject> prey;
    /// Hears what a script prints.
    std::function<void(const std::string&)> print;

    void Perform(Routine work);
    bool IsBusy() const { return !performance.IsDone(); }
    /// Why the last performance has ended early; empty when it has not.
    const std::string& Failure() const { return failure; }

    // ---- Steps. Without a side they use the main hand.

    /// `howItStands` is asked for the message, when patience has run out.
    Routine Await(std::function<bool()> condition, std::function<std::string()> howItStands);
    Routine Tap(Key key, float seconds = 0.1f);
    /// Whatever the gear in use has for it; a pad is pressed at that place.
    Routine Use(Controls::Control control, float seconds = 0.1f);
    void Hold(const Controls::Control& control, bool on = true);
    /// Of the mouse or of the main hand.
    Key Trigger() const;
    /// Takes the menu with which one builds, or puts it away.
    Routine TapForHandMenu();
    /// To look at what it holds: with a headset, the menu hangs there.
    Routine HoldUpOtherHand();
    /// Of the hand that is not the main one.
    static Side OtherSide();

    /// Turns the head, or the view.
    Routine LookAt(Thing thing);
    /// With the crosshair, the free mouse, or a hand and what it holds.
    Routine AimAt(Thing thing, std::optional<Side> side = {});
    Routine Click(Thing thing, std::optional<Key> key = {});
    /// Holds the trigger from one to the other.
    Routine Drag(Thing from, Thing to);
    /// Of a panel, by its name or its text, as soon as it is there and can be used: in its middle, or on one
    /// half, as a selector wants it.
    Routine PressControl(std::string name, std::optional<Side> half = {});
    /// Around what is in the way, as far as the ground knows a way.
    Routine WalkTo(Thing thing, float nearness = 1.5f);
    /// Toward a place that is asked for again and again, for so long, or until there is none any more.
    Routine WalkOn(float seconds, std::function<std::optional<Vector3>()> place);
    /// More or less toward it, out of a corner or off a rock from which no way leads.
    Routine JumpOff(Vector3 goal);
    /// With the jet pack, until it has landed. What is near and steep that way holds it back.
    Routine Fly(Vector3 launch);
    /// With a headset only.
    Routine ReachFor(Thing thing, std::optional<Side> side = {});
    /// To the middle of it, with what the hand takes things with.
    Routine Touch(Thing thing, std::optional<Side> side = {});
    Routine Glide(BodyPart part, ScriptedBody::Pose goal, float seconds = 0);

    // ---- One frame's worth of those; true when it is done

    bool TurnToward(Vector3 point);
    bool PointToward(Vector3 point, Side side, Senses::Toward toward = Senses::Toward::World);
    void Stride(bool forward);

private:
    /// Who teleports never walks.
    bool Leaps() const;
    Routine Guarded(Routine work);
    bool PointAtControl(const ControlPlace& place);
    bool PointHand(Side side, Vector3 from, Vector3 point, Senses::Toward toward);
    void SendHand(Side side, Vector3 position, Quaternion rotation);
    void NeedHeadset() const;

    RoutineHandle performance;
    std::string failure;
};
