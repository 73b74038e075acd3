#include "engine/look/Budget.h"

#include <filament/Engine.h>

#include <numeric>
#include <stdexcept>

namespace {

/// A thousand more are left to layers and to the library itself.
constexpr std::size_t MostHandles = 9000;

}  // namespace

Budget::Share::Share(Budget& budget, std::size_t handles) : budget(budget), handles(handles) {
    const std::size_t needed = budget.taken + handles;
    if (needed > MostHandles)
        throw std::runtime_error(
            "There are too many things to draw. Remove some, or put those that stand still below a "
            "StaticBatch.");
    if (std::reduce(budget.returning.begin(), budget.returning.end(), needed) > MostHandles) {
        budget.engine.flushAndWait();
        budget.returning = {};
    }
    budget.taken = needed;
}

Budget::Share::~Share() {
    budget.taken -= handles;
    budget.returning[0] += handles;
}

void Budget::NextFrame() {
    returning = {0, returning[0], returning[1]};
}
