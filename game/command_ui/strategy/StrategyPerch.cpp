/*
 * Moves and tilts the perch that carries the overhead camera. While that camera is on, OnFrame
 * zooms and travels unless the game's clock stands still, and then LookPast chooses the tilt and
 * the near distance from where the perch has come to. OnFirstFrame reads the camera's seat and
 * near distance beforehand, since IsHidden and LookPast start from them. Movements are eased by
 * GlideShare, in real time.
 */
#include "game/command_ui/strategy/StrategyPerch.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorActor.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/command_ui/strategy/SelectionBox.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

namespace {

constexpr float KneeHeight = 0.5f, HeadHeight = 1.8f;
/// Until it looks straight down.
constexpr float MostTilt = 28;
/// Of what is left of a movement, in a second.
constexpr float GlideRate = 5;

// The share of the remaining way to cover in this frame. Easing so takes the same time at
// different frame rates: a frame of 0.1 s covers 1 - e^-0.5, about 0.39, and two frames of 0.05 s
// leave the same rest.
float GlideShare() {
    return 1 - std::exp(-GlideRate * Game::Current()->clock.RealFrameTime());
}

}  // namespace

void StrategyPerch::Describe(ClassOf<StrategyPerch>& it) {
    it.Field("view", &StrategyPerch::view);
}

void StrategyPerch::OnFirstFrame() {
    seat = view->transform.LocalPosition();
    nearest = view->nearest;
}

void StrategyPerch::OnFrame() {
    if (!view->IsEnabled()) {
        tilt = openness = 0;
        // LookPast raises the near distance under a roof and doesn't run while the view is off, so
        // it is put back here.
        view->nearest = nearest;
        edge.Reset();
        return;
    }
    if (Game::Current()->clock.scale > 0) {
        Zoom();
        Travel();
    }
    LookPast();
}

void StrategyPerch::Zoom() {
    constexpr float Notch = 1.15f, Nearest = 0.55f, Farthest = 2.2f;
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::InMainHand();
    // The wheel turns what is being placed, and scrolls panels.
    if (!(tool && tool->grabbedObject) && !VRPointer::IsMouseOverUI())
        zoom = std::clamp(zoom * std::pow(Notch, -input->mouse.wheel), Nearest, Farthest);
    // The wheel sets a goal, and the scale follows it. Scaling the perch moves the camera below it
    // nearer or farther.
    const float scale = transform.LocalScale().x;
    transform.SetLocalScale(Vector3::One * (scale + (zoom - scale) * GlideShare()));
}

void StrategyPerch::Travel() {
    constexpr float Speed = 22;
    // A selection box keeps its first corner on the ground, also when it ends at the window's edge.
    const Ref<RTSViewController> mouse = RTSViewController::instance;
    const bool isSelecting = mouse && mouse->selectionBox->IsBeingDrawn();
    const Vector2 pushed = edge.Read(), push = isSelecting ? Vector2{} : pushed;
    Vector3 place = transform.LocalPosition();
    const bool walks = input->Get("Horizontal").isHeld || input->Get("Vertical").isHeld;
    if (walks && !ZelvorPlayerController::instance->IsDead()) {
        // Local zero is the player's body, so shrinking the place brings the view back over it.
        place *= 1 - GlideShare();
    } else {
        const float stride = Speed * zoom * Game::Current()->clock.RealFrameTime();
        // One after the other, so that it slides along the rim of a level.
        for (const Vector3 way : {Vector3::Right * push.x, Vector3::Forward * push.y})
            if (way != Vector3::Zero && MayGo(place, way))
                place += way * stride;
    }
    place.y += (HeightOfGround() - place.y) * GlideShare();
    transform.SetLocalPosition(place);
}

