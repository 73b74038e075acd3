/*
 * Turns a player's properties into whole points from which the totals are summed. `Of` cleans each
 * value as it reads it; in a free-for-all it then passes other players' sheets through `Limit`,
 * which caps them by the minerals that the match's controller has on record for them.
 */
#include "game/match/results/ScoreSheet.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"

ScoreSheet ScoreSheet::Of(const RoomPlayer& player) {
    const auto points = [&](const auto& key) {
        constexpr double Most = 9'999'999;
        const double value = key.Of(player).value_or(0);
        // Tested before the clamp, which would let a NaN through and turn infinity into the
        // maximum. Negative values become 0, and the upper bound keeps the casts to `int` below in
        // range.
        return std::isfinite(value) ? RoundToEven(std::clamp(value, 0.0, Most)) : 0.0;
    };
    ScoreSheet sheet{.kills = static_cast<int>(points(PlayerKeys::Kills)),
                     .deaths = static_cast<int>(points(PlayerKeys::Deaths)),
                     .combat = points(PlayerKeys::Score),
                     .minerals = points(PlayerKeys::GatheredResources),
                     .structures = points(PlayerKeys::StructuresScore),
                     .units = points(PlayerKeys::UnitsScore),
                     .upgrades = points(PlayerKeys::UpgradesScore),
                     .repairs = points(PlayerKeys::RepairesScore),
                     .recycling = points(PlayerKeys::RecylcesScore)};
    // There the total decides, and players write most of it themselves.
    if (const Ref<GameControllerBase> hub = GameControllerBase::instance;
        hub && ModeNow().IsFreeForAll() && player.number != network->Room().Me().number) {
        const double found = hub->found.Of(player);
        // The budget is what was found, the initial resources and the most that can be earned in
        // the time played.
        sheet.Limit(found, std::floor(found + hub->GetInitialResources(false) +
                                      hub->purse.MostEarnedIn(hub->gameDuration)));
    }
    return sheet;
}

// The five parts share one budget in this order. With 500 to spend, structures of 300 and units of
// 250 become 300 and 200, and nothing is left for the rest. `minerals` has its own cap and uses up
// none of it.
void ScoreSheet::Limit(double found, double spent) {
    minerals = std::min(minerals, found);
    for (double* part : {&structures, &units, &upgrades, &repairs, &recycling}) {
        *part = std::min(*part, spent);
        spent -= *part;
    }
}
