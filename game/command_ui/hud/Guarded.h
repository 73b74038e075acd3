#pragma once

#include <string>
#include <vector>

#include "engine/classes/Ref.h"

class ZelvorActor;

/// All that this player loses the match with: the objective and whatever else the waves go for, what travels
/// with the players or waits behind them, and where gates are attacked, one's own. Displays show it all, so
/// that nobody loses something unseen.
std::vector<Ref<ZelvorActor>> GuardedActors();

/// What players call it, in their language.
std::string NameOfGuarded(const ZelvorActor& actor);
