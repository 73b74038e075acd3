#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"
#include "game/world/map/MapRecords.h"

class EditorActor;

/// A thing of the map, and the building in which it was when somebody last changed either. 0 is none yet.
struct BuildingPart {
    Ref<EditorActor> thing;
    int building = 0;
};

/// What keeps its places beside each other when the ground below changes: pieces that touch, with what stands
/// on or in them, and things of one group that touch. Each thing is in one building, many are alone in
/// theirs.
///
/// Parts stay in the building that they have. Only new ones join what they touch, and so join two buildings,
/// too: ground that moves one against another makes no house of them.
std::vector<std::vector<Ref<EditorActor>>> BuildingsOf(const std::vector<BuildingPart>& parts);

/// Not in the air or in a deep cellar, where the ground is so high.
bool StandsOnGround(const MapRecords::WorldActor& thing, float ground);

/// How high the ground was below all things of the map when somebody took some of them away. Those come back
/// as much higher as the ground has raised their building since; what hung in the air alone is as high as it
/// was.
class FormerGround {
public:
    /// None, with which all come back as high as they were.
    FormerGround() = default;
    static FormerGround OfNow();

    /// How much higher the thing with that id belongs now, so far beside its place.
    float RiseOf(int id, Vector3 beside = {}) const;

private:
    /// Where a building stands on the ground.
    using Feet = std::shared_ptr<const std::vector<Vector3>>;
    std::shared_ptr<const std::map<int, Feet>> feet;
};

/// 0 of none. The same ways down as up bring all back, so it is right between the middle two.
float Median(std::vector<float> numbers);
