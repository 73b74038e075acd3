#include "game/editor/things/ObjectScaler.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/effects/WorldLine.h"
#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Text.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/Climber.h"

namespace {

bool IsHelping(const VRInteractor& hand) {
    constexpr float Pressed = 0.08f;
    const bool climbs = ZelvorPlayerController::instance->climbingEnabled;
    return hand.vrInput->TriggerPressure() > Pressed || (!climbs && hand.vrInput->GripPressure() > Pressed);
}

float SizeOfPlayer() {
    return ZelvorPlayerController::instance->transform.LocalScale().x;
}

}  // namespace

void ObjectScaler::Describe(ClassOf<ObjectScaler>& it) {
    it.Field("multiplier", &ObjectScaler::multiplier);
}

void ObjectScaler::OnCreated() {
    item = object.Get<VRInteractableItem>();
}

void ObjectScaler::OnFrame() {
    const Ref<VRInteractor> holder = item->heldBy;
    if (!holder && !isShown)
        return;
    if (*FPSController::active) {
        constexpr float GrowthOfNotch = 1.08f;
        if (input->Get("Second hand").isHeld && input->mouse.wheel != 0)
            SetScale(transform.WorldScale() * std::pow(GrowthOfNotch, input->mouse.wheel));
        return;
    }
    const Ref<VRInteractor> other = holder ? holder->GetOtherController() : nullptr;
    const bool isFree = other && !other->heldItem, isPressed = isFree && IsHelping(*other);
    const bool isWithinReach = isFree && IsWithinReach(*other);
    if (!isPressed)
        End();
    else if (!helper && isWithinReach)
        Begin(other);
    if (helper)
        Scale();
    // Also before it presses, as a hint that it could.
    ShowScale(helper || isWithinReach);
}

bool ObjectScaler::IsWithinReach(const VRInteractor& hand) const {
    constexpr float Near = 0.15f;
    return Span().Length() < Near || object.Get<EditorActor>()->Reach().Contains(hand.transform.Position());
}

Vector3 ObjectScaler::Span() const {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    return (rig.RightHand->transform.Position() - rig.LeftHand->transform.Position()) / SizeOfPlayer();
}

void ObjectScaler::Begin(const Ref<VRInteractor>& hand) {
    constexpr float LeastSpan = 0.01f;
    helper = hand;
    helper->manipulating = true;
    baseScale = transform.WorldScale();
    baseDistance = std::max(Span().Length(), LeastSpan);
}

void ObjectScaler::Scale() {
    const float distance = Span().Length(), way = distance - baseDistance;
    const float share = std::max(distance / baseDistance, 0.01f);
    if (EditorOptions::instance->Now().uniformScaling) {
        const float more = way > 0 ? share * multiplier * way : multiplier * way / share;
        // All sides keep their proportions at the limits too.
        const float growth = std::max(1 + more / baseScale.x, 0.01f);
        SetScale(baseScale * growth);
    } else {
        const Vector3 line = transform.DirectionToLocal(Span()).Normalized();
        SetScale(baseScale +
                 Vector3{std::abs(line.x), std::abs(line.y), std::abs(line.z)} * (way * multiplier));
    }
}

void ObjectScaler::SetScale(Vector3 scale) {
    const Ref<SceneObject> parent = object.Parent();
    const Vector3 outer = parent ? parent->transform.WorldScale() : Vector3::One;
    transform.SetLocalScale(
        object.Get<EditorActor>()->WithinLimits(scale).Scaled({1 / outer.x, 1 / outer.y, 1 / outer.z}));
}

void ObjectScaler::End() {
    if (helper)
        std::exchange(helper, nullptr)->manipulating = false;
}

// The line and the words are those with which the hands tell the player's own size.
void ObjectScaler::ShowScale(bool on) {
    if (!std::exchange(isShown, on) && !on)
        return;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Climber& signs = *rig.RightHand->object.Get<Climber>();
    if (!signs.scaleVisualizer || !signs.scaleTxtIndicator)
        return;
    signs.scaleVisualizer->SetEnabled(on);
    signs.scaleTxtIndicator->SetActive(on);
    if (!on)
        return;
    const Vector3 right = rig.RightHand->transform.Position(), left = rig.LeftHand->transform.Position();
    const float size = SizeOfPlayer();
    signs.scaleVisualizer->points = {right, left};
    signs.scaleVisualizer->startWidth = signs.scaleVisualizer->endWidth = (helper ? 0.002f : 0.001f) * size;
    const Vector3 place = (right + left) / 2 + Vector3::Up * (0.03f * size);
    signs.scaleTxtIndicator->transform.SetPlace(
        place, Quaternion::Look(place - rig.centerEyeAnchor->transform.Position()));
    const auto tenths = [](float value) {
        const int rounded = RoundToNearest(value * 10);
        return std::to_string(rounded / 10) + "." + std::to_string(rounded % 10);
    };
    const Vector3 scale = transform.WorldScale();
    signs.scaleTxtIndicator->GetBelow<Text>()->SetText(EditorOptions::instance->Now().uniformScaling
                                                           ? "x" + tenths(scale.x)
                                                           : tenths(scale.x) + " · " + tenths(scale.y) +
                                                                 " · " + tenths(scale.z));
}
