#pragma once

#include "engine/PerGame.h"
#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// Marks its level as a scripted tutorial.
class GameControllerTutorial : public Component {
public:
    static void Describe(ClassOf<GameControllerTutorial>& it) {
        it.Field("oldTutorial", &GameControllerTutorial::oldTutorial);
    }

    static inline Instance<GameControllerTutorial> instance;

    /// Every structure can be built in it.
    bool oldTutorial = false;

private:
    void OnCreated() override { instance = *this; }
};
