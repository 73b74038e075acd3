#pragma once

#include <optional>
#include <vector>

#include "engine/maths/Colour.h"
#include "engine/maths/Random.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Bounds.h"
#include "game/match/waves/Wave.h"

class DungeonRoom;
class EnemyVolumeSpawner;

/// Joins rooms, door to door, below its object. All peers get the same ones from the same dice.
class DungeonGenerator : public Component {
public:
    static void Describe(ClassOf<DungeonGenerator>& it);

    /// Templates with a `DungeonRoom`. None of those between comes again before all have come, where they
    /// fit.
    Ref<SceneObject> firstRoom, lastRoom;
    std::vector<Ref<SceneObject>> middleRooms;
    /// One for each room. They stand in the scene, hidden, since they need views. The first room has no
    /// lairs, so its wave comes out of the second.
    std::vector<Ref<EnemyVolumeSpawner>> ambushes;
    /// A template with a `DungeonSeal`, for the exits of all rooms with lairs.
    Ref<SceneObject> seal;

    /// Throws when the rooms can't be joined without overlapping.
    void Generate(Random& chance);
    /// Gives this colour to all cool light in the rooms, and to the shafts in which it falls in.
    void WarmLights(Colour colour) const;
    /// One for each room; the last one again where they run out.
    void SetWaves(const std::vector<Wave>& waves) const;

    const std::vector<Ref<DungeonRoom>>& Rooms() const { return rooms; }
    /// The index of the room with that place in it; none outside.
    std::optional<int> FindRoom(Vector3 place) const;
    /// Around all floors.
    Bounds Extent() const { return extent; }

private:
    struct Step {
        Ref<DungeonRoom> room;
        Vector3 entrance;
        int turn = 0;

        Bounds Floor() const;
    };

    void LayAmbushes();
    /// Whether the plan could be completed; if not, it is as it was.
    bool Extend(std::vector<Step>& plan, Random& chance) const;

    std::vector<Ref<DungeonRoom>> rooms;
    Bounds extent;
};
