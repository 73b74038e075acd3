#pragma once

#include "engine/rooms/RoomData.h"

/// Whom this player doesn't want to hear in this room, until it says otherwise: also in the next level, and
/// when they have left and come back.
class MutedPlayers {
public:
    static bool Contains(const RoomPlayer& player);
    static void Mute(const RoomPlayer& player, bool isMuted);
};
