#include "game/match/modes/objects/DrawnWay.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/effects/WorldLine.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"
#include "game/match/modes/MatchMode.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// The ways are only roughly where the ground is.
Vector3 OnFloorBelow(Vector3 point) {
    constexpr float Above = 1, Below = 3;
    const auto floor = physics->Ray(point + Vector3::Up * Above, -Vector3::Up, Above + Below,
                                    LayersNamed({"Ground", "Default"}), Triggers::Skip);
    return floor ? floor->point : point;
}

/// Whoever follows the way would walk through what stands on it.
Vector3 BesideTheWay(Vector3 point, Vector3 along) {
    constexpr float Aside = 1.5f;
    const Vector3 right = Cross(Vector3::Up, along).Normalized();
    return OnFloorBelow(Paths::instance->NearestPoint(point + right * Aside, Aside).value_or(point));
}

/// None while this player is dead.
Ref<SceneObject> WalkerOf(const DrawnWay::Wish& wish) {
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    return wish.walker ? wish.walker : me && !me->IsDead ? Ref<SceneObject>(me->object) : nullptr;
}

/// Of those for whom the ways must be wide enough: tanks jam where their drivers could walk.
std::string KindOf(const DrawnWay::Wish& wish) {
    if (wish.walker) {
        const Ref<Agent> agent = wish.walker->Get<Agent>();
        return agent ? agent->kind : "";
    }
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool rides = rig && rig->isOnVehicle && Paths::instance->Mesh("Large");
    return rides ? "Large" : "";
}

/// This player, in a vehicle.
bool IsDriver(const DrawnWay::Wish& wish) {
    return !wish.walker && !KindOf(wish).empty();
}

/// Another number whenever something has begun or ceased to stand on it.
unsigned GroundNow(const std::string& kind) {
    const WalkMesh* mesh = Paths::instance->Mesh(kind);
    return mesh ? mesh->Version() : 0;
}

/// How a player sees a way begin. The hull of a vehicle hides what is near, and its frame what is aside.
struct Outlook {
    /// To either side, in degrees: what is in view, and where a way begins that leads out of it.
    float view, aside;
    /// How far off that is, and how far from there the ground may be.
    float ahead, within;
};
constexpr Outlook OnFoot{35, 20, 5, 2}, FromCabin{22, 10, 10.5f, 4};

/// None while the player sees that way anyhow.
std::optional<Vector3> BeforeEyes(Vector3 goal, const Outlook& outlook, const std::string& kind = "") {
    const Ref<SceneObject> viewer = Viewer();
    const float bearing = viewer ? BearingOf(goal, viewer->transform) : 0;
    if (std::abs(bearing) < outlook.view)
        return {};
    const Vector3 ahead = Cross(viewer->transform.Right(), Vector3::Up),
                  way = Quaternion::Euler(0, std::copysign(outlook.aside, bearing), 0) * ahead.Normalized();
    Vector3 place = viewer->transform.Position() + way * outlook.ahead;
    place.y = goal.y;
    return Paths::instance->NearestPoint(place, outlook.within, kind);
}

/// So far along the way, or its end.
Vector3 PointAlong(const std::vector<Vector3>& corners, float reach) {
    for (std::size_t next = 1; next < corners.size(); ++next) {
        const Vector3 from = corners[next - 1], along = corners[next] - from;
        if (along.Length() > reach)
            return from + along.Normalized() * reach;
        reach -= along.Length();
    }
    return corners.back();
}

/// The same way, but one that leads aside or back begins before a driver's eyes.
std::vector<Vector3> FromBeforeHull(const std::vector<Vector3>& way, Vector3 goal, const std::string& kind) {
    const std::optional<Vector3> seen = BeforeEyes(PointAlong(way, FromCabin.ahead), FromCabin, kind);
    if (!seen || !Paths::instance->CanReach(way.front(), *seen, kind))
        return way;
    const Path onward = Paths::instance->Find(*seen, goal, kind);
    return onward.status == PathStatus::Complete ? onward.corners : way;
}

std::vector<Vector3> CornersOf(const DrawnWay::Wish& wish) {
    const Vector3 goal = PlaceBefore(*wish.base)->transform.Position();
    const Ref<SceneObject> walker = WalkerOf(wish);
    const std::string kind = KindOf(wish);
    Path path;
    for (const Ref<SceneObject>& start : {walker, wish.lastBase ? PlaceBefore(*wish.lastBase) : nullptr})
        if (start && path.status != PathStatus::Complete)
            path = Paths::instance->Find(start->transform.Position(), goal, kind);
    if (!walker || path.corners.empty())
        return path.corners;
    if (IsDriver(wish))
        return FromBeforeHull(path.corners, goal, kind);
    const std::optional<Vector3> seen = wish.isInView ? BeforeEyes(goal, OnFoot) : std::nullopt;
    if (!seen)
        return path.corners;
    std::vector<Vector3> corners = Paths::instance->Find(walker->transform.Position(), *seen).corners;
    const Path onward = Paths::instance->Find(*seen, goal);
    if (corners.empty() || onward.status != PathStatus::Complete)
        return path.corners;
    corners.insert(corners.end(), onward.corners.begin(), onward.corners.end());
    return corners;
}

}  // namespace

