#pragma once

#include "engine/objects/SceneObject.h"

class EndVolumeController;
class EnemyVolumeSpawner;

/// Closes the exit of a dungeon's room while the wave that was sprung there lives, and until the match
/// begins.
class DungeonSeal : public Component {
public:
    static void Describe(ClassOf<DungeonSeal>& it);

    /// A child, which is on while it is closed.
    Ref<SceneObject> barrier;
    /// Set by the generator: of its room, and of the one behind it, if there is any.
    Ref<EnemyVolumeSpawner> ambush, next;
    /// Set by the generator: what the last room leads to; none in the others.
    Ref<EndVolumeController> end;

    bool IsClosed() const { return barrier->IsActive(); }
    /// That of the room where the fight is; none while all are open.
    static Ref<DungeonSeal> FindClosed();

private:
    void OnFirstFrame() override;
    void Look();

    float secondsClosed = 0;
};
