#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Swings a value of the material on its object to and fro.
class Pulse : public Component {
public:
    static void Describe(ClassOf<Pulse>& it);

    std::string value;
    /// It starts half way between.
    float low = 0, high = 1;
    float seconds = 5;

private:
    void OnFrame() override;

    float age = 0;
};
