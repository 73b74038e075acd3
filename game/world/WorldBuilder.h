#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

/// Holds the map from which a level is built.
class WorldBuilder : public Component {
public:
    static void Describe(ClassOf<WorldBuilder>&) {}

    /// None in levels that are no map.
    static inline Instance<WorldBuilder> instance;

    /// What a map has its own rules for; 0 leaves the game's.
    struct WorldGamePlayParameters {
        /// In seconds.
        int timeBetweenWaves = 0;
        /// Minerals a second.
        int mineralRate = 0;
    };
    struct World {
        WorldGamePlayParameters gameplayParameters;
    };
    World currentWorld;

    /// The map stands in the level.
    bool worldLoaded = false;
    Event<> OnMapCreatedEvent;
    /// The menu that stands in the level until the match begins.
    Ref<SceneObject> gameUI;

private:
    void OnCreated() override { instance = *this; }
};
