#pragma once

#include <string>

/// After a match that was lost alone, for that reason: what would have helped this player, in their language.
/// Who has lost here before is told of Easy, and who has come to a checkpoint how to keep that. Empty when
/// nothing stands out.
std::string DefeatAdvice(const std::string& reason);
/// At the end of each match.
void CountDefeat(bool isLost);
