#include "engine/headset/Controllers.h"

#include <algorithm>

#include "engine/headset/OpenXr.h"
#include "engine/input/Input.h"

namespace {

/// All that is pressed or pushed, whether it can be half way or not.
constexpr struct {
    Key left;
    const char* name;
} keyActions[] = {
    {Key::LeftTrigger, "trigger"},        {Key::LeftGrip, "grip"}, {Key::LeftLower, "lower_button"},
    {Key::LeftUpper, "upper_button"},     {Key::LeftMenu, "menu"}, {Key::LeftStick, "stick_press"},
    {Key::LeftStickTouch, "stick_touch"},
};

/// Where an action is on a controller.
struct Place {
    const char* action;
    const char* left;
    /// As on the left when it isn't given.
    const char* right = nullptr;
};

struct Kind {
    const char* name;
    std::vector<Place> places;
};

constexpr const char* Nowhere = "";

/// A pad beside a stick has two halves, which stand in for the thumb's two buttons.
const Kind kinds[] = {
    {"oculus/touch_controller",
     {{"trigger", "trigger/value"},
      {"grip", "squeeze/value"},
      {"lower_button", "x/click", "a/click"},
      {"upper_button", "y/click", "b/click"},
      {"menu", "menu/click", Nowhere},
      {"stick", "thumbstick"},
      {"stick_press", "thumbstick/click"},
      {"stick_touch", "thumbstick/touch"}}},
    {"valve/index_controller",
     {{"trigger", "trigger/value"},
      {"grip", "squeeze/value"},
      {"lower_button", "a/click"},
      {"upper_button", "b/click"},
      // Its own menu button belongs to the runtime.
      {"menu", "trackpad/force"},
      {"stick", "thumbstick"},
      {"stick_press", "thumbstick/click"},
      {"stick_touch", "thumbstick/touch"}}},
    {"htc/vive_controller",
     {{"trigger", "trigger/value"},
      {"grip", "squeeze/click"},
      {"upper_button", "menu/click"},
      {"menu", "menu/click"},
      {"stick", "trackpad"},
      {"stick_press", "trackpad/click"},
      {"stick_touch", "trackpad/touch"}}},
    {"microsoft/motion_controller",
     {{"trigger", "trigger/value"},
      {"grip", "squeeze/click"},
      {"menu", "menu/click"},
      {"stick", "thumbstick"},
      {"stick_press", "thumbstick/click"},
      {"pad", "trackpad"},
      {"pad_press", "trackpad/click"}}},
    {"khr/simple_controller", {{"trigger", "select/click"}, {"menu", "menu/click"}}},
};

/// So far from its middle a worn stick may lie when nobody touches it.
constexpr float WornStick = 0.35f;

constexpr const char* HandNames[] = {"left", "right"};

}  // namespace

std::vector<std::string> Controllers::KnownKinds() {
    std::vector<std::string> names;
    for (const Kind& kind : kinds)
        names.emplace_back(kind.name);
    return names;
}

Controllers::Controllers(XrInstance instance, XrSession session) : instance(instance), session(session) {
    XrActionSetCreateInfo wanted{.type = XR_TYPE_ACTION_SET_CREATE_INFO};
    Write(wanted.actionSetName, "play");
    Write(wanted.localizedActionSetName, "Play");
    Check(xrCreateActionSet(instance, &wanted, &set), "xrCreateActionSet");
    for (std::size_t side = 0; side < hands.size(); ++side)
        hands[side].path = PathOf(std::string("/user/hand/") + HandNames[side]);

    for (const auto& action : keyActions)
        keys.push_back(Add(action.name, XR_ACTION_TYPE_FLOAT_INPUT));
    stick = Add("stick", XR_ACTION_TYPE_VECTOR2F_INPUT);
    pad = Add("pad", XR_ACTION_TYPE_VECTOR2F_INPUT);
    padPress = Add("pad_press", XR_ACTION_TYPE_FLOAT_INPUT);
    grip = Add("grip_pose", XR_ACTION_TYPE_POSE_INPUT);
    aim = Add("aim_pose", XR_ACTION_TYPE_POSE_INPUT);
    shaking = Add("haptic", XR_ACTION_TYPE_VIBRATION_OUTPUT);
    SuggestBindings();

    const XrSessionActionSetsAttachInfo attached{
        .type = XR_TYPE_SESSION_ACTION_SETS_ATTACH_INFO, .countActionSets = 1, .actionSets = &set};
    Check(xrAttachSessionActionSets(session, &attached), "xrAttachSessionActionSets");
    for (Hand& hand : hands) {
        hand.keys.resize(keys.size());
        XrActionSpaceCreateInfo space{.type = XR_TYPE_ACTION_SPACE_CREATE_INFO,
                                      .subactionPath = hand.path,
                                      .poseInActionSpace = {.orientation = {.w = 1}}};
        space.action = grip;
        Check(xrCreateActionSpace(session, &space, &hand.grip), "xrCreateActionSpace");
        space.action = aim;
        Check(xrCreateActionSpace(session, &space, &hand.aim), "xrCreateActionSpace");
    }
}

