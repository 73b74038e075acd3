#pragma once

#include <functional>
#include <string>

#include "game/foundation/settings/MatchSettings.h"
#include "game/world/map/MapRecords.h"

// The ways between the menu, the editor and a match on the map that is made there. Whoever is in the room
// comes along; only its master may call these.

/// Opens a map of this player in the editor. Nothing happens if it isn't there. From the menu others can
/// join, if the player has chosen that.
void EditOwnMap(const std::string& uid);
/// The same from the menu, in a room that others can join. With a password only those who know it can.
void EditOwnMapTogether(const std::string& uid, const std::string& password = "");
/// The same for one that isn't there yet. It is written only once the player is sure to go there, with others
/// or alone.
void EditNewMapTogether(const MapRecords::World& map, const std::string& password,
                        std::function<bool()> write);
/// At which its maker plays it from the editor.
MatchSettings::Difficulty DifficultyToTry(const MapRecords::World& map);
/// Why no match in the mode that it is made for can take place on it: the key of a text. Empty if one can.
std::string WhyUnplayable(const MapRecords::World& map);
/// Starts such a match.
void PlayOwnMap(const MapRecords::World& map);
/// The id of the map that is played, if this player may go from there to the editor; else empty.
std::string PlayedOwnMap();

/// The map on which a match was begun in the editor; empty for all other matches.
std::string TriedMap();
/// A guest has got the map from the editor's master, and will be taken to a match on it. Empty when that
/// session is over.
void NoteTriedMap(const std::string& uid);
/// From a match that can't be on this map, if it was begun in the editor, back to there. The reason is the
/// key of a text. False, and nothing happens, for other matches.
bool ReturnToEditor(const std::string& reason);
/// That reason, once.
std::string TakeRefusalOfMatch();
