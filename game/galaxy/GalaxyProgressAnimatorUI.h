#pragma once

#include <string>

#include "game/galaxy/GalaxyGameController.h"

/// Leads from how the war stood at the player's last visit to how it stands now: numbers count, bars slide,
/// and what has changed stands beside the planets for a while.
class GalaxyProgressAnimatorUI {
public:
    /// From this campaign to the next ones that it is asked about.
    void BuildPreviousGalaxy(const GalaxyConfiguration& before);
    /// False once there is nothing more to show.
    bool Pass(float seconds);

    // Between then and now.
    GalaxyGameController::GalaxyStatus Status(const GalaxyGameController::GalaxyStatus& now) const;
    float Share(const GalaxyPlanet& now) const;
    /// It was, and its bar still moves.
    bool WasContested(int planetId) const;

    /// " +2", or nothing.
    std::string Change(int GalaxyGameController::GalaxyStatus::*count,
                       const GalaxyGameController::GalaxyStatus& now) const;

private:
    GalaxyConfiguration previous;
    GalaxyGameController::GalaxyStatus previousStatus;
    float passed = 1e6f;
};
