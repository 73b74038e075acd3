#pragma once

#include <functional>
#include <string>
#include <vector>

// A room names its map, and whoever is in it gets that unasked. Such copies have a mark (`ForRoomMark`) until
// their player chooses the map. Of all of them only so much stays that no room can fill a disk.

/// Its player has chosen it, so it stays.
void KeepMapOfRoom(const std::string& uid);
/// The folders that are to go, since newer ones take all the room; work for a side task. It leaves out the
/// maps with these ids.
std::function<std::vector<std::string>()> SearchForOldMapsOfRooms(const std::vector<std::string>& kept);
