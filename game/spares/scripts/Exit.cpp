/*
 * Asks each frame whether Escape is down, not whether it has just gone down, and quits if so.
 */
#include "game/spares/scripts/Exit.h"

#include "engine/input/Input.h"
#include "game/foundation/utilities/CoreUtils.h"

void Exit::OnFrame() {
    if (input->Get(Key::Escape).isHeld)
        CoreUtils::Quit();
}
