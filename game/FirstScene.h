#pragma once

#include <string>

// What the command line names is a scene, or the id of a map, which one then plays alone.

bool IsFirstScene(const std::string& name);
/// False when there is no such scene. A map that can't be played leads to the menu, which says why.
bool LoadFirstScene(const std::string& name);
