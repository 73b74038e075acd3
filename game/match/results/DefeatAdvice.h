#pragma once

#include <string>

/// After a match that was lost alone: what this player has left out in it, in their language. Empty when
/// nothing stands out.
std::string DefeatAdvice();
