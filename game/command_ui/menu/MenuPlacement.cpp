/*
 * Chooses among three ways to stand: flat on the screen, above a hand, or floating ahead. `Place`
 * sets up the canvas for the current mode, and `OnLateFrame` keeps it in place from then on.
 * `canvas->onScreen` doubles as the memory of the mode last set up, so a difference from `FPSMode`
 * means that `Place` must run again.
 */
#include "game/command_ui/menu/MenuPlacement.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "game/command_ui/animators/UIAnimator.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/effects/glows/ProceduralProjector.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

void MenuPlacement::Describe(ClassOf<MenuPlacement>& it) {
    it.Field("canvas", &MenuPlacement::canvas);
    it.Field("frame", &MenuPlacement::frame);
    it.Field("projector", &MenuPlacement::projector);
    it.Field("handPosition", &MenuPlacement::handPosition);
    it.Field("floatingDistance", &MenuPlacement::floatingDistance);
    it.Field("screenSize", &MenuPlacement::screenSize);
    it.Field("dockedSize", &MenuPlacement::dockedSize);
}

void MenuPlacement::OnCreated() {
    menu = object.Get<ContextualUIController>();
    // `Place` overwrites the canvas size, so the template's value is kept here for the return from
    // a flat screen.
    worldSize = canvas->size;
}

void MenuPlacement::Place(bool anew, bool isDocked) {
    const bool isFlat = AppSettings::instance->FPSMode;
    canvas->onScreen = isFlat;
    canvas->size = !isFlat ? worldSize : isDocked ? dockedSize : screenSize;
    frame->x = isFlat ? Horizontal::Left : Horizontal::Centre;
    canvas->Touch();
    if (!isFlat)
        RidesOnHand() ? FollowHand() : Float(anew);
}

// Belongs after `Place`: the source is converted into the menu's own space, and moving the menu
// afterwards would shift the point it grows from. Without a source, or on a flat screen, it grows
// from its own origin.
void MenuPlacement::Grow() {
    const Ref<UIAnimator> animator = canvas->object.Get<UIAnimator>();
    const bool hasSource = curTarget && !canvas->onScreen;
    animator->startPoint = hasSource ? transform.PointToLocal(curTarget->transform.Position()) : Vector3{};
    animator->TriggerEffect();
}

void MenuPlacement::OnLateFrame() {
    // A giant has left the intercom on its body, far below.
    const bool hasBeam = menu->IsShown() && RidesOnHand() && !canvas->onScreen &&
                         !ZelvorPlayerController::instance->climbingEnabled;
    projector->SetSource(hasBeam ? curTarget : nullptr);
    // `exchange` stores the new state and yields the old one, and the second `wasWorn` then reads
    // the new one. So this is true for just the frame in which the headset goes on. It stands
    // before the return below, to keep the state current while the menu is hidden.
    const bool isPutOn = !std::exchange(wasWorn, input->headset.isShowing) && wasWorn;
    if (!menu->IsShown())
        return;
    // The headset may be put on or off while it is open.
    if (canvas->onScreen != AppSettings::instance->FPSMode)
        Place(true, false);
    else if (canvas->onScreen)
        return;
    else if (RidesOnHand())
        FollowHand();
    else if (isPutOn || menu->IsOpenForPause())
        Float(isPutOn);
}

bool MenuPlacement::RidesOnHand() const {
    return menu->pinnedToHand && !menu->IsOpenForPause();
}

void MenuPlacement::FollowHand() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    const Vector3 hand =
        (menu->pinnedToRightHand ? rig.rightHandAnchor : rig.leftHandAnchor)->transform.Position();
    const float side = menu->pinnedToRightHand ? -1 : 1;
    // Far below the eyes, its top points ahead.
    const Vector3 up = Quaternion::Euler(0, eyes.Rotation().ToEuler().y, 0) * Vector3{0, 1, 0.3f};
    // Measured in a frame that looks from the eyes to the hand. With the hand straight below, that
    // direction is (0, -1, 0); the forward 0.3 in `up` keeps the two from being parallel, which
    // would leave the turn undefined.
    const Vector3 offset = Quaternion::Look(hand - eyes.Position(), up) *
                           Vector3{handPosition.x * side, handPosition.y, handPosition.z};
    const Vector3 place = hand + offset * eyes.WorldScale().x;
    // Undoes the enlargement that `Float` may have left.
    transform.SetLocalScale(Vector3::One);
    // However the wrist turns, it can be read.
    transform.SetPlace(place, Quaternion::Look(place - eyes.Position(), up));
    // The place now belongs to the hand, so the next `Float` must choose a new one.
    hasFloated = false;
}

void MenuPlacement::Float(bool anew) {
    constexpr float OnTheHand = 0.5f, BelowEyes = 0.1f, InView = 50;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // Left alone while within 50 degrees of the line of sight: at 30 degrees to the side it stays,
    // at 60 it is brought back.
    if (!anew && hasFloated && Angle(eyes.Forward(), transform.Position() - eyes.Position()) < InView)
        return;
    // Only the turn to the side is taken over, so the menu stands upright even if the player looks
    // at the floor.
    const Quaternion heading = Quaternion::Euler(0, eyes.Rotation().ToEuler().y, 0);
    const Vector3 way = heading * Vector3{0, -BelowEyes, floatingDistance};
    // At 1.2 m the scale is 1.2 / 0.5 = 2.4, so the menu looks as large as it would at half a
    // metre.
    transform.SetLocalScale(Vector3::One * (floatingDistance / OnTheHand));
    transform.SetPlace(eyes.Position() + way * eyes.WorldScale().x, heading);
    hasFloated = true;
}
