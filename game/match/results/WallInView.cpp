#include "game/match/results/WallInView.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/maths/Numbers.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

/// Of its size and its distance, which nobody sees; but what is in the world lies behind it.
constexpr float ShareWhenNear = 0.3f;

/// In metres, and no more than would show a whole land.
float OpenAhead(Vector3 eyes, Vector3 way) {
    constexpr float Enough = 40;
    const std::optional<Hit> hit = physics->Ray(eyes, way, Enough, LayersForRays, Triggers::Skip);
    return hit ? hit->distance : Enough;
}

/// What lies behind the wall is the last picture of the match: the land, not the rock before which it ended,
/// nor the side of the ship that came. The head turns no farther than it takes.
void LookIntoTheOpen(ZelvorPlayerController& rig) {
    constexpr float HalfPicture = 15, Step = 30;
    (*FPSController::active)->LookAhead();
    const Transform& head = rig.centerEyeAnchor->transform;
    const Vector3 ahead = Cross(head.Right(), Vector3::Up);
    float widest = 0, turn = 0;
    for (float aside = 0; aside <= 180; aside += Step)
        for (const float angle : {aside, -aside}) {
            float open = std::numeric_limits<float>::max();
            for (const float part : {-HalfPicture, 0.0f, HalfPicture})
                open =
                    std::min(open, OpenAhead(head.Position(), Quaternion::Euler(0, angle + part, 0) * ahead));
            if (open > widest) {
                widest = open;
                turn = angle;
            }
        }
    rig.transform.TurnInWorld(turn, Vector3::Up);
}

Vector3 LevelView() {
    // From the right ear, which stays level when the player looks down.
    return Cross(ZelvorPlayerController::instance->centerEyeAnchor->transform.Right(), Vector3::Up);
}

bool IsBetween(Vector3 from, Vector3 to) {
    return bool(
        physics->Ray(from, (to - from).Normalized(), Distance(from, to), LayersForRays, Triggers::Skip));
}

}  // namespace

void WallInView::Describe(ClassOf<WallInView>& it) {
    it.Field("sides", &WallInView::sides);
    it.Field("sideOffset", &WallInView::sideOffset);
    it.Field("flatSize", &WallInView::flatSize);
    it.Field("distance", &WallInView::distance);
}

void WallInView::OnEnabled() {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Both would lie over it.
    if (*FPSController::active)
        (*FPSController::active)->ShowFromAbove(false);
    if (rig.contextualUIOpen)
        rig.CloseContextualUI(true);
    if (*FPSController::active)
        LookIntoTheOpen(rig);

    object.SetParent(rig.object, SceneObject::Keep::Local);
    StandAhead();
    if (layers.empty())
        for (const Ref<Canvas>& canvas : object.GetAllBelow<Canvas>(Inactive::Include))
            layers.push_back({canvas, canvas->overWorld});
}

void WallInView::StandAhead() {
    transform.SetPlace(ZelvorPlayerController::instance->centerEyeAnchor->transform.Position(),
                       Quaternion::Look(LevelView()));
    transform.SetLocalScale(Vector3::One);
    isNear = false;
    secondsUnseen = 0;
}

void WallInView::OnLateFrame() {
    constexpr float SecondsToFindIt = 2;
    const bool isFlat = bool(*FPSController::active);
    if (isFlat)
        FillWindow();
    // It turns along with the stick, so only the neck would find it.
    secondsUnseen = isFlat || IsInView() ? 0 : secondsUnseen + Game::Current()->clock.RealFrameTime();
    if (secondsUnseen > SecondsToFindIt)
        StandAhead();
    // Over the world it also hides hands and beams, so a headset gets that only where a rock or a cabin would
    // hide it.
    isNear = isNear || isFlat || ZelvorPlayerController::instance->isOnVehicle || IsObstructed();
    if (isNear)
        transform.SetLocalScale(Vector3::One * ShareWhenNear);
    for (const Layer& layer : layers)
        layer.canvas->overWorld = isNear ? layer.overWorld : 0;
}

bool WallInView::IsInView() const {
    // Who reads the outer edge of a side turns the head by less.
    constexpr float Aside = 70;
    const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    const bool hasWalkedPast = transform.PointToLocal(eyes).z > distance;
    return !hasWalkedPast && Angle(LevelView(), transform.Forward()) < Aside;
}

bool WallInView::IsObstructed() const {
    // What the hands hold is nearer than this share of the way.
    constexpr float OutOfReach = 0.4f;
    const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    for (const Layer& layer : layers)
        for (const float x : {-0.5f, 0.0f, 0.5f})
            for (const float y : {-0.5f, 0.0f, 0.5f}) {
                const Vector2 size = layer.canvas->size;
                const Vector3 corner = layer.canvas->transform.PointToWorld({size.x * x, size.y * y, 0});
                // A ray out of a rock that one leans on doesn't see it, but one into it does.
                const Vector3 start = Blend(eyes, corner, OutOfReach);
                if (IsBetween(start, corner) || IsBetween(corner, start))
                    return true;
            }
    return false;
}

void WallInView::FillWindow() {
    (*FPSController::active)->SetUIinFront(true);
    for (const Ref<SceneObject>& side : sides) {
        side->transform.SetLocalPosition(
            {std::copysign(sideOffset, side->transform.LocalPosition().x), 0, distance});
        side->transform.SetLocalRotation({});
    }

    const Camera& camera = *Camera::AllFor(Camera::Output::Window).at(0);
    const Vector2 window = Panels::Current().window;
    const float height = std::max(flatSize.y, flatSize.x * window.y / window.x);
    const float fitting = height / 2 / std::tan(camera.fieldOfView / 2 * ToRadians);
    transform.SetPlace(
        camera.transform.Position() + camera.transform.Forward() * ((fitting - distance) * ShareWhenNear),
        camera.transform.Rotation());
}
