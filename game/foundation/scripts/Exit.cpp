/*
 * Asks the window, if there is one, to close while Escape is held.
 */
#include "game/foundation/scripts/Exit.h"

#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"

void Exit::OnFrame() {
    if (input->Get(Key::Escape).isHeld && *gameWindow)
        (*gameWindow)->Close();
}
