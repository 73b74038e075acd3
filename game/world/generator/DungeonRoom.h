#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// On the root of a room of generated dungeons. One enters it at its origin, going along its z.
class DungeonRoom : public Component {
public:
    static void Describe(ClassOf<DungeonRoom>& it) {
        it.Field("floor", &DungeonRoom::floor);
        it.Field("exit", &DungeonRoom::exit);
        it.Field("trigger", &DungeonRoom::trigger);
        it.Field("spawnPoints", &DungeonRoom::spawnPoints);
        it.Field("supplies", &DungeonRoom::supplies);
    }

    /// Its width, to both sides of the entrance, and its depth: no other room reaches into that.
    Vector2 floor{20, 20};
    /// A child, where the next room is entered, turned by quarters. In the last room it stands before what
    /// ends the match.
    Ref<SceneObject> exit;
    /// Whoever steps into the cube of one metre around this springs the room's wave, which comes from these.
    Ref<SceneObject> trigger;
    std::vector<Ref<SceneObject>> spawnPoints;
    /// Where a crate lies, since no ship can bring any; may be none.
    Ref<SceneObject> supplies;
};

/// Marks the first room: the menu stands at this, and faces the players.
class InitialTileController : public Component {
public:
    static void Describe(ClassOf<InitialTileController>& it) {
        it.Field("initialTransform", &InitialTileController::initialTransform);
    }

    Ref<SceneObject> initialTransform;
};
