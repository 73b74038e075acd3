#pragma once

#include "engine/network/Streamed.h"
#include "engine/objects/SceneObject.h"

/// How far the waves have come: all that the next master needs to go on. The master keeps the books, and
/// every peer has a copy. A part of `WaveManager`.
///
/// States can be lost, and the master may vanish in any frame; so whenever more than a timer has changed, the
/// books also go out as a call, of which the room keeps the latest for newcomers.
class WaveBooks : public Component, public Streamed {
public:
    static void Describe(ClassOf<WaveBooks>& it);

    enum class Spawnstate { WaitingToStart, GameStarting, CoolDown, Spawning, WaveSpawnCompleted, GameEnded };
    /// After the end it is `WaitingToStart` again.
    Spawnstate state = Spawnstate::WaitingToStart;
    /// Of the wave that is on, or comes next; from 0.
    int currentWaveIndex = 0;

    /// The enemies that live, and those that are still to come.
    int pendingToKill = 0;
    int enemiesLeftToSpawn = 0, bossesLeftToSpawn = 0;
    // In this wave.
    int spawnedEnemies = 0, spawnedBosses = 0, waveKilledEnemies = 0, waveKilledBosses = 0;
    /// The nests that still stand in this stage.
    int pendingSpawners = 0;

    // Seconds until the next wave, the end of the match, the next dropship and the next bomber.
    float waveCountdown = 0, gameCountDown = 0, dropShipTimer = 0, eagleTimer = 0;

    /// Those of this wave.
    void ResetEnemyCounters();

    void WriteState(ValueList& values) override;
    void ReadState(StateReader& values) override;

protected:
    void OnCreated() override;
    void OnLateFrame() override { ShareBooks(); }

    /// As the master, if they have changed.
    void ShareBooks();

private:
    ValueList Counters() const;
    ValueList Books();
    void SetBooks(const ValueList& books);

    /// Grows with each change, so that a late state undoes no call.
    int edition = 0;
    ValueList sharedCounters;
};
