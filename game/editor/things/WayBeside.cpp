#include "game/editor/things/WayBeside.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <limits>
#include <optional>
#include <random>
#include <utility>
#include <vector>

#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/Holders.h"
#include "game/editor/things/SnapPointController.h"
#include "game/editor/things/StandingThings.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

const MapTable& TableAround() {
    return *WorldEditor::instance->table;
}

/// Zones have others in them, and where a solid thing is seen, the box around it doesn't count.
bool IsBody(const Collider& collider) {
    const Ref<EditorActor> thing = collider.object.GetAbove<EditorActor>();
    return thing && !thing->IsZone() &&
           (!collider.object.Get<EditorActor>() || !thing->object.FindChild("Look")->GetBelow<Collider>());
}

/// Surfaces are all that is met of most things. Whoever is in one of them can't see the side through which
/// they would come in.
bool IsWithinSolid(Vector3 place) {
    constexpr float Far = 10;
    const LayerMask solid = LayersNamed({"EditedThings"});
    for (const Vector3 way :
         {Vector3::Up, Vector3::Right, -Vector3::Right, Vector3::Forward, -Vector3::Forward}) {
        const std::vector<Hit> fromHere = physics->RayAll(place, way, Far, solid, Triggers::Skip);
        for (const Hit& one : physics->RayAll(place + way * Far, -way, Far, solid, Triggers::Skip))
            if (!FindIn(fromHere, &Hit::collider, one.collider))
                return true;
    }
    return false;
}

/// The space in which a thing stands, turned as it is.
struct Body {
    explicit Body(const EditorActor& thing);

    /// So deep it touches what it stands on.
    static constexpr float Foot = 0.3f;
    Vector3 middle, size;
    Quaternion turn;
};

Body::Body(const EditorActor& thing) {
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    const Transform& table = TableAround().transform;
    const std::optional<Bounds> prop = BoundsOfProp(actor);
    const Bounds reach = thing.Reach();
    Bounds body = prop ? Bounds{prop->low.Scaled(actor.Scale), prop->high.Scaled(actor.Scale)}
                       : Bounds{table.PointToLocal(reach.low) - actor.Position,
                                table.PointToLocal(reach.high) - actor.Position};
    body.low.y = std::min(std::max(body.low.y, 0.0f) + Foot, body.Centre().y);
    turn = prop ? Quaternion::Euler(actor.Rotation) : Quaternion();
    middle = actor.Position + turn * body.Centre();
    size = body.Size();
}

/// Something is met in the midst of this box. Where that is so, one knows it much sooner than by all that
/// touches the box.
bool IsPierced(Vector3 middle, Vector3 half, Quaternion turn) {
    return std::ranges::any_of(
        std::initializer_list<Vector3>{{0, 1, 0}, {0.6f, 1, 0.6f}, {-0.6f, 1, -0.6f}}, [&](Vector3 top) {
            const Vector3 way = turn * half.Scaled(top);
            const std::optional<Hit> hit = physics->Ray(middle + way, -way.Normalized(), 2 * way.Length(),
                                                        LayersNamed({"EditedThings"}), Triggers::Skip);
            return hit && IsBody(*hit->collider);
        });
}

/// All that a copy could stand in.
class Obstacles {
public:
    Obstacles() {
        for (const Ref<EditorActor>& one : FindAll<EditorActor>())
            if (!one->IsZone())
                reaches.push_back(one->Reach());
    }

    bool Meet(const Body& body, Vector3 way) const {
        constexpr float Inner = 0.95f;
        const Transform& table = TableAround().transform;
        const Vector3 middle = table.PointToWorld(body.middle + way),
                      half = body.size * (Inner / 2 * table.WorldScale().x);
        const Quaternion turn = table.Rotation() * body.turn;
        const auto isAround = [&](const Bounds& reach) { return reach.Contains(middle); };
        return IsPierced(middle, half, turn) ||
               std::ranges::any_of(physics->InBox(middle, half, turn),
                                   [](const Ref<Collider>& one) { return IsBody(*one); }) ||
               (std::ranges::any_of(reaches, isAround) && IsWithinSolid(middle));
    }

    /// Also where it would only lie in the opening of a gate, or between others.
    bool AreIn(const Bounds& space) const {
        const Transform& table = TableAround().transform;
        const Bounds inRoom{table.PointToWorld(space.low), table.PointToWorld(space.high)};
        return std::ranges::any_of(
            reaches, [&](const Bounds& reach) { return inRoom.Contains(reach.Nearest(inRoom.Centre())); });
    }

private:
    std::vector<Bounds> reaches;
};

