#pragma once

#include "engine/objects/SceneObject.h"

class BotController;

/// The mode in which two teams fight for the bases of a map.
class GameControllerSupremacy : public Component {
public:
    static void Describe(ClassOf<GameControllerSupremacy>&) {}

    /// To the first spawn point of its team, facing as that does.
    void MoveBotToSpawnPos(const BotController& bot) const;
};
