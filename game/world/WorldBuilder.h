#pragma once

#include <string>
#include <vector>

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
        /// What may be built, by name; with none all may.
        std::vector<std::string> allowedUnits;
        /// 1 forbids it and 0 allows it; only below 0 is it left to the game.
        int jetpackDisabled = -1;
        int playerHealth = 0;
        int initialMinerals = 0;
        float maxSupply = 0;
        // In seconds.
        int respawnTime = 0, dropshipFrequency = 0;
        /// Here it is -1 that leaves the game's.
        int respawnLimit = -1;
        bool conquerDisableCorruptors = false;
        // Of the `Overmind`. Only for its extra nests 0 means 0; the counter-attack is in percent.
        int extraInitialSpawners = 0, larvaSpawnTime = 0, conquerCollectionRate = 0;
        int minAttackPeriodRange = 0, maxAttackPeriodRange = 0;
        float counterAttack = 0;
    };
    struct WorldTerrain {
        /// In the map's folder.
        std::string thumbnailFileName;

        static void Describe(ClassOf<WorldTerrain>& it);
    };
    struct World {
        std::string UID, title, createdBy;
        /// From 1 on it is published.
        int status = 0;
        WorldGamePlayParameters gameplayParameters;
        WorldTerrain terrain;
        /// It comes with the game, as a scene.
        bool isLocalLevel = false;
        /// By id; with none all are.
        std::vector<std::string> allowedWeapons;

        /// Throws when the text is malformed.
        static World LoadFromJSON(const std::string& text);
        static void Describe(ClassOf<World>& it);
    };
    World currentWorld;

    /// Those of the map that is played; none in a level that is no map, or when the default is asked for.
    static const WorldGamePlayParameters* RulesOfMap(bool getDefault) {
        return getDefault || !instance ? nullptr : &instance->currentWorld.gameplayParameters;
    }

    /// The map stands in the level.
    bool worldLoaded = false;
    Event<> OnMapCreatedEvent;
    /// The menu that stands in the level until the match begins.
    Ref<SceneObject> gameUI;

private:
    void OnCreated() override { instance = *this; }
};
