/*
 * Lets a fingertip press a panel's button. Each late frame it picks the nearest finger, adds up
 * how far that has pushed along the canvas's forward axis, sinks the face to match its distance,
 * and clicks once the push is long enough and passes close to the middle.
 */
#include "game/interaction/buttons/PhysicalButtonController.h"

#include <algorithm>

#include "engine/maths/Geometry.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Group.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/AskRig.h"

namespace {

/// A click takes a push so long, that ends so near, in metres, and keeps so well to the button's axis.
constexpr float LeastPush = 0.04f, ClickDistance = 0.02f, LeastAlignment = 0.4f;
constexpr float SecondsBetweenClicks = 1;

}  // namespace

void PhysicalButtonController::Describe(ClassOf<PhysicalButtonController>& it) {
    it.Inherits<PhysicalControl>();
    it.Field("thisButton", &PhysicalButtonController::thisButton);
    it.Field("face", &PhysicalButtonController::face);
    it.Field("canvas", &PhysicalButtonController::canvas);
    it.Field("canvasGroup", &PhysicalButtonController::canvasGroup);
    it.Field("nonPressedValue", &PhysicalButtonController::nonPressedValue);
    it.Field("maxDist", &PhysicalButtonController::maxDist);
}

void PhysicalButtonController::OnLateFrame() {
    // A faded-out group counts as having no finger, so the first frame after it returns starts a
    // new push.
    const Ref<SceneObject> finger = canvasGroup && canvasGroup->Alpha() == 0 ? nullptr : NearestFinger();
    const bool isSameFinger = std::exchange(closestFinger, finger) == finger;
    if (!finger)
        return;
    const Vector3 tip = finger->transform.Position();
    const Vector3 before = std::exchange(prevFingerPos, tip);
    // For a new finger the previous place belongs to another one, so its first frame counts as no
    // movement.
    const Vector3 push = isSameFinger ? tip - before : Vector3::Zero;
    const Vector3 middle = canvas->transform.Position();
    // At 0.015 a frame straight in, the third frame reaches 0.045 and passes `LeastPush`. Standing
    // still or moving more than about 66 degrees off the axis starts again from 0.
    accumulated = Dot(push.Normalized(), canvas->transform.Forward()) > LeastAlignment
                      ? accumulated + push.Length()
                      : 0;

    Transform& sinking = face ? face->transform : thisButton->transform;
    // With the defaults, a tip 0.04 away gives -75, half of the full depth; at the middle it is 0.
    sinking.SetLocalPosition({0, 0, nonPressedValue * Clamp01(Distance(tip, middle) / maxDist)});
    // A quick finger is before the button in one frame and behind it in the next.
    if (accumulated > LeastPush && Distance(NearestOnSegment(before, tip, middle), middle) <= ClickDistance)
        Click();
}

Ref<SceneObject> PhysicalButtonController::NearestFinger() {
    // The scene is searched again only when a finger is gone or none is known.
    if (std::erase(fingers, nullptr) > 0 || fingers.empty()) {
        fingers = FindAllByTag("Finger");
        std::erase_if(fingers, [](const Ref<SceneObject>& finger) { return !AskRig::Above(*finger); });
    }
    const auto nearest = std::ranges::min_element(fingers, {}, [&](const Ref<SceneObject>& finger) {
        return Distance(finger->transform.Position(), canvas->transform.Position());
    });
    return nearest == fingers.end() ? nullptr : *nearest;
}

void PhysicalButtonController::Click() {
    // Further calls are ignored until `ResetClick`, also those that come from the button's own
    // listeners.
    if (std::exchange(clicked, true))
        return;
    Delay(SecondsBetweenClicks, &PhysicalButtonController::ResetClick);
    // Only the sound depends on `IsUsable`; the click is passed on either way.
    if (SoundManager::instance && thisButton->IsUsable())
        SoundManager::instance->PlayButtonMouseClick();
    thisButton->Click();
}
