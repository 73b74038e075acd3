/*
 * Takes an empty runtime name for no headset, and remembers the last answer to notice a change.
 */
#include "game/foundation/platform/PlayerGear.h"

#include "engine/input/Input.h"

bool PlayerGear::HasHeadset() {
    return !input->headset.runtime.empty();
}

bool PlayerGear::HasHeadsetComeOrGone() {
    const bool hasHeadset = HasHeadset();
    // The first call compares the state with itself and says false. A change is reported to one
    // call only, whoever makes it.
    return std::exchange(hadHeadset, hasHeadset).value_or(hasHeadset) != hasHeadset;
}
