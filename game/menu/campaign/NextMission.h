#pragma once

#include "engine/objects/Component.h"

/// The button on its object names the mission that waits to be won, and leads to it; when all are won, to the
/// galaxy.
class NextMission : public Component {
public:
    static void Describe(ClassOf<NextMission>&) {}

private:
    void OnFirstFrame() override;

    void Show();
    static void Open();
};
