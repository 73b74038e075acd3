#include <bit>
#include <cmath>
#include <sstream>

#include "engine/headset/testing/Calls.h"

namespace {

/// What the common controllers have, by the standard; the same on both hands unless it begins with a side.
const std::map<std::string, std::string> controllerParts{
    {"khr/simple_controller", "select/click menu/click"},
    {"htc/vive_controller",
     "squeeze/click menu/click trigger/click trigger/value trackpad trackpad/click trackpad/touch"},
    {"microsoft/motion_controller",
     "menu/click squeeze/click trigger/value thumbstick thumbstick/click trackpad trackpad/click "
     "trackpad/touch"},
    {"oculus/touch_controller",
     "left:x/click left:x/touch left:y/click left:y/touch left:menu/click right:a/click right:a/touch "
     "right:b/click right:b/touch squeeze/value trigger/value trigger/touch thumbstick thumbstick/click "
     "thumbstick/touch thumbrest/touch"},
    {"valve/index_controller",
     "a/click a/touch b/click b/touch squeeze/value squeeze/force trigger/click trigger/value trigger/touch "
     "thumbstick thumbstick/click thumbstick/touch trackpad trackpad/force trackpad/touch"},
};

struct Binding {
    std::string kind;
    XrAction action;
    int hand;
    /// "trigger/value"
    std::string part;
};

struct Space {
    enum class What { Room, Head, Hand } what = What::Room;
    int hand = 0;
    bool isAim = false;
    /// Of a room's origin above the floor.
    float height = 0;
};

constexpr float HeadHeight = 1.7f;

/// By their handles, which count from 1.
std::vector<std::string> actions;
std::vector<Space> spaces;
std::vector<Binding> bindings;
bool isAttached = false;

int HandOf(XrPath path) {
    return TextOf(path) == "/user/hand/right";
}

bool Has(const std::string& kind, int hand, const std::string& part) {
    if (part == "grip/pose" || part == "aim/pose" || part == "haptic")
        return true;
    const auto found = controllerParts.find(kind);
    std::istringstream words(found == controllerParts.end() ? "" : found->second);
    for (std::string word; words >> word;)
        if (word == part || word == (hand == 0 ? "left:" : "right:") + part)
            return true;
    return false;
}

XrResult CreateActionSet(XrInstance, const XrActionSetCreateInfo*, XrActionSet* set) {
    *set = reinterpret_cast<XrActionSet>(3);
    return XR_SUCCESS;
}

XrResult DestroyActionSet(XrActionSet) {
    return XR_SUCCESS;
}

XrResult CreateAction(XrActionSet, const XrActionCreateInfo* wanted, XrAction* action) {
    const std::string name = wanted->actionName;
    if (name.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-_.") != std::string::npos)
        return Refuse(XR_ERROR_PATH_FORMAT_INVALID, "the action name \"" + name + "\"");
    if (std::ranges::count(actions, name) > 0)
        return Refuse(XR_ERROR_NAME_DUPLICATED, "two actions \"" + name + "\"");
    actions.push_back(name);
    *action = reinterpret_cast<XrAction>(actions.size());
    return XR_SUCCESS;
}

XrResult SuggestBindings(XrInstance, const XrInteractionProfileSuggestedBinding* suggested) {
    const std::string kind =
        TextOf(suggested->interactionProfile).substr(std::string("/interaction_profiles/").size());
    for (std::uint32_t i = 0; i < suggested->countSuggestedBindings; ++i) {
        const auto& [action, path] = suggested->suggestedBindings[i];
        const std::string& text = TextOf(path);
        const int hand = text.starts_with("/user/hand/right/");
        // Behind the hand there is one more word, "input" or "output".
        const std::string part = text.substr(text.find("put/") + 4);
        if (!Has(kind, hand, part))
            return Refuse(XR_ERROR_PATH_UNSUPPORTED, kind + " has no " + text);
        bindings.push_back({kind, action, hand, part});
    }
    return isAttached ? Refuse(XR_ERROR_ACTIONSETS_ALREADY_ATTACHED, "late bindings") : XR_SUCCESS;
}

XrResult Attach(XrSession, const XrSessionActionSetsAttachInfo*) {
    isAttached = true;
    return Alive();
}

XrResult SyncActions(XrSession, const XrActionsSyncInfo*) {
    // Like some real ones, it still tells what is held then.
    return HasFocus() ? Alive() : XR_SESSION_NOT_FOCUSED;
}

/// The part of the controller in a hand that does an action now, if any.
const Binding* BindingFor(const XrActionStateGetInfo& wanted) {
    const TestRuntime& test = TestRuntime::Get();
    const int hand = HandOf(wanted.subactionPath);
    for (const Binding& binding : bindings)
        if (binding.kind == test.kind && binding.action == wanted.action && binding.hand == hand)
            return &binding;
    return nullptr;
}

XrResult GetFloat(XrSession, const XrActionStateGetInfo* wanted, XrActionStateFloat* state) {
    const Binding* const binding = BindingFor(*wanted);
    state->isActive = binding != nullptr;
    state->currentState = 0;
    if (binding)
        for (const auto& [part, value] : TestRuntime::Get().hands[std::size_t(binding->hand)].values)
            if (part == binding->part)
                state->currentState = value;
    return Alive();
}

XrResult GetStick(XrSession, const XrActionStateGetInfo* wanted, XrActionStateVector2f* state) {
    const Binding* const binding = BindingFor(*wanted);
    state->isActive = binding != nullptr;
    state->currentState = {};
    if (binding) {
        const TestRuntime::Hand& hand = TestRuntime::Get().hands[std::size_t(binding->hand)];
        state->currentState = {hand.stickX, hand.stickY};
    }
    return Alive();
}

XrResult GetKind(XrSession, XrPath, XrInteractionProfileState* state) {
    state->interactionProfile = PathTo("/interaction_profiles/" + TestRuntime::Get().kind);
    return Alive();
}

XrResult Vibrate(XrSession, const XrHapticActionInfo* where, const XrHapticBaseHeader* how) {
    const auto& vibration = *reinterpret_cast<const XrHapticVibration*>(how);
    TestRuntime::Get().vibrations.push_back({HandOf(where->subactionPath), vibration.amplitude,
                                             float(vibration.duration) / 1e9f, vibration.frequency});
    return Alive();
}

XrResult Add(const Space& space, XrSpace* made) {
    spaces.push_back(space);
    *made = reinterpret_cast<XrSpace>(spaces.size());
    return Alive();
}

const Space& At(XrSpace space) {
    return spaces.at(reinterpret_cast<std::size_t>(space) - 1);
}

XrResult CreateActionSpace(XrSession, const XrActionSpaceCreateInfo* wanted, XrSpace* space) {
    const std::string& action = actions.at(reinterpret_cast<std::size_t>(wanted->action) - 1);
    for (const Binding& binding : bindings)
        if (binding.action == wanted->action)
            return Add({.what = Space::What::Hand,
                        .hand = HandOf(wanted->subactionPath),
                        .isAim = binding.part == "aim/pose"},
                       space);
    return Refuse(XR_ERROR_PATH_UNSUPPORTED, "a place for " + action + ", which is bound to nothing");
}

XrResult EnumerateRooms(XrSession, std::uint32_t room, std::uint32_t* count, XrReferenceSpaceType* entries) {
    const XrReferenceSpaceType all[] = {XR_REFERENCE_SPACE_TYPE_VIEW, XR_REFERENCE_SPACE_TYPE_LOCAL,
                                        XR_REFERENCE_SPACE_TYPE_STAGE};
    return Return(std::span(all, TestRuntime::Get().hasFloor ? 3 : 2), room, count, entries);
}

XrResult CreateRoom(XrSession, const XrReferenceSpaceCreateInfo* wanted, XrSpace* space) {
    if (wanted->referenceSpaceType == XR_REFERENCE_SPACE_TYPE_VIEW)
        return Add({.what = Space::What::Head}, space);
    const bool isFloor = wanted->referenceSpaceType == XR_REFERENCE_SPACE_TYPE_STAGE;
    if (isFloor && !TestRuntime::Get().hasFloor)
        return Refuse(XR_ERROR_REFERENCE_SPACE_UNSUPPORTED, "a floor that isn't known");
    return Add({.height = wanted->poseInReferenceSpace.position.y + (isFloor ? 0 : HeadHeight)}, space);
}

/// Hands that no test leads move to the right by 0.1 m a second and turn to the left by half a radian.
XrResult Locate(XrSpace part, XrSpace room, XrTime time, XrSpaceLocation* location) {
    const Space& space = At(part);
    if (space.what == Space::What::Hand && !TestRuntime::Get().hands[std::size_t(space.hand)].isTracked)
        return Alive();
    location->locationFlags = XR_SPACE_LOCATION_POSITION_VALID_BIT | XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;
    location->pose = HeadPose(room);
    if (space.what == Space::What::Head)
        return Alive();

    auto* const velocity = static_cast<XrSpaceVelocity*>(location->next);
    if (velocity)
        velocity->velocityFlags = XR_SPACE_VELOCITY_LINEAR_VALID_BIT | XR_SPACE_VELOCITY_ANGULAR_VALID_BIT;
    if (const auto& pose = TestRuntime::Get().hands[std::size_t(space.hand)].pose) {
        location->pose = {std::bit_cast<XrQuaternionf>(pose->orientation),
                          std::bit_cast<XrVector3f>(pose->position)};
        location->pose.position.y -= At(room).height;
        if (velocity) {
            velocity->linearVelocity = std::bit_cast<XrVector3f>(pose->velocity);
            velocity->angularVelocity = {};
        }
        return Alive();
    }

    const float seconds = float(time) / 1e9f, angle = 0.5f * seconds / 2;
    location->pose.position.x += (space.hand == 0 ? -0.2f : 0.2f) + 0.1f * seconds;
    location->pose.position.y -= 0.5f;
    location->pose.position.z -= 0.4f;
    if (space.isAim)
        location->pose.orientation = {0, std::sin(angle), 0, std::cos(angle)};
    else
        location->pose.orientation = {1, 0, 0, 0};
    if (velocity) {
        velocity->linearVelocity = {0.1f, 0, 0};
        velocity->angularVelocity = {0, 0.5f, 0};
    }
    return Alive();
}

}  // namespace

XrPosef HeadPose(XrSpace room) {
    const TestRuntime::Pose& head = TestRuntime::Get().head;
    XrPosef pose{std::bit_cast<XrQuaternionf>(head.orientation), std::bit_cast<XrVector3f>(head.position)};
    pose.position.y -= At(room).height;
    return pose;
}

void ForgetActions() {
    actions.clear();
    spaces.clear();
    bindings.clear();
    isAttached = false;
}

Calls HandCalls() {
    return {
        Call("xrCreateActionSet", CreateActionSet),
        Call("xrDestroyActionSet", DestroyActionSet),
        Call("xrCreateAction", CreateAction),
        Call("xrSuggestInteractionProfileBindings", SuggestBindings),
        Call("xrAttachSessionActionSets", Attach),
        Call("xrSyncActions", SyncActions),
        Call("xrGetActionStateFloat", GetFloat),
        Call("xrGetActionStateVector2f", GetStick),
        Call("xrGetCurrentInteractionProfile", GetKind),
        Call("xrApplyHapticFeedback", Vibrate),
        Call("xrCreateActionSpace", CreateActionSpace),
        Call("xrEnumerateReferenceSpaces", EnumerateRooms),
        Call("xrCreateReferenceSpace", CreateRoom),
        Call("xrLocateSpace", Locate),
    };
}
