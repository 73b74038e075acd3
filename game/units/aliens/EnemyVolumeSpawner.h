#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/match/waves/Wave.h"

class WaveManager;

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
    /// Above 0, whoever stays in the box has the wave again after so many quiet seconds, larger and
    /// faster each time, and without rewards.
    float comesAgainAfter = 0;

    /// It has been sprung.
    bool spawning = false;
    /// Somebody has stayed for too long.
    bool HasComeAgain() const { return timesSprung > 1; }

private:
    void OnFirstFrame() override;

    void CheckPlayerInVolume();
    /// One out of each lair at a time, or a player could shoot them one by one.
    void BurstOut(WaveManager& director) const;
    /// Once it has been sprung.
    bool IsDueAgain();
    void NetworkSprung(int times);

    float quietSeconds = 0;
    int timesSprung = 0;
};
