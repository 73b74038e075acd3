#include "game/interaction/VRInput.h"

#include <string>

#include "engine/objects/SceneObject.h"

void VRInput::OnFrame() {
    const auto tell = [&](Key key, const std::string& action) {
        if (input->Get(key).wentDown)
            object.Send("InputReceived", action);
        if (input->Get(key).wentUp)
            object.Send("InputReceived", action + "Released");
    };
    tell(KeyOn(hand, Key::LeftTrigger), "ACTION");
    if (hand == Side::Left)
        tell(Key::LeftUpper, "PUSHTALK");
}
