#include "game/menu/WayBack.h"

#include "engine/panels/Button.h"
#include "engine/panels/Typing.h"

void WayBack::OnFirstFrame() {
    Typing::Current().Escaped.Add(*this, [this] { Press(); });
}

void WayBack::Press() const {
    if (object.IsActive())
        object.Get<Button>()->Click();
}