/// Pieces lead on from the one that is copied, as if they were joined to it.
std::optional<Vector3> WayToJoin(const EditorActor& piece, const Obstacles& obstacles) {
    constexpr float Opposite = -0.99f, Level = 0.01f;
    const std::vector<Ref<SnapPointController>> points = piece.object.GetAllBelow<SnapPointController>();
    const auto standsOnThings = [&](Vector3 place) { return !Holders::Below(piece, place).empty(); };
    // Beside one on a slope, it would hang in the air.
    const auto hangs = [](const MapRecords::WorldActor& thing) {
        constexpr float Gap = 0.2f;
        const std::optional<Foothold> foothold = Foothold::Below(thing, true);
        return foothold && foothold->LiftOf(thing.Position.y) > Gap;
    };
    for (const Ref<SnapPointController>& end : points)
        for (const Ref<SnapPointController>& start : points) {
            const Vector3 way = TableAround().transform.VectorToLocal(end->transform.Position() -
                                                                      start->transform.Position());
            if (Dot(end->transform.Forward(), start->transform.Forward()) > Opposite ||
                std::abs(way.y) > Level)
                continue;
            MapRecords::WorldActor there = piece.Thing().actor;
            there.Position += way;
            if (TableAround().IsOnLand(there.Position) && MayStandThere(there) &&
                !obstacles.Meet(Body(piece), way) &&
                standsOnThings(there.Position) == standsOnThings(piece.Thing().actor.Position) &&
                (!hangs(there) || hangs(piece.Thing().actor)))
                return way;
        }
    return {};
}

/// Also over holes. Many rays would take long.
Vector3 OnGround(Vector3 place) {
    const GroundDraft& ground = *GroundDraft::instance;
    return ground.ToWorld(ground.ToSheet(place));
}

/// A thing with its group, and what it would be like to have a copy of them elsewhere.
class Original {
public:
    explicit Original(const EditorActor& thing);

    /// Along the sides of the land.
    Vector3 Size() const { return whole.Size(); }
    bool StaysOnLand(Vector3 way) const;
    /// Up or down, so that the copy stands there as it does here.
    Vector3 Upright(Vector3 way) const;
    /// How deep the ground there buries a part of it, or how high a part hangs above it, other than here.
    float Unevenness(Vector3 way) const;
    /// From 0, where all of it is free, to 1. Above that limit it is not exact.
    float Overlap(Vector3 way, const Obstacles& obstacles, float limit) const;
    /// It is a group, and others are between its members there.
    bool IsMixed(Vector3 way, const Obstacles& obstacles) const;

private:
    /// A place on the ground, and the one on whose height it depends how high the thing above it stands.
    struct Foot {
        Vector3 place, base;
    };

    const EditorActor& thing;
    Vector3 place;
    bool standsOnThings;
    std::vector<Body> bodies;
    Bounds whole;
    /// Below the corners of its bodies.
    std::vector<Foot> feet;
};

Original::Original(const EditorActor& thing)
    : thing(thing), place(thing.Thing().actor.Position), whole{place, place} {
    const ThingGroup group = thing.Group();
    const Transform& table = TableAround().transform;
    standsOnThings = group.size() == 1 && !Holders::Below(thing, place).empty();
    std::optional<Vector3> building;
    for (const Ref<EditorActor>& one : group) {
        const Body& body = bodies.emplace_back(*one);
        // A building stays as it is, and all else stands on the ground by itself.
        Vector3 base = OnGround(one->Thing().actor.Position);
        if (IsPiece(one->Thing().actor))
            base = building ? *building : building.emplace(base);
        for (const float x : {-0.5f, 0.5f})
            for (const float z : {-0.5f, 0.5f})
                if (const Vector3 corner = body.middle + body.turn * body.size.Scaled({x, 0, z});
                    TableAround().IsOnLand(corner))
                    feet.push_back({OnGround(corner), base});
        const Bounds reach = one->Reach();
        whole = whole.Joined({table.PointToLocal(reach.low), table.PointToLocal(reach.high)});
    }
    // Neighbours come one after the other, and some of many tell enough about all.
    constexpr std::size_t MostFeet = 100;
    std::minstd_rand chance;
    std::ranges::shuffle(bodies, chance);
    std::ranges::shuffle(feet, chance);
    feet.resize(std::min(feet.size(), MostFeet));
}

bool Original::StaysOnLand(Vector3 way) const {
    return std::ranges::all_of(bodies,
                               [&](const Body& one) { return TableAround().IsOnLand(one.middle + way); });
}

Vector3 Original::Upright(Vector3 way) const {
    if (!EditorOptions::instance->Now().usesGravity)
        return way;
    if (standsOnThings)
        return Holders::Below(thing, place + way).empty()
                   ? StandingThings::RestBelow(thing, place + way).value_or(place + way) - place
                   : way;
    const std::optional<Vector3> from = TableAround().GroundAt(place),
                                 to = TableAround().GroundAt(place + way);
    return from && to ? way + Vector3::Up * (to->y - from->y) : way;
}

