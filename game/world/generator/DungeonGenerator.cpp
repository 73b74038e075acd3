/*
 * Plans a chain of rooms by trying and going back, and creates them once the plan is complete.
 * Step holds a template with the place and turn it would get, so nothing enters the scene while
 * Extend searches. Rooms and ambushes then go by the same index, which LayAmbushes uses to tie
 * triggers, lairs and seals together. WarmLights and SetWaves change what is laid out, so Generate
 * has to come first.
 */
#include "game/world/generator/DungeonGenerator.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/objects/Create.h"
#include "engine/scenery/Lamp.h"
#include "engine/scenery/Model.h"
#include "game/match/volumes/EndVolumeController.h"
#include "game/units/aliens/EnemyVolumeSpawner.h"
#include "game/world/generator/DungeonRoom.h"
#include "game/world/generator/DungeonSeal.h"

namespace {

// Replaces the alpha of the colour given to WarmLights.
constexpr float ShaftStrength = 0.42f;

// Heights don't count. Rooms joined at a door touch, and Shared lets that pass: two floors 20 deep
// in a row have their centres 20 apart, which isn't below 20 - 0.1.
bool FloorsOverlap(const Bounds& a, const Bounds& b) {
    constexpr float Shared = 0.1f;
    const Vector3 gap = a.Centre() - b.Centre(), both = (a.Size() + b.Size()) / 2;
    return std::abs(gap.x) < both.x - Shared && std::abs(gap.z) < both.z - Shared;
}

}  // namespace

void DungeonGenerator::Describe(ClassOf<DungeonGenerator>& it) {
    it.Field("firstRoom", &DungeonGenerator::firstRoom);
    it.Field("lastRoom", &DungeonGenerator::lastRoom);
    it.Field("middleRooms", &DungeonGenerator::middleRooms);
    it.Field("ambushes", &DungeonGenerator::ambushes);
    it.Field("seal", &DungeonGenerator::seal);
}

// Joins two opposite corners, since after a turn neither needs to be the lower one on both axes.
// The box fits the floor exactly only for quarter turns.
Bounds DungeonGenerator::Step::Floor() const {
    const Quaternion rotation = Quaternion::Euler(0, float(turn), 0);
    const Vector3 near = entrance + rotation * Vector3{-room->floor.x / 2, 0, 0};
    const Vector3 far = entrance + rotation * Vector3{room->floor.x / 2, 0, room->floor.y};
    return Bounds{near, near}.Joined({far, far});
}

void DungeonGenerator::Generate(Random& chance) {
    std::vector<Step> plan{{firstRoom->Get<DungeonRoom>()}};
    // Throws before any room is created, so a failure leaves the scene as it was.
    if (!Extend(plan, chance))
        throw std::runtime_error("The rooms of the dungeon overlap however they are joined.");
    extent = plan.front().Floor();
    for (const Step& step : plan) {
        rooms.push_back(
            Create(step.room, {object, step.entrance, Quaternion::Euler(0, float(step.turn), 0)}));
        extent = extent.Joined(step.Floor());
    }
    LayAmbushes();
}

// Measures in the room's own axes and ignores height. Edges count as inside, so a place in the
// doorway belongs to the earlier room.
std::optional<int> DungeonGenerator::FindRoom(Vector3 place) const {
    const auto found = std::ranges::find_if(rooms, [&](const Ref<DungeonRoom>& room) {
        const Vector3 inside = room->transform.PointToLocal(place);
        return std::abs(inside.x) <= room->floor.x / 2 && inside.z >= 0 && inside.z <= room->floor.y;
    });
    return found == rooms.end() ? std::nullopt : std::optional(int(found - rooms.begin()));
}