Controllers::~Controllers() {
    xrDestroyActionSet(set);
}

std::uint64_t Controllers::PathOf(const std::string& text) const {
    XrPath path = 0;
    Check(xrStringToPath(instance, text.c_str(), &path), "xrStringToPath");
    return path;
}

XrAction Controllers::Add(const char* name, int type) const {
    const XrPath paths[] = {hands[0].path, hands[1].path};
    XrActionCreateInfo wanted{.type = XR_TYPE_ACTION_CREATE_INFO,
                              .actionType = XrActionType(type),
                              .countSubactionPaths = 2,
                              .subactionPaths = paths};
    Write(wanted.actionName, name);
    Write(wanted.localizedActionName, name);
    XrAction action = nullptr;
    Check(xrCreateAction(set, &wanted, &action), "xrCreateAction");
    return action;
}

void Controllers::SuggestBindings() const {
    const auto actionCalled = [&](std::string_view name) {
        if (name == "pad" || name == "pad_press")
            return name == "pad" ? pad : padPress;
        const auto found =
            std::ranges::find(keyActions, name, [](const auto& action) { return action.name; });
        return found == std::end(keyActions) ? stick : keys[std::size_t(found - keyActions)];
    };
    for (const Kind& kind : kinds) {
        std::vector<XrActionSuggestedBinding> bindings;
        for (const std::string hand : HandNames) {
            const std::string start = "/user/hand/" + hand;
            for (const Place& place : kind.places)
                if (const char* at = hand == "right" && place.right ? place.right : place.left; at != Nowhere)
                    bindings.push_back({actionCalled(place.action), PathOf(start + "/input/" + at)});
            bindings.push_back({grip, PathOf(start + "/input/grip/pose")});
            bindings.push_back({aim, PathOf(start + "/input/aim/pose")});
            bindings.push_back({shaking, PathOf(start + "/output/haptic")});
        }
        const XrInteractionProfileSuggestedBinding suggested{
            .type = XR_TYPE_INTERACTION_PROFILE_SUGGESTED_BINDING,
            .interactionProfile = PathOf(std::string("/interaction_profiles/") + kind.name),
            .countSuggestedBindings = std::uint32_t(bindings.size()),
            .suggestedBindings = bindings.data()};
        Check(xrSuggestInteractionProfileBindings(instance, &suggested),
              "xrSuggestInteractionProfileBindings");
    }
}

void Controllers::Read(Input& input) {
    const XrActiveActionSet active{.actionSet = set};
    const XrActionsSyncInfo wanted{
        .type = XR_TYPE_ACTIONS_SYNC_INFO, .countActiveActionSets = 1, .activeActionSets = &active};
    const XrResult result = xrSyncActions(session, &wanted);
    Check(result, "xrSyncActions");
    // Some headsets go on telling what the hands do elsewhere.
    if (result == XR_SESSION_NOT_FOCUSED)
        return LetGo(input);
    for (const Side side : {Side::Left, Side::Right})
        Read(side, hands[std::size_t(side)], input);
}

void Controllers::LetGo(Input& input) {
    for (const Side side : {Side::Left, Side::Right}) {
        Hand& hand = hands[std::size_t(side)];
        for (std::size_t i = 0; i < keys.size(); ++i)
            if (std::exchange(hand.keys[i], {}).value != 0)
                input.Set(KeyOn(side, keyActions[i].left), 0);
        if (std::exchange(hand.stick, {}).value != Vector2())
            input.SetStick(side, {});
        if (std::exchange(hand.pad, {}).value)
            input.Set(KeyOn(side, hand.half), 0);
    }
}

template <class T>
bool Controllers::Told<T>::Take(T now, float push, float rest) {
    isStale = isStale && push > rest;
    return !isStale && std::exchange(value, now) != now;
}

