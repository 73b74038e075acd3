/*
 * Searches the land for a place where a new thing fits. LandInSight picks the point to begin at,
 * Look sorts what is there into obstacles and floors, and For calls Near with one wish after
 * another, from the strictest to the laxest, until a place is found. Near walks outwards in rings
 * and tests room, floors, sight and slope. Places and reaches are in the table's own coordinates,
 * while eyes, cameras and rays are in those of the world, so points are converted wherever the two
 * meet.
 */
#include "game/editor/FreePlace.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/panels/Panels.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

// What the catalogue doesn't know counts as no piece of a station, and so needs a floor in space.
bool IsOfStation(const MapThing& thing) {
    const Catalogue::Entry* entry = Catalogue::instance->EntryOf(thing);
    return entry && entry->theme == Catalogue::Theme::Space;
}

bool IsZone(const MapThing& thing) {
    const Catalogue::Entry* entry = Catalogue::instance->EntryOf(thing);
    return entry && entry->IsZone();
}

// The bounds of the prop come first, those of its look serve when there are none, and without
// either the bounds are default ones. Scaling both corners keeps them relative to the thing's
// origin: from -1 to 1 at scale 2 becomes -2 to 2.
Bounds SizeOf(const MapThing& thing) {
    std::optional<Bounds> whole = BoundsOfProp(thing.actor);
    if (const Ref<SceneObject> look = Catalogue::instance->LookOf(thing); !whole && look)
        whole = BoundsOfLook(*look);
    const Vector3 scale = thing.actor.Scale;
    return whole ? Bounds{whole->low.Scaled(scale), whole->high.Scaled(scale)} : Bounds();
}

Vector3 Eyes() {
    const Ref<FPSController> flat = *FPSController::active;
    return flat ? flat->AimRay().origin
                : ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
}

// Height plays no part. Edges that merely touch don't meet: 0 to 2 and 2 to 4 are apart. A box
// shrunk to a point meets another when it lies strictly inside, which the tests for floors and
// middles of zones rely on.
bool MeetFromAbove(const Bounds& a, const Bounds& b) {
    return a.low.x < b.high.x && a.high.x > b.low.x && a.low.z < b.high.z && a.high.z > b.low.z;
}

// Follows the line as a share from 0 to 1 and narrows the part that is inside the body, axis by
// axis. On a way from 0 to 10, a body from 4 to 6 leaves 0.4 to 0.6; if another axis allows only
// 0.7 to 0.9, it enters after it leaves, and the line misses.
bool IsMetBetween(Vector3 from, Vector3 to, const Bounds& body) {
    float enters = 0, leaves = 1;
    for (const auto side : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        const float way = to.*side - from.*side, low = body.low.*side - from.*side,
                    high = body.high.*side - from.*side;
        // Along an axis on which the line doesn't move there is nothing to divide by. It misses if
        // it starts outside the body there, and otherwise that axis sets no limit.
        if (way == 0 && (low > 0 || high < 0))
            return false;
        if (way == 0)
            continue;
        enters = std::max(enters, std::min(low / way, high / way));
        leaves = std::min(leaves, std::max(low / way, high / way));
    }
    return enters <= leaves;
}

bool IsInView(Vector3 point) {
    // With a headset, as the cosine of an angle to where the head is turned.
    constexpr float Aside = 0.8f;
    const Ref<Camera> view = Pointing::View();
    if (!*FPSController::active) {
        const Transform& head = ZelvorPlayerController::instance->centerEyeAnchor->transform;
        // A cosine of 0.8 is an angle of about 37 degrees to any side.
        return Dot((point - head.Position()).Normalized(), head.Forward()) > Aside;
    }
    if (!view)
        return true;
    const Vector2 window = Panels::Current().window;
    const Vector3 seen = view->PixelOf(point);
    // A point behind the camera has no depth above zero. The box ends at the point's own depth, so
    // that width and height decide. Behind an open menu it doesn't count as seen.
    return seen.z > 0 && Bounds{{}, {window.x, window.y, seen.z}}.Contains(seen) &&
           !ContextualUIController::instance->Hides({seen.x, seen.y});
}

