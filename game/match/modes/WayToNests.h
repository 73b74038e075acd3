#pragma once

#include <optional>

#include "game/match/modes/MatchMode.h"

// What comes before a way to nests that are far from the players' base.

/// This player could defend it.
bool IsAtHome(Vector3 base);
/// To put up turrets, for who is still at home and can soon pay for one: a base without any would fall while
/// everybody is away. Nobody is called back for that.
std::optional<MatchMode::Errand> FortifyFirst(Vector3 base);
/// A tank or a ship that stands ready, for who is on foot and has far to go. Else none.
Ref<SceneObject> RideAtHand(Vector3 nest);
/// To that one.
std::optional<MatchMode::Errand> RideTo(Vector3 nest);
/// The same on the way to the next base, whose nests are as far: a tank that stays behind is missed there.
std::optional<MatchMode::Errand> TakeTankAlong(Vector3 base);
/// As the master, for a match that resumes at this stage: parks the tanks of the earlier ones at its base, as
/// they stood at theirs or as near to that as there is room.
void BringTanksTo(int stage, const std::vector<Ref<StageConfig>>& stages);
