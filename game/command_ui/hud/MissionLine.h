#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// Says what the players are there for, in the first seconds of a match and to who joins one.
class MissionLine : public Component {
public:
    static void Describe(ClassOf<MissionLine>& it);

    /// Below its object, which stays active.
    Ref<Text> line;

private:
    void OnFrame() override;
    void Hide();

    bool wasRunning = false;
};
