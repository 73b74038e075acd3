#pragma once

#include <string>

/// Keeps a player's map with as many things as one may have, and returns its id. Among them is a wall with so
/// many ceilings far above the rest, and floors on the ground; the others are rocks.
std::string KeepFullMap(int ceilings = 0, int floors = 0);
