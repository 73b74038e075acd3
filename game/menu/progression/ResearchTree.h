#pragma once

#include <optional>
#include <string>

#include "game/foundation/tables/TechUpgradesConfiguration.h"

/// The rules of research, for the player of this game.
namespace ResearchTree {

using Tech = TechUpgradesConfiguration::UpgradesData;

/// What takes no longer is the player's from its start.
constexpr int LongestShortResearch = 30;

/// Throws when the table has none.
const Tech& WithId(int id);

/// This level, or a higher one.
bool IsResearched(const Tech& tech);
/// Further points are of no use.
bool IsComplete();
/// The first of those that it needs and the player lacks; a null pointer when there is none. The one that
/// runs, if any, is lacking until it is over, also a short one.
const Tech* MissingBefore(const Tech& tech, const Tech* running = nullptr);
bool LacksAchievement(const Tech& tech);
/// In research points.
int PointsMissing(const Tech& tech);

/// Pays for it, and unlocks a short one or begins a long one. False, with nothing changed, unless it can
/// begin.
bool Begin(const Tech& tech);

/// All that it takes is there, also the points, and no long one runs.
bool CanBegin(const Tech& tech);
/// Neither researched nor locked; points may be missing.
bool IsOpen(const Tech& tech);
/// The weapon, structure or setting without which it does nothing, in the player's language; empty when the
/// player has that.
std::string MissingForUse(const Tech& tech);
/// It is open, and would be of use at once.
bool IsUseful(const Tech& tech);
/// It can begin, and would be of use at once.
bool IsWorthwhile(const Tech& tech);
std::size_t CountWorthwhile();

struct Running {
    const Tech* tech;
    double elapsed, duration;
};
/// The long research, if one runs. What the preferences hold of one that makes no sense is deleted.
std::optional<Running> InProgress();
/// Completes the long research if its time is over, and tells the player.
void CheckPossibleResearchUpdates();

}  // namespace ResearchTree
