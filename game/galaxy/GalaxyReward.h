#pragma once

#include <string>
#include <vector>

struct GalaxyPlanet;

/// What planets and battles pay: "Tech" is research points, "Minerals" and "Exp" are what they say.
namespace GalaxyReward {

/// No service can name more; 0 for any other type.
int Most(const std::string& type);
/// An icon.
std::string SignOf(const std::string& type);
/// What the player reads about it.
std::string WordsOf(const std::string& type, int amount);
/// To this player. Any other type pays nothing.
void Pay(const std::string& type, int amount);
/// What the planet promises to who has won all its missions. It pays once; true when that brought something
/// now.
bool PayFor(const GalaxyPlanet& planet);

/// The planets that have paid, by id.
inline constexpr const char* paidPrefKey = "paidPlanets";
std::vector<int> Paid();

}  // namespace GalaxyReward
