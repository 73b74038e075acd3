/*
 * Moves a group of things with its leader, from taking them up to letting go. The constructor
 * notes how they stood, and `FindHeaps` then parts the others into those bound to the leader and
 * heaps that stand by themselves. Each move is worked out afresh from that start: `Around` gives a
 * member its fixed place beside the leader, and `Follow` then shifts the heaps to their height
 * above the ground. `AtRest`, `OutOfGround` and `MayBeDrawn` only reckon with places and move
 * nothing. `LetGo` ends it, and puts all back if one has left the land.
 */
#include "game/editor/things/Company.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <utility>

#include "engine/objects/Find.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/MovedThings.h"
#include "game/editor/things/PieceKind.h"
#include "game/editor/things/SnapPointController.h"
#include "game/foundation/sound/SoundManager.h"

namespace {

/// By how much the sides of a thing grow, when what it is turned against grows so.
Vector3 GrowthOfSides(Quaternion turn, Vector3 growth) {
    // Follows each side into the axes of the growth. With a growth of 2 along x alone, a thing
    // turned by 90 degrees about the upright axis grows 2 along its own z and 1 along its x; at 45
    // degrees both grow by about 1.58.
    const auto along = [&](Vector3 side) { return (turn * side).Scaled(growth).Length(); };
    return {along(Vector3::Right), along(Vector3::Up), along(Vector3::Forward)};
}

ThingGroup::Things AllOf(const ThingGroup& group) {
    return {group.begin(), group.end()};
}

/// It was there, and is no more.
bool HasLeftLand(const Ref<EditorActor>& thing) {
    // The record still has the place from before the carrying, and the transform the one in the
    // hand. What was beside the land already doesn't count.
    const MapTable& table = *WorldEditor::instance->table;
    return thing && thing->IsCarried() && table.IsOnLand(thing->Thing().actor.Position) &&
           !table.IsOnLand(table.transform.PointToLocal(thing->transform.Position()));
}

/// How far somebody has lifted it above what it would come to rest on, or sunk it; none beside the land.
std::optional<float> LiftOf(const MapRecords::WorldActor& thing, bool sinks) {
    const std::optional<Foothold> foothold = Foothold::Below(thing, sinks);
    return foothold ? std::optional(foothold->LiftOf(thing.Position.y)) : std::nullopt;
}

float Underside(const MapRecords::WorldActor& thing) {
    return thing.Position.y - FeetOf(thing);
}

/// By how much it is higher once it stands there.
float RiseOnto(Vector3 surface, MapRecords::WorldActor thing) {
    // Puts the copy onto the surface and compares heights: a thing at 5 that would stand at 7
    // gives 2. Below 0 it has to come down.
    const float height = std::exchange(thing.Position, surface).y;
    return StandingPlace(thing).y - height;
}

/// The height of walls on both sides of its middle, across which a floor or a roof comes to rest that is let
/// go of there, or a little too deep.
std::optional<float> TopOfWallsBelow(const MapRecords::WorldActor& deck, float hand) {
    constexpr float Beside = 0.3f, Level = 0.1f, Opposite = -0.5f, Loose = 2;
    if (!PieceKind::Of(deck).isDeck)
        return {};
    const Bounds body = BoundsOfProp(deck).value_or(Bounds());
    const Quaternion back = Quaternion::Euler(deck.Rotation).Inverse();
    // As seen from the middle.
    std::vector<Vector3> tops;
    std::optional<float> rest;
    for (const Ref<SnapPointController>& point : FindAll<SnapPointController>()) {
        const Ref<EditorActor> wall = point->object.GetAbove<EditorActor>();
        if (!point->isTop || !wall || wall->IsCarried())
            continue;
        // From the middle of the deck to the top of the wall, in the deck's own axes, so that a
        // turned deck is measured along its sides.
        const Vector3 top = WorldEditor::instance->table->transform.PointToLocal(point->transform.Position()),
                      way = back * (top - deck.Position) - body.Centre().Scaled(deck.Scale),
                      half = body.Size().Scaled(deck.Scale) * 0.5f;
        if (top.y > hand + Loose || std::abs(way.x) > half.x + Beside || std::abs(way.z) > half.z + Beside)
            continue;
        // Two tops count when they are about level and on opposite sides: at x = -2 and x = 2 the
        // product is -4, but at a corner, with (2, 0) and (0, 2), it is 0. One wall alone holds
        // nothing. Of several such pairs the highest top wins.
        for (const Vector3 other : tops)
            if (std::abs(other.y - way.y) < Level && Dot(other.Flat(), way.Flat()) < Opposite)
                rest = std::max(rest.value_or(top.y), top.y);
        tops.push_back(way);
    }
    return rest;
}

/// How a thing stood when it was taken.
struct Footing {
    explicit Footing(const EditorActor& thing)
        : reach(thing.Reach()),
          isPiece(IsPiece(thing.Thing().actor)),
          isZone(thing.IsZone()),
          stands(IsStanding(LiftOf(thing.ThingAsSeen().actor, false).value_or(0))) {}

