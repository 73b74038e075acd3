#pragma once

#include "game/world/map/MapRecords.h"

/// What a thing of a map is as a part of buildings, by the points at which it joins others.
struct PieceKind {
    static const PieceKind& Of(const MapRecords::WorldActor& thing);

    /// It has such points.
    bool isPiece = false;
    /// It stands along the edges of floors.
    bool isWall = false;
    /// It lies on the tops of walls. A deck is a floor or a roof.
    bool isRoof = false, isDeck = false;
    /// It has no foot, so what is at its sides can hold it: decks, beams, bridges and eaves.
    bool hangs = false;
};
