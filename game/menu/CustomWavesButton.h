#pragma once

#include <string>

#include "engine/objects/Component.h"

/// Leads to the waves that the player writes for a level, or tells what opens them. It is seen only while
/// such a match is chosen.
class CustomWavesButton : public Component {
public:
    static void Describe(ClassOf<CustomWavesButton>&) {}

    /// Without a level it is hidden.
    void ShowFor(const std::string& sceneName);

private:
    void OnCreated() override;

    std::string level;
};
