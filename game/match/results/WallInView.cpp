#include "game/match/results/WallInView.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/panels/Panels.h"
#include "engine/scenery/Camera.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

void WallInView::Describe(ClassOf<WallInView>& it) {
    it.Field("sides", &WallInView::sides);
    it.Field("sideOffset", &WallInView::sideOffset);
    it.Field("flatSize", &WallInView::flatSize);
    it.Field("distance", &WallInView::distance);
}

void WallInView::OnEnabled() {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    object.SetParent(rig.object, SceneObject::Keep::Local);
    // From the right ear, which stays level when the player looks down.
    transform.SetPlace(eyes.Position(), Quaternion::Look(Cross(eyes.Right(), Vector3::Up)));
}

void WallInView::OnLateFrame() {
    const Ref<FPSController> flatControls = *FPSController::active;
    if (!flatControls)
        return;
    flatControls->SetUIinFront(true);
    for (const Ref<SceneObject>& side : sides) {
        side->transform.SetLocalPosition(
            {std::copysign(sideOffset, side->transform.LocalPosition().x), 0, distance});
        side->transform.SetLocalRotation({});
    }

    const Camera& camera = *Camera::AllFor(Camera::Output::Window).at(0);
    const Vector2 window = Panels::Current().window;
    const float height = std::max(flatSize.y, flatSize.x * window.y / window.x);
    const float fitting = height / 2 / std::tan(camera.fieldOfView / 2 * ToRadians);
    transform.SetPlace(camera.transform.Position() + camera.transform.Forward() * (fitting - distance),
                       camera.transform.Rotation());
}
