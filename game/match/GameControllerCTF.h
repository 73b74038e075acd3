#pragma once

#include "engine/objects/SceneObject.h"

class BotController;

/// The modes in which players fight each other from two bases.
class GameControllerCTF : public Component {
public:
    static void Describe(ClassOf<GameControllerCTF>& it);

    /// Set by the scene.
    Ref<SceneObject> TeamABase, TeamBBase;

    /// To any spawn point of its side but the last.
    void MoveBotToSpawnPos(const BotController& bot) const;
};
