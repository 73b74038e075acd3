#pragma once

#include <string>

/// What planets and battles pay: "Tech" is research points, "Minerals" and "Exp" are what they say.
namespace GalaxyReward {

/// No service can name more; 0 for any other type.
int Most(const std::string& type);
/// An icon.
std::string SignOf(const std::string& type);
/// To this player. Any other type pays nothing.
void Pay(const std::string& type, int amount);

}  // namespace GalaxyReward
