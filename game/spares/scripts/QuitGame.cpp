/*
 * Quits in the frame in which Escape goes down; unlike in `Exit`, a key that is already held
 * doesn't count.
 */
#include "game/spares/scripts/QuitGame.h"

#include "engine/input/Input.h"
#include "game/foundation/utilities/CoreUtils.h"

void QuitGame::OnFrame() {
    if (input->Get(Key::Escape).wentDown)
        CoreUtils::Quit();
}
