#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// The mode in which the players take something from stage to stage and keep it alive.
class GameControllerProtect : public Component {
public:
    static void Describe(ClassOf<GameControllerProtect>& it) {
        it.Field("isEscort", &GameControllerProtect::isEscort);
    }

    /// It moves on while the waves come.
    bool isEscort = false;
};
