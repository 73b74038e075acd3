#pragma once

#include "engine/objects/Component.h"

/// The Escape key ends the game, also when it was pressed before this was there. Kept for scenes without a
/// menu.
class Exit : public Component {
public:
    static void Describe(ClassOf<Exit>&) {}

private:
    void OnFrame() override;
};
