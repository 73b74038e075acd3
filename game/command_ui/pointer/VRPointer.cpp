/*
 * Turns the pose of a tracked hand into a pointer ray in each frame, and carries presses,
 * scrolling and feedback between panels and hand. OnFrame aims first and tells afterwards, since
 * Tell passes on what Aim has just found, hitPoint included. While the hand isn't tracked the
 * pointer rests, and at a flat screen the mouse decides whether a panel counts as hovered.
 */
#include "game/command_ui/pointer/VRPointer.h"

#include "engine/effects/WorldLine.h"
#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/pointing/DeskPointer.h"
#include "engine/pointing/Feedback.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Units of a panel in a second, with the stick pushed all the way.
constexpr float StickScrollSpeed = 1200;
constexpr float TickStrength = 0.4f;
constexpr float RayWidth = 0.003f;

}  // namespace

void VRPointer::Describe(ClassOf<VRPointer>& it) {
    it.Field("pointerTransform", &VRPointer::pointerTransform);
    it.Field("lineRenderer", &VRPointer::lineRenderer);
    it.Field("maxPointerRange", &VRPointer::maxPointerRange);
    it.Method("InputReceived", &VRPointer::InputReceived);
    // OnFrame asks the desk pointers for their distance, so they must have had their turn in the
    // frame by then.
    it.RunsAfter<DeskPointer>();
}

std::optional<float> VRPointer::PanelUnderMouse() {
    for (const Ref<DeskPointer>& mouse : FindAll<DeskPointer>())
        if (const std::optional<float> distance = mouse->Distance())
            return distance;
    return {};
}

void VRPointer::OnCreated() {
    interactor = object.Get<VRInteractor>();
    if (!pointerTransform)
        pointerTransform = object;
    pointer.Felt.Add(*this, &VRPointer::Feel);
}

void VRPointer::OnFrame() {
    const bool isFlat = AppSettings::instance && AppSettings::instance->FPSMode;
    if (isFlat || !input->Hand(interactor->vrInput->controllerHand).isTracked) {
        Rest();
        Tell(isFlat && IsMouseOverUI());
        return;
    }
    Aim();
    Tell(pointer.IsOverPanel());
    // Negated, so a positive push scrolls by a negative amount: half a push over 0.02 seconds
    // gives -12. Real time keeps this going in a pause.
    if (const float push = interactor->vrInput->PadPosition().y; push != 0)
        pointer.Scroll(-push * StickScrollSpeed * Game::Current()->clock.RealFrameTime());
}

void VRPointer::OnDisabled() {
    Rest();
    // Hand and rig hold copies of this state, and once disabled no further frame would clear them.
    if (isOverUI)
        Tell(false);
}

Camera::Ray VRPointer::Way() const {
    const Transform& origin = pointerTransform->transform;
    return {origin.Position(), origin.Forward()};
}

void VRPointer::InputReceived(const std::string& action) {
    // A press counts only while this is on, but a release passes in any case, so that none stays
    // held.
    if (action == "ACTION" && IsOn())
        pointer.SetPressed(true);
    else if (action == "ACTIONReleased")
        pointer.SetPressed(false);
}

void VRPointer::Aim() {
    const Camera::Ray way = Way();
    const float size = transform.WorldScale().x;
    // The range grows with the player: at scale 2 the default of 100 reaches 200.
    const std::optional<float> length = pointer.Aim(way.origin, way.direction, maxPointerRange * size);
    // Without a hit the last point stays, and the line that ends there is hidden.
    if (length)
        hitPoint = way.origin + way.direction * *length;
    if (!lineRenderer)
        return;
    lineRenderer->SetEnabled(length.has_value());
    // Seen from the hand, so that it starts there however late the hand is placed.
    const Transform& line = lineRenderer->transform;
    lineRenderer->points = {line.PointToLocal(way.origin), line.PointToLocal(hitPoint)};
    lineRenderer->startWidth = lineRenderer->endWidth = RayWidth * size;
}

void VRPointer::Rest() {
    pointer.Rest();
    if (lineRenderer)
        lineRenderer->SetEnabled(false);
}

void VRPointer::Tell(bool isOver) {
    // From farther away one wants to get there.
    constexpr float Near = 5;
    isOverUI = interactor->overUI = isOver;
    interactor->scrollsList =
        pointer.IsOnList() && Distance(Way().origin, hitPoint) < Near * transform.WorldScale().x;
    if (const Ref<ZelvorPlayerController> rig = object.GetAbove<ZelvorPlayerController>())
        rig->hoveringUI = isOver;
}

void VRPointer::Feel(const Theme::Feedback& feedback) {
    Hear(feedback);
    if (feedback.pulse > 0)
        interactor->Feel(TickStrength, feedback.pulse);
}
