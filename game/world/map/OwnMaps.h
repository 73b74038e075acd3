#pragma once

#include <string>

// Of the maps that were made here, for `MapFolder.h`, which lists them. A mark in the folder of each says so,
// and tells which of them came later. No copy from elsewhere can bring one.

inline constexpr const char* OwnMapMark = "made-here";
/// In the folder of a copy that the master of an editor has handed over.
inline constexpr const char* HandedOverMark = "handed-over";
/// In the folder of a copy that came for a room, while its player hasn't chosen that map. See
/// `MapsOfRooms.h`.
inline constexpr const char* ForRoomMark = "came-for-a-room";

/// Of the folder of a copy that lies beside another. No id has a point in it.
inline constexpr const char* BesideEnding = ".other";

/// What stands in its mark. From then on it counts as made here.
std::string MarkOfOwnMap(const std::string& uid);
void ForgetOwnMap(const std::string& uid);
