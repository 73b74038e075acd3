#pragma once

#include <string>

class Bar;
class GameControllerBase;
class ZelvorActor;

// What HUD and intercom say about the match, by its mode and state. Empty is nothing.

/// "$1,250": what the player can spend, so never rounded up.
std::string MineralsText(GameControllerBase& hub);
/// How many this player has left, where they end.
std::string LivesText(const GameControllerBase& hub);
/// "Stage 2 / 4", where the players travel.
std::string StageLine();
/// "Wave 3 / 8", where waves are counted.
std::string WaveLine(GameControllerBase& hub);
/// The one of these two that matters more.
std::string CountLine(GameControllerBase& hub);
/// "Room 3 / 10", where this player is on the way through them.
std::string RoomLine();
/// What the mode asks of the players just now.
std::string TaskLine(GameControllerBase& hub);
/// "8 nests remaining", where destroying them is the task.
std::string NestsLine(GameControllerBase& hub);
std::string HudTimer(GameControllerBase& hub);
/// "Next wave", where it counts down to that.
std::string HudTimerName(GameControllerBase& hub);
std::string IntercomTimer(GameControllerBase& hub);
std::string IntercomMessage(GameControllerBase& hub);

/// Below this share of full health, displays warn.
inline constexpr float LowHealthShare = 0.25f;
void ShowHealthOn(Bar& bar, const ZelvorActor& actor);