    /// In metres of the played world. Even a thin floor lifts what stands on it further.
    static constexpr float Sunk = 1, Lifted = 0.1f;
    static bool IsStanding(float lift) { return lift > -Sunk && lift < Lifted; }

    Bounds reach;
    bool isPiece, isZone, stands;

    /// One stands on the other, or they were joined.
    bool IsBoundTo(const Footing& other) const {
        constexpr float Gap = 0.002f;
        // Two things that both stand on the ground stay apart even when they touch, unless both
        // are pieces. So neighbours each follow the ground below them, while a wall and its floor
        // remain one.
        if (isZone || other.isZone || (stands && other.stands && !(isPiece && other.isPiece)))
            return false;
        return std::ranges::all_of(std::initializer_list{&Vector3::x, &Vector3::y, &Vector3::z},
                                   [&](auto side) {
                                       return reach.low.*side <= other.reach.high.*side + Gap &&
                                              other.reach.low.*side <= reach.high.*side + Gap;
                                   });
    }
};

}  // namespace

Company::Company(const Ref<EditorActor>& leader, Rising rising)
    : before(AllOf(leader->Group())), leader(leader), rising(rising), start(Place::Of(leader->transform)) {
    // Without the leader nobody else is taken either, and later moves change nothing.
    if (!leader->BeginCarry())
        return;
    const Quaternion back = start.rotation.Inverse();
    for (const Ref<EditorActor>& one : leader->Group())
        if (one != leader && one->BeginCarry()) {
            // Kept in the leader's axes but in full size; `Around` applies only the growth since
            // the start.
            const Place place = Place::Of(one->transform);
            others.push_back(
                {one, {back * (place.position - start.position), back * place.rotation, place.scale}});
        }
    // Has to wait until `others` is complete: heaps, bound ones and the foot are kept as indexes
    // into it, so it may not be reordered or shortened later.
    FindHeaps();
}

void Company::FindHeaps() {
    std::vector<Footing> footings;
    for (const Member& member : others)
        footings.emplace_back(*member.thing);
    std::vector<std::size_t> apart(others.size());
    std::iota(apart.begin(), apart.end(), 0);
    // Takes out all that are bound to each other, from one to the next.
    const auto takeHeap = [&](std::vector<Footing> edge) {
        std::vector<std::size_t> heap;
        while (!edge.empty()) {
            // A copy, because the entry is removed at once and `edge` grows while it is still
            // compared.
            const Footing one = edge.back();
            edge.pop_back();
            std::erase_if(apart, [&](std::size_t other) {
                if (!one.IsBoundTo(footings[other]))
                    return false;
                edge.push_back(footings[other]);
                heap.push_back(other);
                return true;
            });
        }
        return heap;
    };
    // Comes first, so that what is bound to the leader is out of `apart` before heaps are made of
    // the rest. It is needed without gravity too, since it finds the foot and its lift.
    BindToLeader(takeHeap({Footing(*leader)}));
    if (!EditorOptions::instance->Now().usesGravity)
        return;
    while (!apart.empty()) {
        const std::size_t first = apart.front();
        // Taken out before the search, which would otherwise compare it with itself.
        apart.erase(apart.begin());
        std::vector<std::size_t> heap = takeHeap({footings[first]});
        heap.push_back(first);
        std::ranges::sort(heap, {},
                          [&](std::size_t one) { return Underside(others[one].thing->ThingAsSeen().actor); });
        const MapRecords::WorldActor foot = others[heap.front()].thing->ThingAsSeen().actor;
        const std::optional<float> lift = LiftOf(foot, false);
        // Beside the land there is no height to keep, so these get no heap and simply hold their
        // places around the leader.
        if (!lift)
            continue;
        // What is sunk into a slope shows on its lower side, and so deep in level ground it would vanish.
        const bool sinks = *lift < -Footing::Sunk || (*lift <= 0 && SinksIntoSlopes(foot));
        heaps.push_back({std::move(heap), sinks ? *LiftOf(foot, true) : *lift, sinks});
    }
}