std::optional<float> Controllers::PressureOf(XrAction action, const Hand& hand) const {
    const XrActionStateGetInfo wanted{
        .type = XR_TYPE_ACTION_STATE_GET_INFO, .action = action, .subactionPath = hand.path};
    XrActionStateFloat state{.type = XR_TYPE_ACTION_STATE_FLOAT};
    Check(xrGetActionStateFloat(session, &wanted, &state), "xrGetActionStateFloat");
    return state.isActive ? std::optional(state.currentState) : std::nullopt;
}

Vector2 Controllers::PlaceOn(XrAction action, const Hand& hand) const {
    const XrActionStateGetInfo wanted{
        .type = XR_TYPE_ACTION_STATE_GET_INFO, .action = action, .subactionPath = hand.path};
    XrActionStateVector2f state{.type = XR_TYPE_ACTION_STATE_VECTOR2F};
    Check(xrGetActionStateVector2f(session, &wanted, &state), "xrGetActionStateVector2f");
    return state.isActive ? Vector2{state.currentState.x, state.currentState.y} : Vector2{};
}

Vector2 Controllers::PlaceOfStick(const Hand& hand) const {
    const Vector2 place = PlaceOn(stick, hand);
    const auto touch =
        std::ranges::find(keyActions, Key::LeftStickTouch, [](const auto& one) { return one.left; });
    // A thumb in a glove isn't felt, but pushes farther.
    const bool leansAlone =
        place.Length() <= WornStick && PressureOf(keys[std::size_t(touch - keyActions)], hand) == 0.0f;
    return leansAlone ? Vector2() : place;
}

void Controllers::Read(Side side, Hand& hand, Input& input) const {
    constexpr float AtRest = 0.15f;
    for (std::size_t i = 0; i < keys.size(); ++i)
        if (const float value = PressureOf(keys[i], hand).value_or(0);
            hand.keys[i].Take(value, value, AtRest))
            input.Set(KeyOn(side, keyActions[i].left), value);
    if (const Vector2 place = PlaceOfStick(hand); hand.stick.Take(place, place.Length(), WornStick))
        input.SetStick(side, place);
    if (const bool isPressed = PressureOf(padPress, hand) > 0.5f;
        hand.pad.Take(isPressed, isPressed, AtRest)) {
        // The thumb may be elsewhere when it comes up.
        if (isPressed)
            hand.half = PlaceOn(pad, hand).y > 0 ? Key::LeftUpper : Key::LeftLower;
        input.Set(KeyOn(side, hand.half), isPressed);
    }

    XrInteractionProfileState kind{.type = XR_TYPE_INTERACTION_PROFILE_STATE};
    Check(xrGetCurrentInteractionProfile(session, hand.path, &kind), "xrGetCurrentInteractionProfile");
    if (std::exchange(hand.kind, kind.interactionProfile) != kind.interactionProfile)
        input.headset.controllers[std::size_t(side)] = NameOfKind(kind.interactionProfile);
}

std::string Controllers::NameOfKind(std::uint64_t path) const {
    char name[XR_MAX_PATH_LENGTH] = "";
    std::uint32_t length = 0;
    if (path != XR_NULL_PATH)
        Check(xrPathToString(instance, path, sizeof name, &length, name), "xrPathToString");
    const std::string_view whole = name, start = "/interaction_profiles/";
    return std::string(whole.substr(whole.starts_with(start) ? start.size() : 0));
}

void Controllers::ReadPoses(Input& input, XrSpace room, XrTime time) const {
    for (const Side side : {Side::Left, Side::Right}) {
        const Hand& hand = hands[std::size_t(side)];
        const BodyPart part = side == Side::Left ? BodyPart::LeftHand : BodyPart::RightHand;
        TrackedPose pose = LocatePose(hand.grip, room, time, input.Pose(part));
        // The grip lies as a stick in the fist does; the hand is to point.
        if (const TrackedPose pointing = LocatePose(hand.aim, room, time, pose); pointing.isTracked)
            pose.rotation = pointing.rotation;
        input.SetPose(part, pose);
    }
}

void Controllers::Vibrate(Side side, float strength, float seconds, float frequency) const {
    const XrHapticActionInfo where{.type = XR_TYPE_HAPTIC_ACTION_INFO,
                                   .action = shaking,
                                   .subactionPath = hands[std::size_t(side)].path};
    const XrHapticVibration how{.type = XR_TYPE_HAPTIC_VIBRATION,
                                .duration = XrDuration(std::clamp(seconds, 0.001f, 10.0f) * 1e9),
                                .frequency = frequency,
                                .amplitude = strength};
    Check(xrApplyHapticFeedback(session, &where, reinterpret_cast<const XrHapticBaseHeader*>(&how)),
          "xrApplyHapticFeedback");
}