void DungeonGenerator::LayAmbushes() {
    constexpr float Lull = 30;
    for (std::size_t i = 0; i < ambushes.size(); ++i) {
        const bool hasLairs = !rooms[i]->spawnPoints.empty();
        ambushes[i]->colliderTransform = rooms[i]->trigger;
        // A room without lairs borrows those of the room behind it, so the last room must have
        // some of its own.
        ambushes[i]->spawnPoints = rooms[hasLairs ? i : i + 1]->spawnPoints;
        ambushes[i]->comesAgainAfter = Lull;
        // No seal here for borrowed lairs: it would stand between the players and the wave that
        // comes from behind that exit.
        if (!hasLairs || !rooms[i]->exit)
            continue;
        const Ref<DungeonSeal> closed = Create(seal, {rooms[i]->exit})->Get<DungeonSeal>();
        closed->ambush = ambushes[i];
        if (i + 1 < ambushes.size())
            closed->next = ambushes[i + 1];
        closed->end = rooms[i]->object.GetBelow<EndVolumeController>();
    }
}

bool DungeonGenerator::Extend(std::vector<Step>& plan, Random& chance) const {
    if (plan.size() >= ambushes.size())
        return true;
    std::vector<Ref<SceneObject>> candidates =
        plan.size() + 1 == ambushes.size() ? std::vector{lastRoom} : middleRooms;
    // Peers stay alike only if they draw equally often, and dead ends draw too.
    chance.Shuffle(candidates);
    // Tries the least used rooms first, and the one just left later than its equals; the stable
    // sort keeps the shuffled order among ties. After A and B, the order of A, B, C is C (0), A
    // (1), B (1 + 1).
    std::ranges::stable_sort(candidates, {}, [&](const Ref<SceneObject>& candidate) {
        const Ref<DungeonRoom> room = candidate->Get<DungeonRoom>();
        return std::ranges::count(plan, room, &Step::room) + (room == plan.back().room);
    });

    const Step last = plan.back();
    const Transform& exit = last.room->exit->transform;
    const Vector3 door = last.entrance + Quaternion::Euler(0, float(last.turn), 0) * exit.LocalPosition();
    // Rounds to quarters, so that small errors of the rotation don't add up along the chain. An
    // exit at 270 in a room turned by 180 gives 450, stored as 90.
    const int turn = last.turn + 90 * int(std::lround(exit.LocalRotation().ToEuler().y / 90));
    for (const Ref<SceneObject>& candidate : candidates) {
        const Step next{candidate->Get<DungeonRoom>(), door, turn % 360};
        if (std::ranges::any_of(plan,
                                [&](const Step& step) { return FloorsOverlap(step.Floor(), next.Floor()); }))
            continue;
        plan.push_back(next);
        if (Extend(plan, chance))
            return true;
        // Takes back the room whose continuations all failed, so the next candidate starts from
        // the same plan.
        plan.pop_back();
    }
    return false;
}

void DungeonGenerator::WarmLights(Colour colour) const {
    // A light of 0.5, 0.8, 1 is cool; a green one of 0.2, 1, 0.5 isn't, as 0.5 is below 0.9. Lamps
    // that were given a warm colour are passed over in a later call.
    const auto isCool = [](Colour light) { return light.b > light.r && light.b > 0.9f * light.g; };
    for (const Ref<DungeonRoom>& room : rooms) {
        for (const Ref<Lamp>& lamp : room->object.GetAllBelow<Lamp>())
            if (isCool(lamp->colour))
                lamp->colour = colour;
        for (const Ref<Model>& shaft : room->object.GetAllBelow<Model>())
            if (shaft->name.name == "wreck_shafts")
                shaft->values.Set("colour", Colour{colour.r, colour.g, colour.b, ShaftStrength});
    }
}

void DungeonGenerator::SetWaves(const std::vector<Wave>& waves) const {
    // Without waves the ambushes aren't touched, nor switched on. With three waves, ambushes 0 to
    // 2 get their own and the rest the third.
    for (std::size_t i = 0; i < ambushes.size() && !waves.empty(); ++i) {
        ambushes[i]->waves = {waves[std::min(i, waves.size() - 1)]};
        ambushes[i]->object.SetActive(true);
    }
}
