#include "game/menu/WayBack.h"

#include "engine/panels/Button.h"
#include "engine/panels/Typing.h"
#include "game/player/ZelvorPlayerController.h"

void WayBack::OnFirstFrame() {
    Typing::Current().Escaped.Add(*this, [this] { Press(); });
}

void WayBack::Press() const {
    // In the lobby the key closes the hand menu first.
    if (object.IsActive() && !ZelvorPlayerController::instance->contextualUIOpen)
        object.Get<Button>()->Click();
}
