#pragma once

#include <string>
#include <vector>

#include "game/foundation/settings/PlayerReward.h"

struct GalaxyPlanet;

/// Which planets have paid this player what they promise to who has won all their missions.
namespace GalaxyReward {

/// Pays once. The result is what the player has got now.
PlayerReward PayFor(const GalaxyPlanet& planet);
/// The player's next win of all its missions pays anew.
void Forget(int planetId);

/// In the menu: what was paid, and the rank that this has brought since the player had so much experience.
void Tell(const std::string& words, int experienceBefore);

// For the backup, by id.
std::vector<int> Paid();
/// Planets that have paid before experience came whole still owe the rest.
std::vector<int> PaidInFull();
void Restore(const std::vector<int>& paid, const std::vector<int>& paidInFull);

}  // namespace GalaxyReward
