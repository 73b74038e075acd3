#include "game/player/movement/Climber.h"

#include <algorithm>
#include <cmath>

#include "engine/effects/WorldLine.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"

namespace {

constexpr float ClimbingGrip = 0.08f;
/// For so long after a gesture, the hand that still grips doesn't drag.
constexpr float RestAfterGesture = 0.2f;
constexpr float SmallestScale = 0.1f, LargestScale = 50;
/// Nearer than this, hands tell no distance and no direction.
constexpr float LeastSpan = 0.01f;
// The giant sees the grid so far before its limit, and drags itself so far beyond.
constexpr float GridAhead = 20, DragBeyond = 7;

}  // namespace

void Climber::Describe(ClassOf<Climber>& it) {
    it.Field("currentState", &Climber::currentState);
    it.Field("controller", &Climber::controller);
    it.Field("scaleVisualizer", &Climber::scaleVisualizer);
    it.Field("scaleTxtIndicator", &Climber::scaleTxtIndicator);
    it.Field("otherHand", &Climber::otherHand);
    it.Field("multiplier", &Climber::multiplier);
    it.Field("rotMultiplier", &Climber::rotMultiplier);
    it.Field("movMultiplier", &Climber::movMultiplier);
}

void Climber::ScaleAround(Transform& target, Vector3 pivot, Vector3 newScale) {
    target.SetLocalPosition(pivot + (target.LocalPosition() - pivot) * (newScale.x / target.LocalScale().x));
    target.SetLocalScale(newScale);
}

void Climber::OnFirstFrame() {
    interactor = object.Get<VRInteractor>();
    rig = object.GetAbove<ZelvorPlayerController>();
    if (const Ref<VRInteractor> other = interactor->GetOtherController(); other && !otherHand)
        otherHand = other->object.Get<Climber>();
    if (!rig || !otherHand)
        SetEnabled(false);
}

void Climber::OnFrame() {
    timeSinceScale += FrameTime();
    if (!rig->climbingEnabled) {
        isClimbing = false;
        return EndGesture();
    }
    const bool grips = interactor->vrInput->GripPressure() > ClimbingGrip;
    if (grips && !isClimbing)
        Grab();
    else if (!grips && isClimbing)
        LetGo();

    const bool bothGrip = currentState == CurrentState::Editor && isClimbing && otherHand->isClimbing;
    if (bothGrip && IsFree() && otherHand->IsFree()) {
        timeSinceScale = 0;
        if (interactor->IsLeftHand())
            return;
        if (!isGesturing)
            BeginGesture();
        ScaleStep();
        TurnStep();
        ShowScale(rig->transform.LocalScale().x);
        return;
    }
    EndGesture();
    // A hand that isn't dragging takes a fresh hold, or the world would leap when it begins to.
    if (bothGrip || timeSinceScale <= RestAfterGesture)
        climbStartPos = transform.Position();
    else if (isClimbing)
        Drag();
}

// ---- One hand

void Climber::Grab() {
    isClimbing = true;
    climbStartPos = transform.Position();
    if (const Ref<JetPack> jetPack = rig->object.Get<JetPack>(); jetPack && rig->isJumping)
        jetPack->ForceLand();
}

void Climber::LetGo() {
    isClimbing = false;
    otherHand->climbStartPos = otherHand->transform.Position();
    if (currentState != CurrentState::Climber || otherHand->isClimbing)
        return;
    rig->energyShieldEnabled = true;
    if (const Ref<JetPack> jetPack = rig->object.Get<JetPack>())
        jetPack->Fall();
}

void Climber::Drag() {
    Vector3 way = climbStartPos - transform.Position();
    rig->energyShieldEnabled = false;
    if (currentState == CurrentState::Climber) {
        rig->tacticalRaycast = false;
    } else {
        way *= movMultiplier;
        const Vector3 home = RigTravel::WayToBody(*rig);
        const float room = RigTravel::TacticalViewLimit() - home.Length();
        rig->ToggleMovementLimitGrid(room < GridAhead);
        if (room <= -DragBeyond && (home - way.Flat()).Length() > home.Length())
            return;
    }
    rig->transform.SetPosition(rig->transform.Position() + way);
}

