/*
 * Keeps count of the handles that living shares hold, and refuses a share that would pass the
 * limit for all or the one for scenery. Handles of destroyed shares go on counting for three calls
 * of NextFrame.
 */
#include "engine/look/Budget.h"

#include <filament/Engine.h>

#include <numeric>
#include <stdexcept>

namespace {

/// The rest is left to layers, to the library itself, and to what still waits to be given back.
constexpr std::size_t MostHandles = 9000;
constexpr std::size_t MostForScenery = 7000;

}  // namespace

bool Budget::HasRoom(std::size_t handles, Use use) const {
    return taken + handles <= MostHandles &&
           (use == Use::Vital || takenByScenery + handles <= MostForScenery);
}

Budget::Share::Share(Budget& budget, std::size_t handles, Use use)
    : budget(budget), handles(handles), use(use) {
    const std::size_t needed = budget.taken + handles;
    if (!budget.HasRoom(handles, use))
        throw std::runtime_error(
            "There are too many things to draw. Remove some, or put those that stand still below a "
            "StaticBatch.");
    // With 8000 taken, 1500 returning and 600 wanted, the share itself fits, but 10100 might exist
    // at once. Waiting for the engine lets go of the 1500.
    if (std::reduce(budget.returning.begin(), budget.returning.end(), needed) > MostHandles) {
        budget.engine.flushAndWait();
        budget.returning = {};
    }
    budget.taken = needed;
    budget.takenByScenery += use == Use::Scenery ? handles : 0;
}

Budget::Share::~Share() {
    budget.taken -= handles;
    budget.takenByScenery -= use == Use::Scenery ? handles : 0;
    budget.returning[0] += handles;
}

void Budget::NextFrame() {
    // The oldest count drops out here.
    returning = {0, returning[0], returning[1]};
}
