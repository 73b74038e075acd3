#include "game/editor/things/Company.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/MovedThings.h"
#include "game/editor/things/SnapPointController.h"
#include "game/foundation/sound/SoundManager.h"

namespace {

/// By how much the sides of a thing grow, when what it is turned against grows so.
Vector3 GrowthOfSides(Quaternion turn, Vector3 growth) {
    const auto along = [&](Vector3 side) { return (turn * side).Scaled(growth).Length(); };
    return {along(Vector3::Right), along(Vector3::Up), along(Vector3::Forward)};
}

ThingGroup::Things AllOf(const ThingGroup& group) {
    return {group.begin(), group.end()};
}

/// It was there, and is no more.
bool HasLeftLand(const Ref<EditorActor>& thing) {
    const MapTable& table = *WorldEditor::instance->table;
    return thing && thing->IsCarried() && table.IsOnLand(thing->Thing().actor.Position) &&
           !table.IsOnLand(table.transform.PointToLocal(thing->transform.Position()));
}

/// How far somebody has lifted it above what it would come to rest on, or sunk it; none beside the land.
std::optional<float> LiftOf(const MapRecords::WorldActor& thing, bool sinks) {
    const std::optional<Foothold> foothold = Foothold::Below(thing, sinks);
    return foothold ? std::optional(foothold->LiftOf(thing.Position.y)) : std::nullopt;
}

/// How a thing stood when it was taken.
struct Footing {
    explicit Footing(const EditorActor& thing)
        : reach(thing.Reach()),
          isPiece(thing.object.GetBelow<SnapPointController>()),
          isZone(thing.IsZone()),
          stands(std::abs(LiftOf(thing.ThingAsSeen().actor, false).value_or(0)) < Sunk) {}

    /// In metres of the played world.
    static constexpr float Sunk = 1;

    Bounds reach;
    bool isPiece, isZone, stands;

    /// One stands on the other, or they were joined.
    bool IsBoundTo(const Footing& other) const {
        constexpr float Gap = 0.002f;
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
    if (!leader->BeginCarry())
        return;
    const Quaternion back = start.rotation.Inverse();
    for (const Ref<EditorActor>& one : leader->Group())
        if (one != leader && one->BeginCarry()) {
            const Place place = Place::Of(one->transform);
            others.push_back(
                {one, {back * (place.position - start.position), back * place.rotation, place.scale}});
        }
    if (EditorOptions::instance->Now().usesGravity)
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
    takeHeap({Footing(*leader)});
    startLift = LiftOfLeader(start);
    while (!apart.empty()) {
        const std::size_t first = apart.front();
        apart.erase(apart.begin());
        std::vector<std::size_t> heap = takeHeap({footings[first]});
        heap.push_back(first);
        std::ranges::sort(heap, {},
                          [&](std::size_t one) { return others[one].thing->transform.Position().y; });
        const MapRecords::WorldActor foot = others[heap.front()].thing->ThingAsSeen().actor;
        const std::optional<float> lift = LiftOf(foot, false);
        if (!lift)
            continue;
        // What is sunk into a slope shows on its lower side, and so deep in level ground it would vanish.
        const bool sinks = *lift < -Footing::Sunk || (*lift <= 0 && IsPiece(foot));
        heaps.push_back({std::move(heap), sinks ? *LiftOf(foot, true) : *lift, sinks});
    }
}

void Company::MoveTo(const Place& place) {
    // One that is locked stays, with all that it would take along.
    if (leader && leader->IsCarried())
        leader->transform.SetLocalPlace(place.position, place.rotation, place.scale);
    Follow(place);
}

void Company::Follow(const Place& place) {
    const Vector3 growth{place.scale.x / start.scale.x, place.scale.y / start.scale.y,
                         place.scale.z / start.scale.z};
    for (const auto& [thing, from] : others)
        if (thing && thing->IsCarried())
            thing->transform.SetLocalPlace(place.position + place.rotation * from.position.Scaled(growth),
                                           place.rotation * from.rotation,
                                           from.scale.Scaled(GrowthOfSides(from.rotation, growth)));
    if (heaps.empty())
        return;
    const float leaderLift = LiftOfLeader(place);
    for (const Heap& heap : heaps) {
        const Ref<EditorActor>& foot = others[heap.members.front()].thing;
        if (!foot || !foot->IsCarried())
            continue;
        const MapRecords::WorldActor now = foot->ThingAsSeen().actor;
        const std::optional<Foothold> foothold = Foothold::Below(now, heap.sinks);
        if (!foothold)
            continue;
        // In the air they keep their places around the leader, and on the ground they stay there.
        const float lift = heap.lift * growth.y + RiseTo(leaderLift, heap.lift > 0 ? growth.y : 1);
        const Vector3 way = WorldEditor::instance->table->transform.VectorToWorld(
            Vector3::Up * (foothold->inSlope + lift - now.Position.y));
        for (const std::size_t one : heap.members)
            if (const Ref<EditorActor>& thing = others[one].thing; thing && thing->IsCarried())
                thing->transform.SetPosition(thing->transform.Position() + way);
    }
}

float Company::LiftOfLeader(const Place& place) const {
    if (!leader)
        return startLift;
    const MapRecords::WorldActor there = leader->ThingAt(place).actor;
    return LiftOf(there, IsPiece(there)).value_or(startLift);
}

float Company::RiseTo(float lift, float growth) const {
    const float usual = startLift * growth;
    return lift - (rising == Rising::Alone && usual < 0 ? std::clamp(lift, usual, 0.0f) : usual);
}

void Company::Resize(Vector3 scale) {
    MapRecords::WorldActor wanted = leader->Thing().actor;
    const float feet = FeetOf(wanted);
    wanted.Scale = scale;
    const Vector3 up = Vector3::Up * (FeetOf(wanted) - feet);
    MoveTo(
        {start.position + WorldEditor::instance->table->transform.VectorToWorld(up), start.rotation, scale});
}

bool Company::LeavesLand() const {
    return HasLeftLand(leader) || std::ranges::any_of(others, HasLeftLand, &Member::thing);
}

void Company::LetGo(bool stays) {
    const bool fits = !stays || !LeavesLand();
    if (!fits)
        SoundManager::instance->NotValid();
    MovedThings moved;
    if (leader)
        moved.PutDown(leader, stays && fits);
    for (const auto& [thing, from] : others)
        if (thing)
            moved.PutDown(thing, stays && fits);
    if (stays && fits)
        before.ComeDown(moved);
    moved.Note();
}