/// One seems to stand in the other.
bool AreInLine(Vector3 eyes, const Bounds& a, const Bounds& b) {
    // Tried both ways, since the line to the centre of a large thing can pass beside a small one
    // that stands right before it.
    return IsMetBetween(eyes, a.Centre(), b) || IsMetBetween(eyes, b.Centre(), a);
}

}  // namespace

// Being seen well is given up last: all four wishes are tried with the whole thing in view, then
// with its foot, then with neither. Within each round it first gives up standing apart to the eye,
// then keeping clear of whole zones, then the thing's size.
Vector3 FreePlace::For(const MapThing& thing) const {
    const Vector3 base = LandInSight();
    const bool isInSpace = MapDraft::instance->Map().environment.biome == "Space";
    // There, what is no piece of a station stands on its floors.
    const bool needsFloor = isInSpace && !IsOfStation(thing) && !IsZone(thing);
    const Others others = Look(needsFloor);
    const Bounds size = SizeOf(thing);
    // There is room for all of it beside things and zones, also as the player sees them; or else in a zone,
    // or at least for its middle. What can't be seen whole shows its foot.
    for (const Shown shown : {Shown::Whole, Shown::Foot, Shown::Hardly})
        for (const Wish& wish :
             {Wish{size, true, true, shown, needsFloor}, Wish{size, false, true, shown, needsFloor},
              Wish{size, false, false, shown, needsFloor}, Wish{{}, false, false, shown, needsFloor}}) {
            // For a mere point the whole is the same as the foot, so the next round makes this
            // search.
            if (wish.size.Size() == Vector3::Zero && shown == Shown::Whole)
                continue;
            if (const std::optional<Vector3> place = Near(base, wish, others))
                return *place;
        }
    // An empty wish has Shown::Hardly and needs no floor, so in space this gives up the floor too.
    // The place must still be in sight, open and clear of what is taken.
    if (const std::optional<Vector3> place = Near(base, {}, others))
        return *place;
    // With no place left, the thing goes on top of whatever is at the base, or to the base itself
    // if nothing is there.
    return table.TopAt(base).value_or(base);
}

FreePlace::Others FreePlace::Look(bool findsFloors) const {
    Others others;
    for (const Ref<EditorActor>& one : FindAll<EditorActor>()) {
        const Bounds inWorld = one->Reach();
        const Bounds reach{table.transform.PointToLocal(inWorld.low),
                           table.transform.PointToLocal(inWorld.high)};
        const Vector3 middle = table.transform.PointToLocal(one->transform.Position());
        // However thick they are below. Their edges stand out a little.
        constexpr float HighestEdge = 1;
        // A station piece whose top is less than 1 above its own position is a floor: at height 2
        // with its top at 2.4 it can be stood on, with its top at 5 it is an obstacle. Unless
        // floors are looked for, such a piece counts as taken like the rest.
        if (findsFloors && IsOfStation(one->Thing()) && reach.high.y < middle.y + HighestEdge)
            others.floors.push_back(reach);
        else
            others.taken.push_back(
                {reach, one->IsZone() ? std::optional<Bounds>({middle, middle}) : std::nullopt});
    }
    return others;
}

