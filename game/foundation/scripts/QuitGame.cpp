/*
 * Closes the window, if there is one, on the frame in which Escape goes down.
 */
#include "game/foundation/scripts/QuitGame.h"

#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"

void QuitGame::OnFrame() {
    if (input->Get(Key::Escape).wentDown && *gameWindow)
        (*gameWindow)->Close();
}
