/*
 * Turns the hand's trigger and grip into work for the `GroundTool`, the selection and the
 * inventory, once per late frame. A frame first brings the tool back if it was put aside, then
 * casts a ray from the muzzle or the mouse, shows the beam, and for the own player goes on to the
 * grip and at last the trigger. Pulls and grips count by comparing this frame's state with the
 * last one's, so the flags have to be kept up to date on the ways out, too. Without a hand that
 * holds it, the tool waits for a pull to draw it.
 */
#include "game/editor/ground/EditorMultitool.h"

#include "engine/physics/Physics.h"
#include "game/command_ui/multitool/MultitoolBeam.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/TableMouse.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/HoverSearch.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

/// How far the trigger must be pulled to work.
constexpr float Pulled = 0.8f;

/// Which the hand touches, or else the one that the tool points at.
Ref<EditorActor> ThingFor(VRInteractor& hand, const std::optional<Hit>& pointedAt) {
    const HoverCandidate near = FindHoverCandidate(hand);
    // Something that could only be grabbed from afar doesn't count as touched; then the ray
    // decides. Null if neither finds a thing of the editor.
    if (near.item && !near.isDistanceGrab && near.item->object.Get<EditorActor>())
        return near.item->object.Get<EditorActor>();
    return pointedAt ? pointedAt->object->GetAbove<EditorActor>() : nullptr;
}

}  // namespace

void EditorMultitool::Describe(ClassOf<EditorMultitool>& it) {
    it.Field("item", &EditorMultitool::item);
    it.Field("pointerTransform", &EditorMultitool::pointerTransform);
    // So this frame's `heldBy` and what the hand is over are settled before they are read here.
    it.RunsAfter<VRInteractor>();
}

void EditorMultitool::OnCreated() {
    if (!WorldEditor::instance)
        return Destroy();
    beam = object.Get<MultitoolBeam>();
    beam->Hide();
    object.Get<VRRemoteInteractor>()->Destroy();
}

void EditorMultitool::OnLateFrame() {
    ComeBack();
    const Ref<VRInteractor> hand = item->heldBy;
    const Ref<GroundTool> tool = GroundTool::instance;
    const Ref<FPSController> flat = *FPSController::active;
    // From above the mouse works by itself.
    if (!hand || !tool || IsOverUI() || (IsMine() && flat && flat->IsFromAbove())) {
        beam->Hide();
        settling = 0;
        // The flag is cleared even if there is no tool. A stroke that was under way gets its
        // release here, as the code below isn't reached.
        if (std::exchange(isPulled, false) && tool)
            tool->Release();
        return DrawWhenPulled();
    }
    const Transform& muzzle = pointerTransform->transform;
    const bool byMouse = IsMine() && AppSettings::instance->FPSMode && Pointing::View();
    const Camera::Ray ray = byMouse ? Pointing::MouseRay() : Camera::Ray{muzzle.Position(), muzzle.Forward()};
    constexpr float Reach = 100, Loose = 3;
    // A hit can be up to 100 away, but a beam that hits nothing is drawn only 3 long.
    const std::optional<Hit> hit = physics->Ray(
        ray.origin, ray.direction, Reach,
        LayersNamed({"EditedTerrain", "EditedThings", "Default", "EditorNonCollsion"}), Triggers::Skip);
    // It would be on the photo.
    if (IsMine() && tool->GetJob().kind == GroundJob::Kind::Photo)
        beam->Hide();
    else
        beam->Show(muzzle.Position(), hit ? hit->point : ray.origin + ray.direction * Loose, hit.has_value());
    // Other players' tools only show their beam; what they do is not worked out here.
    if (!IsMine())
        return;
    // It works by itself.
    if (byMouse && TableMouse::instance) {
        if (tool->IsResting() && flat && flat->IsMouseFree())
            beam->Hide();
        return;
    }

    // Only the frame in which the grip closes takes something, so holding it doesn't take one
    // thing after the other.
    if (const bool wasGripped = std::exchange(isGripped, hand->vrInput->GripPressed());
        isGripped && !wasGripped && !byMouse)
        if (const Ref<EditorActor> thing = ThingFor(*hand, hit))
            return Take(thing);

    // The pull that has drawn it counts once it points where the hand does, however short it was.
    const bool isSettled = settling > 0 && (settling -= FrameTime()) <= 0;
    // From 0.25 on, with frames of 0.1 seconds, it is 0.15, 0.05 and then -0.05. That third frame
    // alone counts as settled, and as a pull even if the trigger is loose again.
    if (settling > 0)
        return;
    const bool wasPulled = std::exchange(isPulled, isSettled || hand->vrInput->TriggerPressure() > Pulled);
    // Who puts it away with the trigger pulled doesn't want it back.
    isHandPulled = isPulled;
    if (tool->IsResting()) {
        EditorSelection& selection = *EditorSelection::instance;
        Ref<EditorActor> thing = hit ? hit->object->GetAbove<EditorActor>() : nullptr;
        // What was just added goes to where the tool points, whatever lies there.
        if (const Ref<EditorActor> last = selection.Last();
            !byMouse && last && thing != last && WorldEditor::instance->IsJustAdded(*last))
            thing = nullptr;
        selection.PointAt(thing);
        // Selecting needs a fresh pull; holding the trigger while pointing elsewhere changes
        // nothing.
        if (!isPulled || wasPulled)
            return;
        if (thing)
            return selection.Select(thing);
        // At a screen the thing lies where the view goes already.
        if (byMouse || !WorldEditor::instance->MoveAddedTo(ray))
            selection.Clear();
        return;
    }
    // While the trigger is held, `Press` comes in each frame with the newest ray, and `Release`
    // once after it.
    tool->Point(ray);
    if (isPulled)
        tool->Press(ray);
    else if (wasPulled)
        tool->Release();
}

void EditorMultitool::DrawWhenPulled() {
    constexpr float SecondsToSettle = 0.25f;
    if (!IsMine() || AppSettings::instance->FPSMode)
        return;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const VRInteractor& hand = *rig.MainHand();
    // Noted before the checks below, so that a pull which began over a page or with something in
    // hand doesn't draw the tool later on.
    const bool wasPulled = std::exchange(isHandPulled, hand.vrInput->TriggerPressure() > Pulled);
    if (!isHandPulled || wasPulled || hand.heldItem || hand.overUI || hand.vrInput->GripPressed() ||
        rig.climbingEnabled)
        return;
    // An empty hand points to where that shall go.
    if (const Ref<EditorActor> last = EditorSelection::instance->Last();
        last && WorldEditor::instance->IsJustAdded(*last))
        return;
    rig.SelectInventoryItem(item);
    settling = SecondsToSettle;
}

void EditorMultitool::Take(const Ref<EditorActor>& thing) {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // There grips hold the land.
    if (rig.climbingEnabled)
        return;
    if (thing->IsLocked())
        return SayNo("ThingIsLocked");
    // Tells `ComeBack` that the tool left the hand for a thing, and is to return once the hand is
    // empty.
    isAside = true;
    rig.SelectInventoryItem(thing->object.Get<VRInteractableItem>());
}

void EditorMultitool::ComeBack() {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!isAside || rig.MainHand()->heldItem)
        return;
    // Cleared even while climbing, when the tool doesn't return; afterwards a pull has to draw it.
    isAside = false;
    if (!rig.climbingEnabled)
        rig.SelectInventoryItem(item);
}

bool EditorMultitool::IsOverUI() const {
    if (!IsMine())
        return false;
    return AppSettings::instance->FPSMode ? VRPointer::IsMouseOverUI() : item->heldBy && item->heldBy->overUI;
}
