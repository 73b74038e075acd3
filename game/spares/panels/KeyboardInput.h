#pragma once

#include <string>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

/// Where keys that stand in the world send their characters, and whoever wants them listens. Kept for keys
/// that stand in a level.
class KeyboardInput : public Component {
public:
    static void Describe(ClassOf<KeyboardInput>& it) {
        it.Method("KeyPressed", &KeyboardInput::KeyPressed);
        it.Method("Backspace", &KeyboardInput::Backspace);
        it.Method("Enter", &KeyboardInput::Enter);
    }

    Event<std::string> keyPressed, backSpacePressed, enterPressed;

    void KeyPressed(const std::string& data) { keyPressed.Raise(data); }
    void Backspace(const std::string& data) { backSpacePressed.Raise(data); }
    void Enter(const std::string& data) { enterPressed.Raise(data); }
};