bool StrategyPerch::MayGo(Vector3 from, Vector3 way) const {
    constexpr float Sight = 64, Step = 8;
    // A way that leads back towards the body needs no search for paths.
    if (Dot(from, way) < 0)
        return true;
    if ((from + way).Flat().Length() > RigTravel::TacticalViewLimit())
        return false;
    // It stops before the last ground that anybody can reach, and crosses rocks within the level.
    // Walls may part the player from all the rest, but hardly from the middle of the level too.
    const Transform& body = object.Parent()->transform;
    const Ref<SceneObject> middle = FindByName("WorldOrigin");
    const Vector3 starts[] = {body.Position(), middle ? middle->transform.Position() : body.Position()};
    const Vector3 aside{way.z, 0, way.x};
    // Up to 48 points are asked from two starts: eight distances, three tracks side by side and
    // two heights. The first that can be reached ends the search.
    for (float ahead = Step; ahead <= Sight; ahead += Step)
        for (const float side : {0.0f, -Step, Step})
            for (const float height : {0.0f, from.y}) {
                const Vector3 point =
                    body.PointToWorld(from.Flat() + way * ahead + aside * side + Vector3::Up * height);
                if (std::ranges::any_of(
                        starts, [&](Vector3 start) { return Paths::instance->CanReach(start, point); }))
                    return true;
            }
    return false;
}

float StrategyPerch::HeightOfGround() const {
    constexpr float Away = 1, Reach = 100;
    const Vector3 place = transform.Position();
    const Vector3 feet = object.Parent()->transform.Position();
    if (Distance(place.Flat(), feet.Flat()) < Away)
        return 0;
    // The lowest, since roofs are ground too.
    const std::vector<Hit> floors =
        physics->RayAll(place.Flat() + Vector3::Up * (feet.y + Reach), -Vector3::Up, 2 * Reach,
                        LayersNamed({"Ground"}), Triggers::Skip);
    // Without ground below, the present height is the answer, and Travel then moves it neither up
    // nor down.
    return floors.empty() ? transform.LocalPosition().y : floors.back().point.y - feet.y;
}

void StrategyPerch::LookPast() {
    constexpr float Step = 7, Clearance = 1.5f, Beside = 1.5f;
    // Below a rock there is nothing to see.
    const std::optional<Vector3> ways = Paths::instance->NearestPoint(transform.Position(), Beside);
    const bool isOverWays = ways && Paths::instance->CanReach(object.Parent()->transform.Position(), *ways);
    float wanted = 0;
    // Tries 0, 7, 14 and 21 degrees until the point at knee height is free. 28 is taken without a
    // try, and then a hidden head means a roof.
    while (isOverWays && wanted < MostTilt && IsHidden(KneeHeight, wanted))
        wanted += Step;
    const bool isRoofed = wanted >= MostTilt && IsHidden(HeadHeight, MostTilt);
    tilt += (wanted - tilt) * GlideShare();
    openness += ((isRoofed ? 1.0f : 0.0f) - openness) * GlideShare();
    transform.SetLocalRotation(Quaternion::Euler(tilt, 0, 0));

    const Vector3 heads = transform.Position() + Vector3::Up * (HeadHeight + Clearance);
    // Measured along the view, as a near distance is, to a height of 1.8 + 1.5 = 3.3 above the
    // perch.
    const float depth = Dot(heads - view->transform.Position(), view->transform.Forward());
    view->nearest = std::max(nearest, Blend(nearest, depth, openness));
}

bool StrategyPerch::IsHidden(float height, float tilted) const {
    const Quaternion turn = object.Parent()->transform.Rotation() * Quaternion::Euler(tilted, 0, 0);
    const Vector3 place = transform.Position() + Vector3::Up * height;
    // The eye is worked out for the tilt in question, so that LookPast can try several without
    // moving the camera.
    const Vector3 eye = transform.Position() + turn * seat * transform.LocalScale().x;
    return std::ranges::any_of(physics->RayAll(eye, (place - eye).Normalized(), Distance(eye, place),
                                               LayersNamed({"Ground", "Default"}), Triggers::Skip),
                               [](const Hit& hit) { return !hit.object->GetAbove<ZelvorActor>(); });
}
