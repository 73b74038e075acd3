#include "game/command_ui/strategy/RTSViewController.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/command_ui/strategy/FPSRemoteInteractor.h"

namespace {

/// A mouse that moves fewer pixels than this while its button is down has only clicked.
constexpr float SmallestBox = 6;

}  // namespace

void RTSViewController::Describe(ClassOf<RTSViewController>& it) {
    it.Field("remoteInteractor", &RTSViewController::remoteInteractor);
    it.Field("selectionBox", &RTSViewController::selectionBox);
}

void RTSViewController::OnEnabled() {
    instance = *this;
    if (const Ref<ContextualUIController> menu = ContextualUIController::instance)
        menu->Dock(true);
}

void RTSViewController::OnDisabled() {
    instance = nullptr;
    startPos.reset();
    selectionBox->object.SetActive(false);
    if (const Ref<ContextualUIController> menu = ContextualUIController::instance; menu && !object.IsDying())
        menu->Dock(false);
}

void RTSViewController::OnLateFrame() {
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::InMainHand();
    const bool isPlacing = tool && tool->grabbedObject;
    const bool isToolsTurn = std::exchange(wasPlacing, isPlacing) || isPlacing;
    const KeyState &left = input->Get(Key::MouseLeft), &right = input->Get(Key::MouseRight);

    if (isPlacing && right.wentDown) {
        tool->CancelPlacement();
    } else if (!isToolsTurn && !VRPointer::IsMouseOverUI() && Game::Current()->clock.scale > 0) {
        if (left.wentDown && remoteInteractor->mode == FPSRemoteInteractor::Mode::None)
            startPos = input->mouse.place;
        if (left.wentDown || right.wentDown)
            Click(!left.wentDown);
    }
    if (startPos)
        left.isHeld ? UpdateSelectionBox(input->mouse.place) : ReleaseSelectionBox();
}

void RTSViewController::Click(bool isRight) {
    using enum FPSRemoteInteractor::Mode;
    const bool seeksActor =
        remoteInteractor->mode == AttackEnemy || (remoteInteractor->mode == None && !isRight);
    const auto cast = seeksActor ? Pointing::AtActor : Pointing::AtAnything;
    if (const std::optional<Hit> hit = cast(Pointing::MouseRay(), FPSRemoteInteractor::Reach))
        remoteInteractor->OnClick(*hit, isRight);
    else
        remoteInteractor->ClearSelection();
}

void RTSViewController::UpdateSelectionBox(Vector2 currentMousePos) {
    const Vector2 window = Panels::Current().window, way = currentMousePos - *startPos;
    const float units = selectionBox->object.GetAbove<Canvas>()->Extent().x / window.x;
    selectionBox->object.SetActive(way.Length() >= SmallestBox);
    selectionBox->SetSize(Vector2{std::max(std::abs(way.x), 1.0f), std::max(std::abs(way.y), 1.0f)} * units);
    selectionBox->SetOffset((*startPos + way * 0.5f - window * 0.5f) * units);
}

void RTSViewController::ReleaseSelectionBox() {
    const Vector2 from = *std::exchange(startPos, std::nullopt), to = input->mouse.place;
    selectionBox->object.SetActive(false);
    if ((to - from).Length() < SmallestBox)
        return;
    // Compared on the screen, so that a box may reach into the sky.
    const Ref<Camera> view = Pointing::View();
    const Selection::Actors caught = Selection::TeamUnitsWhere([&](Vector3 place) {
        const Vector3 pixel = view->PixelOf(place);
        return pixel.z > 0 && (pixel.x - from.x) * (pixel.x - to.x) <= 0 &&
               (pixel.y - from.y) * (pixel.y - to.y) <= 0;
    });
    if (!caught.empty())
        remoteInteractor->SelectMultipleUnits(caught);
}
