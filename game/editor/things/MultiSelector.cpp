#include "game/editor/things/MultiSelector.h"

#include <cmath>
#include <limits>

#include "engine/effects/WorldLine.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/physics/BoxCollider.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Where a hand takes a zone: at its place or along its edges. Other things stand in the rest of it.
bool IsHoldOfZone(const EditorActor& zone, Vector3 point) {
    constexpr float Handle = 0.03f, Edge = 0.01f;
    const BoxCollider& box = *zone.object.Get<BoxCollider>();
    const Vector3 way = zone.transform.PointToLocal(point) - box.Centre();
    const Vector3 scale = zone.transform.WorldScale(), half = box.Size() / 2;
    int sides = 0;
    for (const auto side : {&Vector3::x, &Vector3::y, &Vector3::z})
        sides += (half.*side - std::abs(way.*side)) * scale.*side < Edge;
    return sides > 1 || Distance(point, zone.transform.Position()) < Handle;
}

/// The box around an arch or a zone is also around what stands in it.
Ref<EditorActor> SmallestAt(Vector3 point) {
    Ref<EditorActor> smallest;
    float least = std::numeric_limits<float>::max();
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
        const Bounds reach = thing->Reach();
        const float size = reach.Size().Length();
        if (size < least &&
            (thing->IsZone() ? reach.Contains(point) && IsHoldOfZone(*thing, point) : thing->IsAt(point))) {
            smallest = thing;
            least = size;
        }
    }
    return smallest;
}

}  // namespace

void MultiSelector::Describe(ClassOf<MultiSelector>& it) {
    it.Field("line", &MultiSelector::line);
    it.Field("sign", &MultiSelector::sign);
}

void MultiSelector::OnFrame() {
    constexpr float TriggerPressed = 0.08f, TakesSeconds = 0.2f;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // The other hand would take nothing any more.
    if (hand && hand != rig.MainHand())
        EndPull();
    hand = rig.MainHand();
    const bool isFree = !hand->heldItem && !hand->overUI;
    // It may help the other hand with the size of a thing.
    const bool mayBegin = rig.climbingEnabled && !hand->heldItem && (staysEmpty || !hand->manipulating);
    const bool isPressed = hand->vrInput->TriggerPressure() > TriggerPressed;
    const Vector3 point = hand->getControllerAnchorOffset()->transform.Position();
    if (std::exchange(isPulled, isPressed && isFree) && isFree && !isPressed &&
        !(isSelecting && !SelectedItems.empty()))
        PutAdded();
    if (!mayBegin || !isPressed) {
        EndPull();
        beganEmpty = mayBegin;
        isOnPanel = hand->overUI;
        pulledAt = point;
        return;
    }
    pressed += FrameTime();
    if (beganEmpty && pressed > TakesSeconds)
        staysEmpty = hand->manipulating = true;
    if (staysEmpty && !isSelecting && (!isOnPanel || HasMovedOn(point)))
        Begin();
    if (isSelecting)
        Stroke(point);
}

void MultiSelector::EndPull() {
    pressed = 0;
    if (isSelecting)
        Finish();
    if (std::exchange(staysEmpty, false))
        hand->manipulating = false;
}

bool MultiSelector::HasMovedOn(Vector3 point) const {
    const Ref<EditorActor> thing = SmallestAt(point);
    return thing && thing != SmallestAt(pulledAt);
}

void MultiSelector::Begin() {
    constexpr int Pulse = 90;
    isSelecting = true;
    SelectedItems.clear();
    // Its panel would hide what the hand strokes.
    EditorSelection::instance->Clear();
    touched = nullptr;
    line->points.clear();
    line->SetEnabled(true);
    hand->object.Get<VRPointer>()->LetGo();
    hand->TriggerHapticPulse(Pulse);
    Stroke(pulledAt);
}

void MultiSelector::Stroke(Vector3 point) {
    constexpr float Step = 0.005f;
    if (line->points.empty() || Distance(line->points.back(), point) > Step)
        line->points.push_back(point);
    const Ref<EditorActor> thing = SmallestAt(point);
    if (std::exchange(touched, thing) != thing && thing && !Contains(SelectedItems, thing))
        Touch(thing);
}

void MultiSelector::Touch(const Ref<EditorActor>& thing) {
    if (!ThingGroup::MayHave(thing->Thing()))
        return Say(LocalizationManager::GetText("Already prefab"));
    for (const Ref<EditorActor>& one : thing->Group()) {
        SelectedItems.push_back(one);
        one->ShowSelected(true);
    }
    Say(LocalizationManager::GetText("Selected items") + ": " + std::to_string(SelectedItems.size()));
}

void MultiSelector::Finish() {
    isSelecting = false;
    line->SetEnabled(false);
    sign->SetActive(false);
    std::erase_if(SelectedItems, [](const Ref<EditorActor>& thing) { return !thing; });
    for (const Ref<EditorActor>& thing : SelectedItems)
        thing->ShowSelected(false);
    if (SelectedItems.empty())
        return;
    ThingGroup::Join(SelectedItems);
    EditorSelection::instance->Select(SelectedItems.back());
    SoundManager::instance->PlayCloseMenu();
}

void MultiSelector::PutAdded() const {
    if (AppSettings::instance->FPSMode)
        return;
    WorldEditor::instance->MoveAddedTo(hand->object.Get<VRPointer>()->Way());
}

void MultiSelector::Say(const std::string& text) const {
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const float size = ZelvorPlayerController::instance->transform.LocalScale().x;
    const Vector3 place = hand->transform.Position() + Vector3::Up * (0.08f * size);
    sign->SetActive(true);
    sign->transform.SetPlace(place, Quaternion::Look(place - eyes.Position()));
    sign->GetBelow<Text>()->SetText(text);
}
