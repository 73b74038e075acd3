#pragma once

#include <string>

#include "game/foundation/settings/GameModes.h"
#include "game/foundation/settings/MatchSettings.h"
#include "game/multiplayer/replication/PropertyKey.h"

// Every property that rooms, players and bots have, each spelled once:
//
//     const int team = PlayerKeys::Team.Of(player).value_or(0);
//     network->Client().SetRoomProperties({RoomKeys::Timer.Is(300), RoomKeys::BotCount.IsGone()});

namespace RoomKeys {

// ---- What the list of rooms shows

inline constexpr RoomKey<std::string> Level = "l";
/// The mode as the list names it.
inline constexpr RoomKey<std::string> Mode = "t";
/// Of the room's master.
inline constexpr RoomKey<std::string> PlayerName = "PlayerName";
inline constexpr RoomKey<::GameType> GameType = "GameType";
inline constexpr RoomKey<::DurationType> DurationType = "DurationType";
inline constexpr RoomKey<::WaveTrigger> WaveTrigger = "WaveTrigger";
/// In minutes.
inline constexpr RoomKey<float> GameDuration = "GameDuration";
inline constexpr RoomKey<MatchSettings::Difficulty> Difficulty = "Difficulty";
/// Only says whether there is one: empty without.
inline constexpr RoomKey<std::string> Password = "Password";
/// Not listed by itself; its master may list it later.
inline constexpr RoomKey<bool> Private = "Private";
inline constexpr RoomKey<::GameState> GameState = "GameState";
inline constexpr RoomKey<std::string> MapUID = "MapUID";
inline constexpr RoomKey<std::string> MapTitle = "MapTitle";
/// Which one of that map the master plays; -1 for whatever there is.
inline constexpr RoomKey<int> MapVersion = "MapVersion";
/// Of its record: whoever is the first to save something else under that id can't slip it in.
inline constexpr RoomKey<std::string> MapHash = "MapHash";
inline constexpr RoomKey<bool> FillBots = "FillBots";
inline constexpr RoomKey<bool> PvPAliens = "PvPAliens";
inline constexpr RoomKey<bool> CoopMods = "CoopMods";
/// A number in a text; empty when no planet is fought for.
inline constexpr RoomKey<std::string> PlanetId = "pid";
inline constexpr RoomKey<int> Seed = "Seed";
/// At the difficulty "Custom": what the master has written for this level, as its file has it.
inline constexpr RoomKey<std::string> CustomWaves = "CustomWaves";

// ---- In the lobby

/// `Level` stays the lobby until this one starts.
inline constexpr RoomKey<std::string> NextLevel = "NextLevel";
/// Or this players' map, by its id; empty when it is a level.
inline constexpr RoomKey<std::string> NextMap = "NextMap";
inline constexpr RoomKey<std::string> NextTitle = "NextTitle";

// ---- In a match

/// In seconds.
inline constexpr RoomKey<float> Timer = "Timer";
inline constexpr RoomKey<int> TeamAPoints = "TeamAPoints";
inline constexpr RoomKey<int> TeamBPoints = "TeamBPoints";
// Supremacy's numbers as texts, and a gate's owner under its index and this word. They only mirror the mode.
inline constexpr RoomKey<std::string> Team1Bases = "Team1Bases", Team2Bases = "Team2Bases";
inline constexpr RoomKey<std::string> TimeScoreTeam1 = "TimeScoreTeam1", TimeScoreTeam2 = "TimeScoreTeam2";
inline constexpr const char* AfterGateIndex = "Team";
inline constexpr RoomKey<int> BotCount = "BotCount";

}  // namespace RoomKeys

namespace PlayerKeys {

// ---- Looks

inline constexpr PlayerKey<std::string> Avatar = "Avatar";
inline constexpr PlayerKey<std::string> AvatarHead = "AvatarHead";
inline constexpr PlayerKey<std::string> AvatarBodySkin = "AvatarBodySkin";
inline constexpr PlayerKey<float> AvatarScale = "AvatarScale";
inline constexpr PlayerKey<int> ExpPoints = "ExpPoints";
/// Plays at a flat screen.
inline constexpr PlayerKey<bool> FPS = "FPS";
/// The view of the player's character.
inline constexpr PlayerKey<int> CViewId = "CViewId";

// ---- In a match

inline constexpr PlayerKey<int> Team = "Team";
/// "A" or "B" in the place of the number, in the two-team games.
inline constexpr PlayerKey<std::string> TeamLetter = "Team";
/// Red, green and blue.
inline constexpr PlayerKey<Vector3> Color = "Color";
inline constexpr PlayerKey<int> ColorIndex = "ColorIndex";
inline constexpr PlayerKey<int> PlayerName = "PlayerName";
inline constexpr PlayerKey<int> Health = "Health";
inline constexpr PlayerKey<int> MaxHealth = "MaxHealth";
inline constexpr PlayerKey<float> Resources = "Resources";
inline constexpr PlayerKey<int> GatheredResources = "GatheredResources";

// ---- After it

/// Has asked to play again, and waits for the master.
inline constexpr PlayerKey<bool> WantsMore = "WantsMore";
/// How many matches the web service has heard of from this player since they came.
inline constexpr PlayerKey<int> Reports = "Reports";

// ---- Scores

inline constexpr PlayerKey<int> Score = "Score";
inline constexpr PlayerKey<int> Kills = "Kills";
inline constexpr PlayerKey<int> Deaths = "Deaths";
inline constexpr PlayerKey<int> UnitsScore = "UnitsScore";
inline constexpr PlayerKey<int> StructuresScore = "StructuresScore";
inline constexpr PlayerKey<float> UpgradesScore = "UpgradesScore";
inline constexpr PlayerKey<float> RepairesScore = "RepairesScore";
inline constexpr PlayerKey<float> RecylcesScore = "RecylcesScore";
inline constexpr PlayerKey<int> FinalScore = "FinalScore";

}  // namespace PlayerKeys

namespace BotKeys {

inline constexpr BotKey<std::string> BotName = "BotName";
inline constexpr BotKey<int> BotIndex = "BotIndex";
inline constexpr BotKey<std::string> Avatar = "Avatar";
inline constexpr BotKey<std::string> AvatarHead = "AvatarHead";
inline constexpr BotKey<int> Team = "Team";
inline constexpr BotKey<Vector3> Color = "Color";
inline constexpr BotKey<int> Health = "Health";
inline constexpr BotKey<float> Resources = "Resources";
inline constexpr BotKey<int> Score = "Score";
inline constexpr BotKey<int> Kills = "Kills";
inline constexpr BotKey<int> Deaths = "Deaths";

}  // namespace BotKeys
