#pragma once

#include <string>

/// Writes what the player sees now into a .png or .jpg file, also in a game that is not drawn otherwise.
/// Throws where there is no screen to draw with, or the file can't be written.
void WriteSnapshot(const std::string& file);
