#pragma once

#include "engine/rooms/RoomData.h"

// What the properties of a player say about the match: side, colour, minerals and scores. They travel with
// the player from room to room, so each match writes them anew.

/// With no scores yet, and without a side.
ValueTable FreshRecord();
/// What `properties` say of it. Empty for who has not been given a side yet.
ValueTable ReadRecord(const ValueTable& properties);
/// Takes all of it away.
ValueTable ForgottenRecord();
