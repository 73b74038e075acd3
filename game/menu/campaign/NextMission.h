#pragma once

#include "engine/objects/Component.h"

/// The button on its object names the mission that waits to be won. It begins the first battle, and leads to
/// the page of every other; when all are won, to the galaxy.
class NextMission : public Component {
public:
    static void Describe(ClassOf<NextMission>&) {}

private:
    void OnFirstFrame() override;

    void Show();
    static void Open();
};
