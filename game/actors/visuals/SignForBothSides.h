#pragma once

#include "engine/objects/Component.h"

/// Turns a panel that stands in the open half round for who comes from behind, and would see it mirrored.
class SignForBothSides : public Component {
public:
    static void Describe(ClassOf<SignForBothSides>&) {}

private:
    void OnLateFrame() override;
};
