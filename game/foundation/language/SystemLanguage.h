#pragma once

#include <string>

/// The code of the language that the player's system speaks, such as "ko"; empty when it names none.
std::string SystemLanguage();
