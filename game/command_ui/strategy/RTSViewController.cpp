/*
 * Decides in each late frame who gets the mouse: the tool that is placing something, the
 * interface, or the units below. Clicks for the units go to the remote interactor, and a drag
 * becomes a selection box whose catch replaces the selection. While enabled, this is the shared
 * instance and the menu stays docked.
 */
#include "game/command_ui/strategy/RTSViewController.h"

#include "engine/input/Input.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/command_ui/strategy/FPSRemoteInteractor.h"
#include "game/command_ui/strategy/SelectionBox.h"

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
    selectionBox->Cancel();
    if (const Ref<ContextualUIController> menu = ContextualUIController::instance; menu && !object.IsDying())
        menu->Dock(false);
}

void RTSViewController::OnLateFrame() {
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::InMainHand();
    const bool isPlacing = tool && tool->grabbedObject;
    // Holds the mouse back for one more frame after placing ends, so the click that ended it
    // doesn't also select. The exchange must stand first, or || would skip storing the new value.
    const bool isToolsTurn = std::exchange(wasPlacing, isPlacing) || isPlacing;
    const KeyState &left = input->Get(Key::MouseLeft), &right = input->Get(Key::MouseRight);

    if (isPlacing && right.wentDown) {
        tool->CancelPlacement();
    } else if (!isToolsTurn && !VRPointer::IsMouseOverUI() && Game::Current()->clock.scale > 0) {
        // Tested before Click, which may set the mode back to None; otherwise a click that gives
        // an order would start a box too.
        if (left.wentDown && remoteInteractor->mode == FPSRemoteInteractor::Mode::None)
            selectionBox->Begin();
        // If both buttons go down together, the left one counts.
        if (left.wentDown || right.wentDown)
            Click(!left.wentDown);
    }
    // Stands outside the checks above, so a box begun earlier still ends over the interface or
    // while the clock stands still.
    if (selectionBox->IsBeingDrawn())
        left.isHeld ? selectionBox->Update() : ReleaseSelectionBox();
}

void RTSViewController::Click(bool isRight) {
    using enum FPSRemoteInteractor::Mode;
    // Selecting and attacking look for actors only; other orders also accept a place. A miss
    // clears the selection and any waiting order.
    const bool seeksActor =
        remoteInteractor->mode == AttackEnemy || (remoteInteractor->mode == None && !isRight);
    const auto cast = seeksActor ? Pointing::AtActor : Pointing::AtAnything;
    if (const std::optional<Hit> hit = cast(Pointing::MouseRay(), FPSRemoteInteractor::Reach))
        remoteInteractor->OnClick(*hit, isRight);
    else
        remoteInteractor->ClearSelection();
}

void RTSViewController::ReleaseSelectionBox() {
    if (!selectionBox->Finish())
        return;
    const Selection::Actors caught =
        Selection::TeamUnitsWhere([&](Vector3 place) { return selectionBox->Holds(place); });
    // An empty box leaves the selection as the click made it.
    if (!caught.empty())
        remoteInteractor->SelectMultipleUnits(caught);
}
