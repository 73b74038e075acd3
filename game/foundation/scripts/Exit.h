#pragma once

#include "engine/objects/Component.h"

/// The Escape key ends the game, also when it was pressed before this was there.
class Exit : public Component {
public:
    static void Describe(ClassOf<Exit>&) {}

private:
    void OnFrame() override;
};
