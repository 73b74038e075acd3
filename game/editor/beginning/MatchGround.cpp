/*
 * Rates places on a finished land by how uneven and how crowded they are, and by how far one has
 * to go to them. The constructor reads heights and holes, notes the scenery as taken, cuts the
 * land into square patches and opens the largest part that hangs together. PlaceNear then weighs
 * the open patches against the wanted place and notes its choice as taken. So the order of calls
 * matters: what is placed first gets the better room.
 */
#include "game/editor/beginning/MatchGround.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Quaternion.h"
#include "game/editor/PropBounds.h"
#include "game/world/map/MapFolder.h"

namespace {

constexpr float PatchWidth = 3;
/// A gate should not stand in a rock.
float RadiusOf(const MapRecords::WorldActor& prop) {
    constexpr float OfWhatHasNoModel = 2;
    const std::optional<Bounds> bounds = BoundsOfProp(prop);
    if (!bounds)
        return OfWhatHasNoModel;
    // Half the longer side on the ground: a size of 4 by 1 at scales 2 and 3 gives max(8, 3) / 2 =
    // 4.
    const Vector3 size = bounds->Size();
    return std::max(size.x * prop.Scale.x, size.z * prop.Scale.z) / 2;
}

}  // namespace

MatchGround::MatchGround(const MapRecords::World& map) : limits(map.terrain.Limits()) {
    const MapRecords::WorldTerrain& land = map.terrain;
    const auto read = [&](GroundSheet::Half half, const std::string& heights, const std::vector<int>& holes) {
        // Without a picture this half keeps the heights that the sheet began with; its holes are
        // set all the same.
        if (const auto picture = ReadMapPicture(map.UID, heights))
            ground.SetHeights(half, *picture, land.hasFineHeights);
        ground.SetHoles(half, holes);
    };
    read(GroundSheet::Left, land.heightMapFileNameL, land.holesIndexL);
    read(GroundSheet::Right, land.heightMapFileNameR, land.holesIndexR);
    for (const MapRecords::WorldActor& prop : map.standardActors)
        taken.push_back({prop.Position, RadiusOf(prop)});
    // Patches take their heights from the ground, so both halves must be read by now. Opening
    // needs the patches.
    FindPatches();
    OpenLargestPart();
}

Vector3 MatchGround::OnGround(Vector3 place) const {
    return {place.x, ground.MetresAt(place, limits), place.z};
}

void MatchGround::FindPatches() {
    // Rounded down: at limits.x = 100 there are 66 columns, and the last 2 m in the east belong to
    // no patch.
    columns = int(2 * limits.x / PatchWidth);
    const int rows = int(2 * limits.y / PatchWidth);
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            patches.push_back({OnGround({(float(column) + 0.5f) * PatchWidth - limits.x, 0,
                                         (float(row) + 0.5f) * PatchWidth - limits.y})});
}

void MatchGround::OpenLargestPart() {
    // Somewhat less than walkers can climb, for a way that is steep here may be steeper beside it.
    constexpr float Steepest = 0.8f;
    const auto isHole = [&](const Patch& patch) {
        // Shares count from the north-east corner. Both are divided by the width, so the second
        // passes 1 on a land that is longer than wide.
        return ground.IsHole(Vector2{limits.x - patch.middle.x, limits.y - patch.middle.z} / (2 * limits.x));
    };
    const auto isWay = [&](const Patch& from, const Patch& to) {
        // Neighbours may differ by less than 0.8 * 3 = 2.4 m in height.
        return std::abs(from.middle.y - to.middle.y) < Steepest * PatchWidth && !isHole(to);
    };
    std::vector<bool> isKnown(patches.size());
    std::vector<std::size_t> largest;
    for (std::size_t first = 0; first < patches.size(); ++first) {
        if (isKnown[first] || isHole(patches[first]))
            continue;
        isKnown[first] = true;
        std::vector<std::size_t> part{first};
        // The part is its own queue: patches found on the way are appended and visited later in
        // this loop.
        for (std::size_t done = 0; done < part.size(); ++done) {
            const std::size_t here = part[done], across = std::size_t(columns);
            const auto tryNext = [&](bool isThere, std::size_t next) {
                // isThere has to be asked first, since next may lie outside the patches at an
                // edge.
                if (isThere && !isKnown[next] && isWay(patches[here], patches[next])) {
                    isKnown[next] = true;
                    part.push_back(next);
                }
            };
            tryNext(here % across > 0, here - 1);
            tryNext(here % across < across - 1, here + 1);
            tryNext(here >= across, here - across);
            tryNext(here + across < patches.size(), here + across);
        }
        if (part.size() > largest.size())
            largest = std::move(part);
    }
    for (const std::size_t patch : largest)
        patches[patch].isOpen = true;
}

float MatchGround::FaultsAt(Vector3 place, float radius) const {
    constexpr float PerMetreUneven = 12, PerMetreNarrow = 6;
    const float edge = std::min(limits.x - std::abs(place.x), limits.y - std::abs(place.z));
    // The place must be on the ground already, as its own height counts. Narrow is the worst
    // single overlap, with the edge or with something taken, not their sum.
    float narrow = std::max(radius - edge, 0.0f), low = place.y, high = place.y;
    for (const Taken& one : taken)
        narrow = std::max(narrow, radius + one.radius - (one.middle - place).Flat().Length());
    for (int turn = 0; turn < 360; turn += 45) {
        const float height = OnGround(place + Quaternion::Euler(0, float(turn), 0) * Vector3{0, 0, radius}).y;
        low = std::min(low, height);
        high = std::max(high, height);
    }
    // With radius 7, something of radius 2 at 5 m overlaps by 4 m, which makes 24. If the ground
    // on the circle also differs by 1 m, that adds 12, so one would go up to 36 m for a perfect
    // place.
    return PerMetreUneven * (high - low) + PerMetreNarrow * narrow;
}

Vector3 MatchGround::PlaceNear(Vector3 wanted, float radius) {
    const auto patchOfWanted = std::ranges::min_element(
        patches, {}, [&](const Patch& patch) { return (patch.middle - wanted).Flat().Length(); });
    Vector3 best = OnGround(wanted);
    // The wanted place itself competes only if one can walk there. If no patch is open, it is
    // still what is returned.
    float fewest = patchOfWanted->isOpen ? FaultsAt(best, radius) : INFINITY;
    for (const Patch& patch : patches) {
        const float way = (patch.middle - wanted).Flat().Length();
        // Faults are not negative, so a patch whose way alone costs as much as the best so far
        // cannot win.
        if (!patch.isOpen || way >= fewest)
            continue;
        if (const float faults = way + FaultsAt(patch.middle, radius); faults < fewest) {
            fewest = faults;
            best = patch.middle;
        }
    }
    taken.push_back({best, radius});
    return best;
}