std::optional<Vector3> FreePlace::Near(Vector3 base, const Wish& wish, const Others& others) const {
    constexpr float Room = 3.5f, Gap = 0.9f;
    constexpr int Rings = 12, OnRing = 6;
    // Converted once, as the reaches it is compared with are local too.
    const Vector3 eyes = table.transform.PointToLocal(Eyes());
    // In wider and wider rings.
    for (int number = 0; number < Rings * OnRing; ++number) {
        // Number 0 is the base itself, 1 to 6 lie 3.5 away from it, 7 to 12 lie 7 away. The angle
        // grows by 60 degrees with each number, so the rings share the same six directions.
        const int ring = (number + OnRing - 1) / OnRing;
        const std::optional<Vector3> ground =
            table.GroundAt(base + Quaternion::Euler(0, 360.0f / OnRing * float(number), 0) *
                                      Vector3::Forward * (Room * float(ring)));
        // There is no land here, so the search goes on with the next number.
        if (!ground)
            continue;
        // Wider than the thing by the gap on every side. The body below is without it, since sight
        // depends on the thing's true size.
        const Bounds around{*ground + wish.size.low - Vector3::One * Gap,
                            *ground + wish.size.high + Vector3::One * Gap};
        // A zone is met by its whole reach only if the wish asks to stay beside zones; else just
        // its middle is kept free.
        const auto isMet = [&](const Taken& other) {
            return MeetFromAbove(
                around, other.middleOfZone && !wish.isBesideZones ? *other.middleOfZone : other.reach);
        };
        const Bounds body{*ground + wish.size.low, *ground + wish.size.high};
        // Zones hide nothing and are left out.
        const auto isInLine = [&](const Taken& other) {
            return !other.middleOfZone && AreInLine(eyes, body, other.reach);
        };
        const auto isBelow = [&](const Bounds& floor) { return MeetFromAbove({*ground, *ground}, floor); };
        // Comparing boxes comes first, so that the rays of IsInSight and the samples of IsOpen are
        // spent only on places that have passed.
        if (std::ranges::none_of(others.taken, isMet) &&
            !(wish.isSeenApart && std::ranges::any_of(others.taken, isInLine)) &&
            (!wish.isOnFloor || std::ranges::any_of(others.floors, isBelow)) && IsInSight(*ground) &&
            (wish.shown == Shown::Hardly ||
             IsShown(wish.shown == Shown::Whole ? body : Bounds{*ground, *ground})) &&
            IsOpen(*ground, wish.size))
            return ground;
    }
    return {};
}

// Samples 25 points, five by five, from edge to edge. Each needs land, nothing that rises more
// than 0.5 above it, and a height close to that of the ground in the middle.
bool FreePlace::IsOpen(Vector3 ground, const Bounds& thing) const {
    constexpr float Step = 0.25f, HeightOfFloors = 0.5f, Uneven = 1, SteepestShare = 0.15f;
    const Vector3 size = thing.Size();
    // Wider things may stand on more uneven land: one 10 wide allows a difference of 1 + 0.15 * 10
    // = 2.5, a mere point 1.
    const float mostRise = Uneven + SteepestShare * std::max(size.x, size.z);
    for (float east = 0; east <= 1; east += Step)
        for (float north = 0; north <= 1; north += Step) {
            const Vector3 place = ground + Vector3{Blend(thing.low.x, thing.high.x, east), 0,
                                                   Blend(thing.low.z, thing.high.z, north)};
            const std::optional<Vector3> land = table.GroundAt(place);
            if (!land || table.TopAt(place)->y > land->y + HeightOfFloors ||
                std::abs(land->y - ground.y) > mostRise)
                return false;
        }
    return true;
}

