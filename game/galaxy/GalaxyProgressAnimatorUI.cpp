/*
 * Blends an earlier state of the galaxy into the present one, by the seconds since
 * BuildPreviousGalaxy. That call stores the old state and restarts the clock, Pass moves the clock
 * on, and the other methods only read it. Until the first such call the clock stands far past the
 * end, so the present values come out unchanged.
 */
#include "game/galaxy/GalaxyProgressAnimatorUI.h"

#include <cmath>

#include "engine/maths/Numbers.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

using Status = GalaxyGameController::GalaxyStatus;

/// However much has changed.
constexpr float SecondsToCount = 2.5f, SecondsOfBadges = 5;

}  // namespace

void GalaxyProgressAnimatorUI::BuildPreviousGalaxy(const GalaxyConfiguration& before) {
    previous = before;
    previousStatus = GalaxyGameController::StatusOf(before);
    passed = 0;
}

bool GalaxyProgressAnimatorUI::Pass(float seconds) {
    // Judged before the time is added, so the call that crosses five seconds still returns true.
    // The caller thus gets one more round, in which Change is already empty and the last badges
    // can go.
    const bool isOver = passed > SecondsOfBadges;
    passed += seconds;
    return !isOver;
}

Status GalaxyProgressAnimatorUI::Status(const GalaxyGameController::GalaxyStatus& now) const {
    ::Status between = now;
    // Only these counts are blended; whatever else the status holds is that of now. Fractions are
    // cut off: from 10 to 13, half way gives 11, and 13 comes only at the full 2.5 seconds.
    for (int ::Status::*const count :
         {&::Status::DayNumber, &::Status::KeltarPlanets, &::Status::BugPlanets, &::Status::ContestedPlanets,
          &::Status::KilledBugs, &::Status::KilledKeltars})
        between.*count = static_cast<int>(std::lerp(double(previousStatus.*count), double(now.*count),
                                                    double(Clamp01(passed / SecondsToCount))));
    return between;
}

float GalaxyProgressAnimatorUI::Share(const GalaxyPlanet& now) const {
    const GalaxyPlanet* before = FindIn(previous.planets, &GalaxyPlanet::planetId, now.planetId);
    // A planet that wasn't there before grows from 0.
    return std::lerp(before ? before->Share() : 0, now.Share(), Clamp01(passed / SecondsToCount));
}

bool GalaxyProgressAnimatorUI::WasContested(int planetId) const {
    const GalaxyPlanet* before = FindIn(previous.planets, &GalaxyPlanet::planetId, planetId);
    return passed < SecondsToCount && before && before->controlledBy == GalaxyPlanet::Contested;
}

std::string GalaxyProgressAnimatorUI::Change(int GalaxyGameController::GalaxyStatus::*count,
                                             const GalaxyGameController::GalaxyStatus& now) const {
    // The whole difference, not the part counted so far: from 4 to 6 it is " +2" from the start. A
    // loss brings its own minus sign, hence only a space before it.
    const int change = now.*count - previousStatus.*count;
    if (passed > SecondsOfBadges || change == 0)
        return "";
    return (change > 0 ? " +" : " ") + std::to_string(change);
}
