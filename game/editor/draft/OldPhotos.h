#pragma once

#include "game/world/map/MapRecords.h"

// Saves that no player has asked for leave the photos of a map as they are. If the game ends before the next
// ones are taken, they are due when the map is opened again.

/// This version is saved with photos that show less than it has.
void NoteOldPhotos(const MapRecords::World& map);
bool HasOldPhotos(const MapRecords::World& map);
