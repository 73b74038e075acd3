#pragma once

#include "engine/rooms/RoomData.h"

// Who is who in a room. A player who has set the property "Pass" before entering, a secret text, is known
// again after leaving and coming back: the service keeps the pass to itself, and tells everybody the "Person"
// in its place. So nobody can claim to be another. Set later, neither counts.

inline constexpr const char* PassProperty = "Pass";
/// Only the service writes it, and only for who has been here before.
inline constexpr const char* PersonProperty = "Person";

/// The number under which this person first came into the room.
int PersonOf(const RoomPlayer& player);
