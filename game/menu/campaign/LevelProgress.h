#pragma once

#include <string>

#include "game/foundation/settings/MatchSettings.h"

/// Completes the saved records of levels, opens what follows a won mission, and marks the level table by
/// them. It never takes anything away.
void SetCompletedAndUnlockedLevels();

/// The one that teaches the game.
bool IsFirstBattle(const MatchSettings::LevelsData& level);

/// Whether the campaign's page has a card for it.
bool HasMissionCard(const MatchSettings::LevelsData& level);

/// It is open, and not won. Who has played elsewhere no longer has to win the first battle.
bool IsToWin(const MatchSettings::LevelsData& level);

/// What that page offers first; none when all is won.
const MatchSettings::LevelsData* MissionToWin();

/// The player has won all missions that the campaign has there.
bool HasWonMissionsOn(const std::string& planet);

/// And on all others.
bool HasWonCampaign();

/// "Easy", "Normal", "Hard" or "Insane"; empty when the level wasn't won, or at none of these.
std::string GetCompletedDifficulty(const std::string& name);

/// From 1 for Easy to 4 for Insane; 0 when the level wasn't won, or only with waves of the player's own. A
/// win of unknown difficulty counts as Normal.
int StarsOfLevel(const std::string& mapName);

/// A row of that many signs, for a text.
std::string StarSigns(int stars);
