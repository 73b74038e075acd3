/*
 * Builds a ground sheet from what a map's record names: two halves, each with heights, weights and
 * holes. A picture that is refused is skipped, so the sheet keeps for it what it was constructed
 * with, and the rest still loads. The other sizes go into a sheet that exists already, and a
 * failure there is logged and goes no further.
 */
#include "game/editor/ground/SavedGround.h"

#include "engine/log/Log.h"
#include "game/world/map/MapFolder.h"

namespace {

std::shared_ptr<const Image> PictureOrNone(const std::string& uid, const std::string& name) {
    try {
        return ReadMapPicture(uid, name);
    } catch (const MapRefused&) {
        return nullptr;
    }
}

}  // namespace

int SizeOfLand(const MapRecords::WorldTerrain& terrain) {
    // A size outside 1 to 5 counts as 1, so that a record with 0 or 9 still gives a sheet.
    return terrain.size >= 1 && terrain.size <= 5 ? terrain.size : 1;
}

GroundSheet ReadGround(const MapRecords::World& map) {
    const MapRecords::WorldTerrain& record = map.terrain;
    GroundSheet sheet(SizeOfLand(record));
    for (const GroundSheet::Half half : {GroundSheet::Left, GroundSheet::Right}) {
        const bool isLeft = half == GroundSheet::Left;
        if (const auto picture =
                PictureOrNone(map.UID, isLeft ? record.heightMapFileNameL : record.heightMapFileNameR))
            sheet.SetHeights(half, *picture, record.hasFineHeights);
        if (const auto picture =
                PictureOrNone(map.UID, isLeft ? record.splatMapFileNameL : record.splatMapFileNameR))
            sheet.SetWeights(half, *picture);
        sheet.SetHoles(half, isLeft ? record.holesIndexL : record.holesIndexR);
    }
    return sheet;
}

void ReadOtherSizes(GroundSheet& sheet, const std::string& uid) {
    constexpr std::size_t MostBytes = 16 << 20;
    try {
        if (const auto bytes = ReadMapFile(uid, OtherSizes::Ground, MostBytes))
            sheet.SetOtherSizes(*bytes);
    } catch (const std::exception& error) {
        LogWarning(std::string("The land's other sizes are forgotten: ") + error.what());
    }
}
