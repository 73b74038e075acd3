#pragma once

#include "engine/objects/Component.h"

/// Writes on its label which version of the game this is.
class ShowApplicationVersion : public Component {
public:
    static void Describe(ClassOf<ShowApplicationVersion>&) {}

private:
    void OnFirstFrame() override;
    void Show();
};
