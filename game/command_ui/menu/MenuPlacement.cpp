#include "game/command_ui/menu/MenuPlacement.h"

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
    it.Field("handRotation", &MenuPlacement::handRotation);
    it.Field("floatingDistance", &MenuPlacement::floatingDistance);
    it.Field("screenSize", &MenuPlacement::screenSize);
    it.Field("dockedSize", &MenuPlacement::dockedSize);
}

void MenuPlacement::OnCreated() {
    menu = object.Get<ContextualUIController>();
    worldSize = canvas->size;
}

void MenuPlacement::Place(bool anew, bool isDocked) {
    const bool isFlat = AppSettings::instance->FPSMode;
    canvas->onScreen = isFlat;
    canvas->size = !isFlat ? worldSize : isDocked ? dockedSize : screenSize;
    frame->x = isFlat ? Horizontal::Left : Horizontal::Centre;
    canvas->Touch();
    if (!isFlat)
        menu->pinnedToHand ? FollowHand() : Float(anew);
}

void MenuPlacement::Grow() {
    const Ref<UIAnimator> animator = canvas->object.Get<UIAnimator>();
    const bool hasSource = curTarget && !canvas->onScreen;
    animator->startPoint = hasSource ? transform.PointToLocal(curTarget->transform.Position()) : Vector3{};
    animator->TriggerEffect();
}

void MenuPlacement::OnLateFrame() {
    // A giant has left the intercom on its body, far below.
    const bool hasBeam = menu->IsShown() && menu->pinnedToHand && !canvas->onScreen &&
                         !ZelvorPlayerController::instance->climbingEnabled;
    projector->SetSource(hasBeam ? curTarget : nullptr);
    if (!menu->IsShown())
        return;
    // The headset may be put on or off while it is open.
    if (canvas->onScreen != AppSettings::instance->FPSMode)
        Place(true, false);
    else if (menu->pinnedToHand && !canvas->onScreen)
        FollowHand();
}

void MenuPlacement::FollowHand() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Transform& hand = (menu->pinnedToRightHand ? rig.rightHandAnchor : rig.leftHandAnchor)->transform;
    const float side = menu->pinnedToRightHand ? -1 : 1;
    transform.SetLocalScale(Vector3::One);
    transform.SetPlace(
        hand.PointToWorld({handPosition.x * side, handPosition.y, handPosition.z}),
        hand.Rotation() * Quaternion::Euler(handRotation.x, handRotation.y * side, handRotation.z * side));
    hasFloated = false;
}

void MenuPlacement::Float(bool anew) {
    constexpr float OnTheHand = 0.5f, BelowEyes = 0.1f, InView = 50;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    if (!anew && hasFloated && Angle(eyes.Forward(), transform.Position() - eyes.Position()) < InView)
        return;
    const Quaternion heading = Quaternion::Euler(0, eyes.Rotation().ToEuler().y, 0);
    const Vector3 way = heading * Vector3{0, -BelowEyes, floatingDistance};
    transform.SetLocalScale(Vector3::One * (floatingDistance / OnTheHand));
    transform.SetPlace(eyes.Position() + way * eyes.WorldScale().x, heading);
    hasFloated = true;
}