void Company::BindToLeader(const std::vector<std::size_t>& members) {
    // Of pieces side by side it is the leader.
    constexpr float Lower = 0.05f;
    // A piece has to be more than 0.05 lower to become the foot. With the leader's underside at 2,
    // one at 1.97 doesn't, but one at 1.5 does.
    float lowest = Underside(leader->ThingAsSeen().actor) - Lower;
    for (const std::size_t one : members) {
        const MapRecords::WorldActor thing = others[one].thing->ThingAsSeen().actor;
        // A lift of -0.3 is kept as a depth of 0.3; one that stood higher, or beside the land, has
        // 0.
        bound.push_back({one, std::max(-LiftOf(thing, SinksIntoSlopes(thing)).value_or(0), 0.0f)});
        if (const float underside = Underside(thing); underside < lowest) {
            lowest = underside;
            foot = one;
        }
    }
    // Last, because the lift is that of the foot which the loop has just chosen.
    startLift = LiftOfFoot(start);
}

Company::Place Company::AtRest(Place place) const {
    const MapTable& table = *WorldEditor::instance->table;
    const MapRecords::WorldActor lowest = FootAt(place);
    // As seen from the hand: what is bound to it may hang below the surface.
    const float hand = table.transform.PointToLocal(place.position).y;
    const float from = std::max(hand, lowest.Position.y);
    std::optional<Vector3> surface = table.SurfaceBelow({lowest.Position.x, from, lowest.Position.z});
    if (!surface)
        return place;
    surface->y = std::max(surface->y, TopOfWallsBelow(lowest, from).value_or(surface->y));
    // Starts with what the lowest one needs, and the others can only raise it. If that one would
    // fall by 1, but another, which was 0.3 deep, reaches the ground after 0.5, then all fall by
    // 0.8: max(-1, -0.5 - 0.3).
    float rise = RiseOnto(*surface, lowest);
    for (const auto& [member, depth] : bound) {
        const Ref<EditorActor>& thing = others[member].thing;
        if (!thing || !thing->IsCarried())
            continue;
        const MapRecords::WorldActor there = thing->ThingAt(Around(place, others[member])).actor;
        if (const std::optional<Vector3> ground = table.GroundAt(there.Position))
            rise = std::max(rise, RiseOnto(*ground, there) - depth);
    }
    place.position += table.transform.VectorToWorld(Vector3::Up * rise);
    return place;
}

Company::Place Company::OutOfGround(Place place) const {
    const MapTable& table = *WorldEditor::instance->table;
    const MapRecords::WorldActor lowest = FootAt(place);
    if (const std::optional<Vector3> ground = table.GroundAt(lowest.Position))
        place.position +=
            table.transform.VectorToWorld(Vector3::Up * std::max(RiseOnto(*ground, lowest), 0.0f));
    return place;
}

bool Company::MayBeDrawn(const Place& from, const Place& to) const {
    // What its maker has sunk or lifted may join others there.
    return (!MayStandThere(leader->ThingAt(from).actor) || MayStandThere(leader->ThingAt(to).actor)) &&
           (!foot || !MayStandThere(FootAt(from), true) || MayStandThere(FootAt(to), true));
}

void Company::TakeLeaderTo(const Place& place) {
    // One that is locked stays, with all that it would take along.
    if (leader && leader->IsCarried())
        leader->transform.SetLocalPlace(place.position, place.rotation, place.scale);
}

void Company::MoveTo(const Place& place) {
    TakeLeaderTo(place);
    Follow(place);
}

Company::Place Company::Around(const Place& place, const Member& member) const {
    // Growth is counted from the start, so no scale there may be 0. With a leader twice as large,
    // what was 3 beside it is 6 beside it. The limits hold back a member's size, not its distance.
    // The member's thing has to exist, which callers check.
    const Vector3 growth{place.scale.x / start.scale.x, place.scale.y / start.scale.y,
                         place.scale.z / start.scale.z};
    const Place& from = member.place;
    return {place.position + place.rotation * from.position.Scaled(growth), place.rotation * from.rotation,
            member.thing->WithinLimits(from.scale.Scaled(GrowthOfSides(from.rotation, growth)))};
}

void Company::Follow(const Place& place) {
    // The lift matters to heaps alone, so without them the search for a foothold is spared.
    Follow(place, heaps.empty() ? startLift : LiftOfFoot(place));
}

