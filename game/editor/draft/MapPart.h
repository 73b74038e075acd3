#pragma once

#include <string>
#include <vector>

#include "game/world/map/MapRecords.h"

// A part of a map's record is named by the keys and places that lead to it: "title",
// "gameplayParameters/respawnTime", "stages/0/Waves/waves/2". A "-" is the place behind the last one of a
// list.

/// What is there, as JSON text; empty when there is no such part.
std::string ReadPart(const MapRecords::World& map, const std::string& part);
/// Takes the value from JSON text; an empty one takes the part out of its list. Returns why it can't be, such
/// as that there is no such part; the record then stays as it is.
std::string WritePart(MapRecords::World& map, const std::string& part, const std::string& json);

/// A part, and what becomes of it.
struct PartChange {
    std::string part, json;

    bool operator==(const PartChange&) const = default;
};
using PartChanges = std::vector<PartChange>;

/// All of them, one after the other; or none, and why not.
std::string WriteParts(MapRecords::World& map, const PartChanges& changes);
/// What has to change for this part to be as in the other record, as small as it can be: of a wave, its
/// number of enemies. A list changes as a whole.
PartChanges SmallestChanges(const MapRecords::World& before, const MapRecords::World& after,
                            const std::string& part);