Vector3 FreePlace::LandInSight() const {
    constexpr float FromEdge = 12, Reachable = 1.5f;
    // Places are held 12 inside the limits: with limits of 60 they go from -48 to 48.
    const Vector2 reach = MapDraft::instance->Map().terrain.Limits() - Vector2{FromEdge, FromEdge};
    const auto awayFromEdge = [&](Vector3 place) {
        return Vector3{std::clamp(place.x, -reach.x, reach.x), 0, std::clamp(place.z, -reach.y, reach.y)};
    };
    if (const Ref<FPSController> flat = *FPSController::active) {
        const auto landAlong = [&](const Camera::Ray& aim) {
            return table.GroundAlong(aim.origin, aim.direction);
        };
        const Ref<Camera> view = Pointing::View();
        // The place aimed at is taken as it is, even near the edge. If the ray meets no land, the
        // search goes on below with the player's own position.
        if (!view || !VRPointer::IsMouseOverUI()) {
            if (const std::optional<Vector3> seen = landAlong(flat->AimRay()))
                return *seen;
        } else {
            // The mouse is on a page, which hides the land below it. Who looks ahead sees the land further
            // down.
            const Vector2 window = Panels::Current().window;
            // Shares of the window's width and height, tried in this order until a ray meets land.
            // In a window of 1000 by 800 the first goes through 650, 400.
            for (const Vector2 part :
                 {Vector2{0.65f, 0.5f}, Vector2{0.58f, 0.32f}, Vector2{0.65f, 0.2f}, Vector2{0.5f, 0.2f}})
                if (const std::optional<Vector3> seen =
                        landAlong(view->RayThrough({window.x * part.x, window.y * part.y})))
                    return table.GroundAt(awayFromEdge(*seen)).value_or(*seen);
        }
    }
    // Who is in the land doesn't see what lies at their feet.
    const Transform& head = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // With a headset inside the land, looks straight ahead, then lower, then lower still, and
    // takes the first land within 1.5 of the head, measured in the world.
    if (!*FPSController::active && table.IsOnLand(table.transform.PointToLocal(head.Position())))
        for (const float down : {0.0f, 0.5f, 1.0f})
            if (const std::optional<Vector3> seen =
                    table.GroundAlong(head.Position(), (head.Forward() - Vector3::Up * down).Normalized());
                seen && Distance(table.transform.PointToWorld(*seen), head.Position()) < Reachable)
                return table.GroundAt(awayFromEdge(*seen)).value_or(*seen);
    // Whoever stands outside the land starts from the point of it next to them.
    const Vector3 nearest =
        awayFromEdge(table.transform.PointToLocal(ZelvorPlayerController::instance->transform.Position()));
    // Goes towards the middle of the land in steps of a twentieth until there is ground that can
    // be seen. If none is, the nearest point is returned with height 0; Near and TopAt look up the
    // height there themselves.
    for (float share = 1; share > 0; share -= 0.05f)
        if (const std::optional<Vector3> ground = table.GroundAt(nearest * share);
            ground && IsInSight(*ground))
            return *ground;
    return nearest;
}

bool FreePlace::IsInSight(Vector3 place) const {
    constexpr float Height = 0.5f;
    // Aims half a unit above the ground, so that the ground of the place itself doesn't hide it.
    const Vector3 eyes = Eyes(), there = table.transform.PointToWorld(place + Vector3::Up * Height);
    const Vector3 way = there - eyes, ahead = way.Normalized();
    // What a ray meets past its end hides nothing.
    const auto isBetween = [&](Vector3 from, const std::optional<Vector3>& met) {
        // The table gives the point that was met in local coordinates, but the length of the way
        // is one of the world.
        return met && Distance(table.transform.PointToWorld(*met), from) <= way.Length();
    };
    // Behind a high rim of the land, the way there comes in through its side, and meets only the way back.
    return !isBetween(there, table.GroundAlong(there, -ahead)) &&
           !isBetween(eyes, table.SurfaceAlong(eyes, ahead));
}

// The centre and the eight corners must be in view. For a foot, all nine are the same point.
bool FreePlace::IsShown(const Bounds& body) const {
    std::vector<Vector3> points{body.Centre()};
    for (const float x : {body.low.x, body.high.x})
        for (const float y : {body.low.y, body.high.y})
            for (const float z : {body.low.z, body.high.z})
                points.push_back({x, y, z});
    return std::ranges::all_of(points,
                               [&](Vector3 one) { return IsInView(table.transform.PointToWorld(one)); });
}