float Original::Unevenness(Vector3 way) const {
    constexpr float BesideLand = 10;
    if (standsOnThings)
        return 0;
    const bool falls = EditorOptions::instance->Now().usesGravity;
    float most = 0;
    for (const auto& [foot, base] : feet) {
        const float rise = falls ? OnGround(base + way).y - base.y : 0;
        most = std::max(most, TableAround().IsOnLand(foot + way)
                                  ? std::abs(OnGround(foot + way).y - foot.y - rise)
                                  : BesideLand);
    }
    return most;
}

float Original::Overlap(Vector3 way, const Obstacles& obstacles, float limit) const {
    // If some of these aren't free, it doesn't matter how many others are.
    const std::size_t enough = std::min<std::size_t>(bodies.size(), 12);
    float overlap = 0;
    for (std::size_t tried = 0;
         tried < (overlap > 0 ? enough : bodies.size()) && overlap <= std::max(limit, 0.0f); ++tried)
        if (obstacles.Meet(bodies[tried], way))
            overlap += 1 / float(enough);
    return overlap;
}

bool Original::IsMixed(Vector3 way, const Obstacles& obstacles) const {
    const float foot = std::min(Body::Foot, Size().y / 2);
    return bodies.size() > 1 && obstacles.AreIn({whole.low + way + Vector3::Up * foot, whole.high + way});
}

/// In whole steps, if things stay on the grid.
float OnGrid(float way, float grid) {
    return grid > 0 ? std::copysign(std::ceil(std::abs(way) / grid) * grid, way) : way;
}

struct Way {
    Vector3 way;
    /// In metres, of which the first few count for nothing.
    float distance;
};

/// All around a thing of that size, and over all of the land, the nearest first.
std::vector<Way> WaysAround(Vector3 size, float grid) {
    // Small things are hardly seen on the table, but one sees something happen at this distance.
    constexpr float Gap = 0.5f, Nearest = 3, Farther = 1.5f, Growth = 1.25f, InSight = 20;
    constexpr Vector3 Sides[] = {{1, 0, 0},     {-1, 0, 0},     {0, 0, 1},     {0, 0, -1},
                                 {1, 0, 1},     {-1, 0, -1},    {1, 0, -1},    {-1, 0, 1},
                                 {1, 0, 0.5f},  {-1, 0, 0.5f},  {0.5f, 0, 1},  {0.5f, 0, -1},
                                 {1, 0, -0.5f}, {-1, 0, -0.5f}, {-0.5f, 0, 1}, {-0.5f, 0, -1}};
    const Vector2 land = MapDraft::instance->Map().terrain.Limits() * 2;
    std::vector<Way> ways;
    for (float more = 0; more < std::max(land.x, land.y); more = more * Growth + std::max(Farther, grid))
        for (const Vector3 side : Sides) {
            const Vector3 way{OnGrid(side.x * (std::max(size.x + Gap, Nearest) + more), grid), 0,
                              OnGrid(side.z * (std::max(size.z + Gap, Nearest) + more), grid)};
            ways.push_back({way, more + std::max(way.Length() - InSight, 0.0f)});
        }
    std::ranges::stable_sort(ways, {}, &Way::distance);
    return ways;
}

}  // namespace

Vector3 WayBeside(const EditorActor& thing) {
    // What one would go farther for, in metres.
    constexpr float PerMetreOfHeight = 10, Even = 0.25f, ForOverlap = 20, ToBeApart = 10;
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    const Obstacles obstacles;
    const Original original(thing);
    if (options.snapObjects && !options.snapToGrid && thing.Group().size() == 1)
        if (const std::optional<Vector3> way = WayToJoin(thing, obstacles))
            return *way;
    const float grid = options.snapToGrid ? options.gridSize / TableAround().transform.WorldScale().x : 0;
    Vector3 best;
    // A free place is better than any other.
    std::pair<bool, float> least{true, std::numeric_limits<float>::max()};
    for (const auto& [flat, distance] : WaysAround(original.Size(), grid)) {
        if (std::pair(false, distance) >= least)
            break;
        if (!original.StaysOnLand(flat))
            continue;
        const Vector3 way = original.Upright(flat);
        const float height = std::max(original.Unevenness(way) - Even, 0.0f),
                    effort = distance + height * PerMetreOfHeight +
                             (original.IsMixed(way, obstacles) ? ToBeApart : 0);
        if (std::pair(false, effort) >= least)
            continue;
        const float overlap = original.Overlap(way, obstacles, (least.second - effort) / ForOverlap);
        // Zones have others in them.
        const std::pair effect{overlap > 0 && !thing.IsZone(), effort + overlap * ForOverlap};
        if (effect < least) {
            least = effect;
            best = way;
        }
    }
    return best;
}
