#pragma once

#include <string>

/// One line for the makers: on what the match was played, with which options and weapons, and how it ran.
/// Their tools read it, so its blanks and separators stay as they are.
std::string MatchReport();
