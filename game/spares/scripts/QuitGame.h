#pragma once

#include "engine/objects/Component.h"

/// The Escape key ends the game. Kept for scenes without a menu.
class QuitGame : public Component {
public:
    static void Describe(ClassOf<QuitGame>&) {}

private:
    void OnFrame() override;
};