void DrawnWay::Describe(ClassOf<DrawnWay>& it) {
    it.Field("pathTrail", &DrawnWay::pathTrail);
    it.Field("teleportStructure", &DrawnWay::teleportStructure);
    it.Field("sign", &DrawnWay::sign);
    it.Field("pointsMaxDistance", &DrawnWay::pointsMaxDistance);
}

void DrawnWay::Show(const Wish& wish) {
    Hide();
    sign->transform.SetPosition(wish.base->transform.Position());
    sign->SetActive(wish.hasSign);
    drawing = Start(Draw(wish));
}

void DrawnWay::Hide() {
    drawing.Stop();
    sign->SetActive(false);
    Clear();
}

void DrawnWay::Clear() {
    pathTrail->points.clear();
    for (const Ref<SceneObject>& marker : std::exchange(bridgeTeleportPoints, {}))
        if (marker)
            marker->Destroy();
}

Routine DrawnWay::Draw(Wish wish) {
    // By then the old gate is out of the way, and a new section has its ground.
    constexpr float SecondsToSettle = 0.3f, SecondsBetweenLooks = 1, FarOff = 10;
    co_await Seconds(SecondsToSettle);
    if (wish.base)
        Lay(wish);
    // Where no way leads on, it is not drawn again before the walker has moved.
    std::optional<Vector3> drawnFrom;
    std::string kind = KindOf(wish);
    unsigned ground = GroundNow(kind);
    for (; wish.base; co_await Seconds(SecondsBetweenLooks)) {
        const Ref<SceneObject> walker = WalkerOf(wish);
        if (!walker)
            continue;
        const Vector3 place = walker->transform.Position();
        const std::string kindNow = KindOf(wish);
        const unsigned groundNow = GroundNow(kindNow);
        const bool hasChanged = std::exchange(ground, groundNow) != groundNow;
        const bool isOpen = std::exchange(kind, kindNow) == kindNow && !(hasChanged && IsBarred(kind));
        if (isOpen &&
            (LeadsPast(place, IsDriver(wish)) || (drawnFrom && Distance(*drawnFrom, place) < FarOff)))
            continue;
        drawnFrom = place;
        Lay(wish);
    }
}

bool DrawnWay::LeadsPast(Vector3 place, bool isDriver) const {
    constexpr float InSight = 10, InSightOfDriver = 25;
    const Ref<SceneObject> viewer = isDriver ? Viewer() : nullptr;
    return std::ranges::any_of(pathTrail->points, [&](Vector3 point) {
        return Distance(point, place) < (viewer ? InSightOfDriver : InSight) &&
               (!viewer || std::abs(BearingOf(point, viewer->transform)) < FromCabin.view);
    });
}

bool DrawnWay::IsBarred(const std::string& kind) const {
    constexpr float Reach = 2, Aside = 0.6f;
    return std::ranges::any_of(pathTrail->points, [&](Vector3 point) {
        const std::optional<Vector3> ground = Paths::instance->NearestPoint(point, Reach, kind);
        return !ground || Distance(ground->Flat(), point.Flat()) > Aside;
    });
}

void DrawnWay::Lay(const Wish& wish) {
    constexpr float Lift = 0.2f;
    const std::vector<Vector3> points = ProcessPathWayPoints(CornersOf(wish), pointsMaxDistance);
    if (points.empty())
        return;
    Clear();
    for (const Vector3 point : points)
        pathTrail->points.push_back(point + Vector3::Up * Lift);
    if (wish.hasMarkers)
        PlaceMarkers(points);
}

std::vector<Vector3> DrawnWay::ProcessPathWayPoints(const std::vector<Vector3>& corners, float spacing) {
    constexpr float Closest = 0.6f, FarthestOffTheWay = 10;
    std::vector<Vector3> points;
    for (std::size_t corner = 0; corner + 1 < corners.size(); ++corner) {
        const Vector3 from = corners[corner], along = corners[corner + 1] - from;
        // Counted beforehand, so it ends wherever the ground takes a point.
        const int steps =
            std::max(static_cast<int>(std::ceil(along.Length() / std::max(spacing, Closest))), 1);
        for (int step = 0; step < steps; ++step) {
            const Vector3 straight = from + along * (float(step) / float(steps));
            const auto point = Paths::instance->NearestPoint(straight, FarthestOffTheWay);
            if (point && (points.empty() || Distance(*point, points.back()) > Closest))
                points.push_back(OnFloorBelow(*point));
        }
    }
    if (!corners.empty())
        points.push_back(OnFloorBelow(corners.back()));
    return points;
}

void DrawnWay::PlaceMarkers(const std::vector<Vector3>& points) {
    constexpr float Apart = 10, Lift = 0.03f;
    for (std::size_t index = 1, last = 0; index < points.size(); ++index) {
        if (index + 1 < points.size() && Distance(points[index], points[last]) <= Apart)
            continue;
        const Vector3 along = points[index] - points[std::exchange(last, index)];
        const Ref<SceneObject> marker =
            Create(*teleportStructure, {.position = points[index] + Vector3::Up * Lift});
        bridgeTeleportPoints.push_back(marker);
        const Ref<SceneObject> mesh = marker->FindChild("TeleportPoint")->FindChild("Mesh");
        mesh->transform.SetPosition(BesideTheWay(points[index], along));
        mesh->SetActive(bridgeTeleportPoints.size() % 3 == 0);
    }
}
