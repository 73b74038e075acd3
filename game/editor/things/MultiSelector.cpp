#include "game/editor/things/MultiSelector.h"

#include <limits>

#include "engine/effects/WorldLine.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/physics/Collider.h"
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

void MultiSelector::Describe(ClassOf<MultiSelector>& it) {
    it.Field("line", &MultiSelector::line);
    it.Field("sign", &MultiSelector::sign);
}

void MultiSelector::OnFrame() {
    constexpr float TriggerPressed = 0.08f, TakesSeconds = 0.2f, EmptySeconds = 1;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    hand = rig.MainHand();
    const bool isFree = !hand->heldItem && !hand->overUI, mayBegin = rig.climbingEnabled && !hand->heldItem;
    const bool isPressed = hand->vrInput->TriggerPressure() > TriggerPressed;
    if (std::exchange(isPulled, isPressed && isFree) && isFree && !isPressed &&
        !(isSelecting && !SelectedItems.empty()))
        PutAdded();
    if (!mayBegin || !isPressed) {
        if (isSelecting)
            Finish();
        empty = mayBegin ? empty + FrameTime() : 0;
        pressed = 0;
        isOnPanel = hand->overUI;
        return;
    }
    pressed += FrameTime();
    if (!isSelecting && !isOnPanel && pressed > TakesSeconds && empty > EmptySeconds)
        Begin();
    if (isSelecting)
        Touch();
}

void MultiSelector::Begin() {
    constexpr int Pulse = 90;
    isSelecting = true;
    SelectedItems.clear();
    touched = nullptr;
    line->points.clear();
    line->SetEnabled(true);
    // Or it would take the first thing that it meets.
    hand->manipulating = true;
    hand->TriggerHapticPulse(Pulse);
}

void MultiSelector::Touch() {
    constexpr float Step = 0.005f;
    const Vector3 point = hand->getControllerAnchorOffset()->transform.Position();
    if (line->points.empty() || Distance(line->points.back(), point) > Step)
        line->points.push_back(point);

    Ref<EditorActor> under;
    // The box around an arch or a zone is also around what stands in it.
    float least = std::numeric_limits<float>::max();
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
        const Bounds bounds = thing->object.Get<Collider>()->WorldBounds();
        if (const float size = bounds.Size().Length(); size < least && bounds.Contains(point)) {
            under = thing;
            least = size;
        }
    }
    if (std::exchange(touched, under) == under || !under || Contains(SelectedItems, under))
        return;
    if (!under->Group().MayJoin())
        return Say(LocalizationManager::GetText("Already prefab"));
    SelectedItems.push_back(under);
    under->ShowSelected(true);
    Say(LocalizationManager::GetText("Selected items") + ": " + std::to_string(SelectedItems.size()));
}

void MultiSelector::Finish() {
    isSelecting = hand->manipulating = false;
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
    const Transform& way = hand->object.Get<VRPointer>()->pointerTransform->transform;
    WorldEditor::instance->MoveAddedTo({way.Position(), way.Forward()});
}

void MultiSelector::Say(const std::string& text) const {
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const float size = ZelvorPlayerController::instance->transform.LocalScale().x;
    const Vector3 place = hand->transform.Position() + Vector3::Up * (0.08f * size);
    sign->SetActive(true);
    sign->transform.SetPlace(place, Quaternion::Look(place - eyes.Position()));
    sign->GetBelow<Text>()->SetText(text);
}
