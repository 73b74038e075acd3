/*
 * Places a panel before the player's eyes on its first frame, then checks in each late frame
 * whether it is still in view. HasRoom is for callers to ask beforehand, since the placing itself
 * reads the player's rig without looking whether there is one.
 */
#include "game/online/opponents/BelowAim.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/ControlHint.h"

bool BelowAim::HasRoom() {
    const Ref<LoadingCompositorManager> screen = LoadingCompositorManager::instance;
    return ZelvorPlayerController::instance && !(screen && screen->IsVisible()) &&
           ControlHint::Shown() == Controls::Deed::None;
}

void BelowAim::OnFirstFrame() {
    Bring();
    SoundManager::instance->PlayConnectedToRoom();
}

void BelowAim::OnLateFrame() {
    constexpr float Patience = 1;
    // A single frame in view sets the count back, so only more than a second without a break
    // brings the panel again.
    secondsOutOfView = IsInView() ? 0 : secondsOutOfView + Game::Current()->clock.RealFrameTime();
    if (secondsOutOfView > Patience)
        Bring();
}

bool BelowAim::IsInView() const {
    // A window shows less than a headset.
    const float degrees = AppSettings::instance->FPSMode ? 24 : 45;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const Vector3 panel = object.GetBelow<Canvas>()->transform.Position();
    return Angle(eyes.Forward(), panel - eyes.Position()) < degrees;
}

void BelowAim::Bring() {
    constexpr float MetresAhead = 1.2f, SteepestPitch = 30;
    constexpr float UnitsBelow = 150, Gap = 20;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    const Ref<Canvas> canvas = object.GetBelow<Canvas>();
    const float unit = canvas->transform.WorldScale().y;

    Vector3 aim = eyes.Rotation().ToEuler();
    // However steeply the player looks, the panel stays within 30 degrees of level, and the tilt
    // of the head is dropped.
    aim.x = std::clamp(aim.x, -SteepestPitch, SteepestPitch);
    const Quaternion facing = Quaternion::Euler(aim.x, aim.y, 0);
    // Counted to the middle of the canvas: one 200 units high goes 150 + 100 = 250 down. If
    // another of that height is listed before it, 220 more are added.
    float units = UnitsBelow + canvas->size.y / 2;
    for (const Ref<BelowAim>& open : FindAll<BelowAim>()) {
        if (open == Ref<BelowAim>(*this))
            break;
        units += open->object.GetBelow<Canvas>()->size.y + Gap;
    }
    object.SetParent(rig.object);
    transform.SetPlace(eyes.Position() + facing * Vector3{0, -units * unit, MetresAhead}, facing);
}
