#pragma once

#include <string>

#include "game/foundation/settings/MatchSettings.h"

// What is being played, and by how many.

/// A null pointer unless it comes with the game. Also a guest knows it, who has never chosen it.
const MatchSettings::LevelsData* PlayedLevel();
/// In the player's language; that of a map is a stranger's text.
std::string PlayedLevelTitle();
/// The name of the mode, or of this kind of it, in the player's language.
std::string PlayedModeName();
/// What the mode asks of the players here, in their language.
std::string PlayedMission();
/// Why a mission of the campaign is fought, in their language, or what the maker of a map says of it; may be
/// empty. That is a stranger's text, of which there is as much as so many letters take.
std::string PlayedBriefing(int room = 240);
/// It was built from a map that doesn't come with the game.
bool IsPlayersMap();
/// Whoever plays it again may choose another. A players' map may be made for a single one.
bool IsDifficultyFree();
/// Nobody else can join.
bool IsSinglePlayerMode();
/// That, or nobody has.
bool IsSoloMatch();
/// Who plays together goes on from the lobby. A mission that friends may join is played alone until one
/// comes, and again when all have gone.
bool GoesOnAlone();
/// Who plays it again begins at a later base. A custom match does so anyway.
bool HasCheckpoint();
