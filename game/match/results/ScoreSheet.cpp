#include "game/match/results/ScoreSheet.h"

#include <algorithm>
#include <cmath>

#include "game/multiplayer/replication/Properties.h"

ScoreSheet ScoreSheet::Of(const RoomPlayer& player) {
    const auto points = [&](const auto& key) {
        constexpr double Most = 9'999'999;
        const double value = key.Of(player).value_or(0);
        return std::isfinite(value) ? std::clamp(value, 0.0, Most) : 0;
    };
    return {.kills = static_cast<int>(points(PlayerKeys::Kills)),
            .deaths = static_cast<int>(points(PlayerKeys::Deaths)),
            .combat = points(PlayerKeys::Score),
            .minerals = points(PlayerKeys::GatheredResources),
            .structures = points(PlayerKeys::StructuresScore),
            .units = points(PlayerKeys::UnitsScore),
            .upgrades = points(PlayerKeys::UpgradesScore),
            .repairs = points(PlayerKeys::RepairesScore),
            .recycling = points(PlayerKeys::RecylcesScore)};
}