// ---- Both hands

bool Climber::IsFree() const {
    // A giant commands with the multitool, and never lays it down.
    return !interactor->heldItem || interactor->heldItem->itemId == "Multi";
}

Vector3 Climber::Span() const {
    return rig->transform.VectorToLocal(otherHand->transform.Position() - transform.Position());
}

Vector3 Climber::Midpoint() const {
    return (transform.Position() + otherHand->transform.Position()) / 2;
}

void Climber::BeginGesture() {
    isGesturing = true;
    baseScale = rig->transform.LocalScale().x;
    baseDist = std::max(Span().Length(), LeastSpan);
    baseDirection = Span().Flat();
    climbStartPos = Midpoint();
    RigTravel::NarrowView(*rig, true);
}

void Climber::EndGesture() {
    if (!std::exchange(isGesturing, false))
        return;
    if (scaleVisualizer)
        scaleVisualizer->SetEnabled(false);
    if (scaleTxtIndicator)
        scaleTxtIndicator->SetActive(false);
    RigTravel::NarrowView(*rig, false);
    // Makers of a map see each other's size; a match's giant has told its own as it grew.
    if (PlaceRules::Here().isOnTable && !rig->IsGiant() && rig->myCharacter)
        rig->myCharacter->PlayerScaled(rig->transform.LocalScale());
}

// Hands that part make the world larger, and so the rig smaller.
void Climber::ScaleStep() {
    const float before = rig->transform.LocalScale().x;
    const float pace = before <= 1 ? 1 : before <= 5 ? 8 : multiplier;
    const float span = std::max(Span().Length(), LeastSpan);
    const float damping = std::min(span / baseDist, baseDist / span);
    // A small land follows the hands; a battlefield is too large for that.
    const float wanted =
        rig->IsGiant() ? baseScale - (span - baseDist) * pace * damping : baseScale * baseDist / span;
    const float size = std::clamp(wanted, SmallestScale, LargestScale);
    ScaleAround(rig->transform, rig->centerEyeAnchor->transform.Position(), Vector3::One * size);
    rig->transform.SetPosition(rig->transform.Position() + (climbStartPos - Midpoint()) * movMultiplier);
    // Another pace must count from here, or the scale would leap.
    if ((before <= 1) != (size <= 1) || (before <= 5) != (size <= 5)) {
        baseScale = size;
        baseDist = span;
    }
}

void Climber::TurnStep() {
    const Vector3 line = Span().Flat();
    const Vector3 before = std::exchange(baseDirection, line);
    if (line.Length() < LeastSpan || before.Length() < LeastSpan)
        return;
    // `Angle` is too coarse for the slivers of a degree that hands turn in a frame.
    const float angle =
        std::clamp(std::atan2(Cross(before, line).y, Dot(before, line)) * ToDegrees, -90.0f, 90.0f);
    rig->transform.TurnAround(Midpoint(), Vector3::Up, -angle * rotMultiplier * 2);
}

void Climber::ShowScale(float size) const {
    const auto end = [](const Climber& hand) {
        return (hand.controller ? hand.controller->transform : hand.transform).Position();
    };
    if (scaleVisualizer) {
        scaleVisualizer->SetEnabled(true);
        scaleVisualizer->points = {end(*this), end(*otherHand)};
        scaleVisualizer->startWidth = scaleVisualizer->endWidth = 0.002f * size;
    }
    if (!scaleTxtIndicator)
        return;
    const Vector3 place = Midpoint() + Vector3::Up * (0.03f * size);
    const int tenths = RoundToNearest(size * 10);
    scaleTxtIndicator->SetActive(true);
    scaleTxtIndicator->transform.SetPlace(
        place, Quaternion::Look(place - rig->centerEyeAnchor->transform.Position()));
    scaleTxtIndicator->GetBelow<Text>()->SetText("1:" + std::to_string(tenths / 10) + "." +
                                                 std::to_string(tenths % 10));
}
