#pragma once

#include "engine/objects/Component.h"

/// Lets the selector on its object set the difficulty of the next match, which is kept.
class DifficultyChoice : public Component {
public:
    static void Describe(ClassOf<DifficultyChoice>&) {}

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void ShowTitles();
};
