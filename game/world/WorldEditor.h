#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// Lets players make maps.
class WorldEditor : public Component {
public:
    static void Describe(ClassOf<WorldEditor>&) {}

    /// None outside of the editor's scene.
    static inline Instance<WorldEditor> instance;

    /// Its maker is trying the map out.
    bool weaponsAllowed = false;

private:
    void OnCreated() override { instance = *this; }
};
