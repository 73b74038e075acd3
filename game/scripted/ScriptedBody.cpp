/*
 * Gathers pushes, text, mouse moves and limb goals until Read passes them to the Input, emptying
 * what was queued so that it counts once. Read then follows the gear of that moment: a headset
 * moves the limbs on and reports their poses, while a mouse first clears away a headset that was
 * there before.
 */
#include "game/scripted/ScriptedBody.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/maths/Numbers.h"

namespace {

constexpr float StandingEyes = 1.7f;
constexpr Vector3 RestingRightHand{0.25f, -0.45f, 0.3f};
// Of a brisk person, in metres and degrees a second.
constexpr float LimbSpeed = 2.5f;
constexpr float LimbTurnSpeed = 540;

// A quaternion and its negative mean the same turn, so a negative w flips the axis to suit the
// shorter way round. From 0 to 90 degrees about y within 0.5 s gives 180 degrees a second about y.
Vector3 SpinBetween(Quaternion from, Quaternion to, float seconds) {
    const Quaternion turn = to * from.Inverse();
    const Vector3 axis = Vector3{turn.x, turn.y, turn.z}.Normalized() * (turn.w < 0 ? -1.0f : 1.0f);
    return axis * (Angle(from, to) / seconds);
}

}  // namespace

ScriptedBody::ScriptedBody(Gear gear, std::string controllers)
    : gear(gear), controllers(std::move(controllers)) {
    Glide(BodyPart::Head, {{0, StandingEyes, 0}});
    Rest(Side::Left);
    Rest(Side::Right);
    for (Limb& limb : limbs)
        limb = {limb.goal, limb.goal};
}

void ScriptedBody::Glide(BodyPart part, const Pose& goal, float seconds) {
    Limb& limb = limbs[std::size_t(part)];
    limb.goal = goal;
    // The slower of moving and turning decides: 0.5 m takes 0.2 s and 90 degrees take 0.17 s, so
    // both end after 0.2 s. The tiny minimum keeps the time above 0, since ReadHeadset passes over
    // limbs with no time left.
    const float brisk = std::max({Distance(limb.now.position, goal.position) / LimbSpeed,
                                  Angle(limb.now.rotation, goal.rotation) / LimbTurnSpeed, 1e-4f});
    limb.secondsLeft = seconds > 0 ? seconds : brisk;
}

void ScriptedBody::Rest(Side side) {
    Glide(HandOn(side), {RestingRightHand.Scaled({side == Side::Left ? -1.0f : 1.0f, 1, 1})});
}

ScriptedBody::Pose ScriptedBody::Chest() const {
    const Pose& head = limbs[std::size_t(BodyPart::Head)].now;
    return {head.position, Quaternion::Look(Cross(head.rotation.Right(), Vector3::Up))};
}

void ScriptedBody::Read(Input& input) {
    for (const auto& [key, pressure] : std::exchange(pushes, {})) {
        if (IsOnKeyboard(key) && pressure > 0)
            input.strokes.push_back({.key = key});
        input.Set(key, pressure);
    }
    for (const Side side : {Side::Left, Side::Right})
        if (const std::optional<Vector2> place = std::exchange(sticks[std::size_t(side)], {}))
            input.SetStick(side, *place);
    if (!typed.empty())
        input.strokes.push_back({.text = std::exchange(typed, "")});

    if (gear == Gear::Headset)
        return ReadHeadset(input);
    if (!input.headset.runtime.empty())
        LoseHeadset(input);
    ReadMouse(input);
}

void ScriptedBody::LoseHeadset(Input& input) {
    input.headset = {};
    for (const BodyPart part : {BodyPart::Head, BodyPart::LeftHand, BodyPart::RightHand})
        input.SetPose(part, {});
    // Whatever its hands still held.
    for (Key key = Key::LeftTrigger; key < Key::PadLeft; key = Key(int(key) + 1))
        input.Set(key, 0);
}

void ScriptedBody::ReadMouse(Input& input) {
    Vector2 motion = std::exchange(mouseMotion, {});
    const std::optional<Vector2> place = std::exchange(mousePlace, {});
    if (input.cursor != Input::Cursor::Bound) {
        if (place)
            motion = *place - input.mouse.place;
        input.mouse.place += motion;
    }
    input.mouse.motion += motion;
    input.mouse.wheel += std::exchange(wheel, 0);
}

void ScriptedBody::ReadHeadset(Input& input) {
    Headset& headset = input.headset;
    if (headset.runtime.empty()) {
        headset.runtime = headset.model = "Scripted headset";
        headset.controllers.fill(controllers);
        headset.isShowing = headset.hasFocus = true;
    }

    const float seconds = Game::Current()->clock.RealFrameTime();
    for (const BodyPart part : {BodyPart::Head, BodyPart::LeftHand, BodyPart::RightHand}) {
        Limb& limb = limbs[std::size_t(part)];
        if (limb.secondsLeft > 0) {
            // A share of the time left, not of the whole, makes even steps: with 0.2 s left and
            // frames of 0.05 s it is 1/4, then 1/3, 1/2 and 1. The clamp lets a long frame end at
            // the goal.
            const float share = Clamp01(seconds / limb.secondsLeft);
            limb.now = {Blend(limb.now.position, limb.goal.position, share),
                        Slerp(limb.now.rotation, limb.goal.rotation, share)};
            limb.secondsLeft -= seconds;
        }

        // The head comes first in the loop, so the hands already go by where it is in this frame.
        const Pose from = part == BodyPart::Head ? Pose() : Chest();
        TrackedPose pose{.isTracked = true,
                         .position = from.position + from.rotation * limb.now.position,
                         .rotation = from.rotation * limb.now.rotation};
        if (const TrackedPose& before = input.Pose(part); before.isTracked && seconds > 0) {
            pose.velocity = (pose.position - before.position) / seconds;
            pose.spin = SpinBetween(before.rotation, pose.rotation, seconds);
        }
        input.SetPose(part, pose);
    }
}
