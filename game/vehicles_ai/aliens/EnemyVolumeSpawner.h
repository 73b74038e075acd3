#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/match/waves/Wave.h"

/// An ambush: the first time that a player stands in its box, the master lets its first wave loose. Its
/// object needs a network view, by which every later master knows that it has been sprung.
class EnemyVolumeSpawner : public Component {
public:
    static void Describe(ClassOf<EnemyVolumeSpawner>& it);

    // Set by the scene.
    /// The box is the cube of one metre around this object, as that is turned and scaled.
    Ref<SceneObject> colliderTransform;
    std::vector<Ref<SceneObject>> spawnPoints;
    std::vector<Wave> waves;

    /// It has been sprung.
    bool spawning = false;

private:
    void OnFirstFrame() override;

    void CheckPlayerInVolume();
    void NetworkSprung() { spawning = true; }
};
