/*
 * Works out what part of a building a prop is from the flags and directions of its snap points,
 * once for each id, and hands out the kept result afterwards.
 */
#include "game/editor/things/PieceKind.h"

#include <map>
#include <string>

#include "engine/PerGame.h"
#include "game/editor/things/SnapPointController.h"
#include "game/world/map/MapObjects.h"

namespace {

PieceKind KindOf(const SceneObject& prop) {
    constexpr float Down = -0.9f;
    PieceKind kind;
    for (const Ref<SnapPointController>& point : prop.GetAllBelow<SnapPointController>()) {
        // Reads `isPiece` before it is set below: the first point may start `hangs`, later ones
        // can just end it.
        kind.hangs = (kind.hangs || !kind.isPiece) && !point->isDoor && !point->isFoot &&
                     point->transform.Forward().y > Down;
        kind.isPiece = true;
        kind.isWall |= point->isFoot;
        kind.isRoof |= point->isEave;
        kind.isDeck |= point->isEave || point->isEdge;
    }
    return kind;
}

}  // namespace

const PieceKind& PieceKind::Of(const MapRecords::WorldActor& thing) {
    // A land has hundreds of things of a few kinds.
    static PerGame<std::map<std::string, PieceKind>> known;
    static const PieceKind none;
    if (!thing.isAddressable)
        return none;
    // An id without a prop keeps its empty entry, so it isn't looked up again.
    const auto [found, isNew] = known->try_emplace(thing.AddressableId);
    if (const Ref<SceneObject> prop = isNew ? PropOfMaps(thing.AddressableId) : nullptr)
        found->second = KindOf(*prop);
    return found->second;
}
