#include "game/menu/WayBack.h"

#include "engine/panels/Button.h"
#include "engine/panels/Typing.h"
#include "game/menu/MainMenuController.h"

void WayBack::OnFirstFrame() {
    Typing::Current().Escaped.Add(*this, [this] { Press(); });
}

void WayBack::Press() const {
    // In the lobby the key closes the hand menu first.
    if (object.IsActive() && !MainMenuController::IsInLobby())
        object.Get<Button>()->Click();
}