void Company::Follow(const Place& place, float leaderLift) {
    // First all go to their fixed places around the leader; the heights of the heaps are then
    // corrected from there.
    for (const Member& member : others)
        if (member.thing && member.thing->IsCarried()) {
            const auto [position, rotation, scale] = Around(place, member);
            member.thing->transform.SetLocalPlace(position, rotation, scale);
        }
    const float growth = place.scale.y / start.scale.y;
    for (const Heap& heap : heaps) {
        const Ref<EditorActor>& lowest = others[heap.members.front()].thing;
        if (!lowest || !lowest->IsCarried())
            continue;
        const MapRecords::WorldActor now = lowest->ThingAsSeen().actor;
        const std::optional<Foothold> foothold = Foothold::Below(now, heap.sinks);
        if (!foothold)
            continue;
        // In the air they keep their places around the leader, and on the ground they stay there.
        const float lift = heap.lift * growth + RiseTo(leaderLift, heap.lift > 0 ? growth : 1);
        const Vector3 way = WorldEditor::instance->table->transform.VectorToWorld(
            Vector3::Up * (foothold->inSlope + lift - now.Position.y));
        // The whole heap is shifted by what its lowest one needs, so its parts keep their places
        // on each other.
        for (const std::size_t one : heap.members)
            if (const Ref<EditorActor>& thing = others[one].thing; thing && thing->IsCarried())
                thing->transform.SetPosition(thing->transform.Position() + way);
    }
}

MapRecords::WorldActor Company::FootAt(const Place& place) const {
    // When the foot is gone or no longer carried, the leader takes its part.
    const Ref<EditorActor> thing = foot ? others[*foot].thing : nullptr;
    return thing && thing->IsCarried() ? thing->ThingAt(Around(place, others[*foot])).actor
                                       : leader->ThingAt(place).actor;
}

float Company::LiftOfFoot(const Place& place) const {
    if (!leader)
        return startLift;
    const MapRecords::WorldActor there = FootAt(place);
    // Without a foothold the lift counts as unchanged, so a leader beside the land doesn't raise
    // or lower the heaps.
    return LiftOf(there, SinksIntoSlopes(there)).value_or(startLift);
}

float Company::RiseTo(float lift, float growth) const {
    const float usual = startLift * growth;
    // From a usual lift of -0.5 up to 0, `Together` raises the others by 0.5 and `Alone` by 0; at
    // 0.3 `Alone` gives 0.3, and at -0.8 it gives -0.3. The clamp needs its lower end below 0,
    // hence the check.
    return lift - (rising == Rising::Alone && usual < 0 ? std::clamp(lift, usual, 0.0f) : usual);
}

float Company::RiseWhenSized(Vector3 scale) const {
    const float above = Underside(leader->ThingAt(start).actor) - Underside(FootAt(start));
    // A leader 3 above the foot is 1.5 higher at one and a half times its size; one that is the
    // foot itself gives 0.
    return above * (scale.y / start.scale.y - 1);
}

Vector3 Company::MiddleOfFeet() const {
    const Transform& table = WorldEditor::instance->table->transform;
    Vector3 sum;
    float pieces = 0;
    const auto count = [&](const EditorActor& thing, Vector3 position) {
        if (!IsPiece(thing.Thing().actor))
            return;
        sum += position;
        ++pieces;
    };
    count(*leader, start.position);
    // Uses the places at the start, not those of now, so that the middle doesn't wander while the
    // size is changed again and again.
    for (const Bound& one : bound)
        if (const Ref<EditorActor>& thing = others[one.member].thing; thing && thing->IsCarried())
            count(*thing, Around(start, others[one.member]).position);
    Vector3 middle = table.PointToLocal(pieces > 0 ? sum / pieces : start.position);
    // The height is that of the lowest underside, so that growing goes upwards from there.
    middle.y = Underside(FootAt(start));
    return table.PointToWorld(middle);
}

void Company::Resize(Vector3 scale) {
    const Vector3 middle = MiddleOfFeet();
    const Vector3 growth{scale.x / start.scale.x, scale.y / start.scale.y, scale.z / start.scale.z};
    const Vector3 arm = start.rotation.Inverse() * (start.position - middle);
    // The middle stays where it is: a leader 3 beside it is 6 beside it at twice the size.
    const Place place{middle + start.rotation * arm.Scaled(growth), start.rotation, scale};
    TakeLeaderTo(place);
    // The foot's underside keeps its height, so its lift is still the one from the start.
    Follow(place, startLift);
}

bool Company::LeavesLand() const {
    return HasLeftLand(leader) || std::ranges::any_of(others, HasLeftLand, &Member::thing);
}

void Company::LetGo(bool stays) {
    // Asked before anything is put down, since `LeavesLand` looks only at what is still carried.
    const bool fits = !stays || !LeavesLand();
    if (!fits)
        SoundManager::instance->NotValid();
    MovedThings moved;
    if (leader)
        moved.PutDown(leader, stays && fits);
    for (const auto& [thing, from] : others)
        if (thing)
            moved.PutDown(thing, stays && fits);
    // What stood on them comes down only if they really stay elsewhere; `Note` follows once
    // everything has gone through `moved`.
    if (stays && fits)
        before.ComeDown(moved);
    moved.Note();
}
