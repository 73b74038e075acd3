/*
 * Springs an ambush through the wave manager of the match. The first frame hands it the waves and
 * marks spawning as external, then a repeated check on the master looks for a living player inside
 * the box. When one is found, the peers are told the new count, the manager is aimed at that
 * player, and BurstOut starts a share of the first wave at each spawn point. Afterwards the same
 * check measures quiet time to see whether the ambush is due again.
 */
#include "game/units/aliens/EnemyVolumeSpawner.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/time/Routine.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"

namespace {

constexpr float CheckEvery = 0.2f;

}  // namespace

void EnemyVolumeSpawner::Describe(ClassOf<EnemyVolumeSpawner>& it) {
    it.Field("colliderTransform", &EnemyVolumeSpawner::colliderTransform);
    it.Field("spawnPoints", &EnemyVolumeSpawner::spawnPoints);
    it.Field("waves", &EnemyVolumeSpawner::waves);
    it.Field("comesAgainAfter", &EnemyVolumeSpawner::comesAgainAfter);
    it.Remote("NetworkSprung", &EnemyVolumeSpawner::NetworkSprung, From::Master, Kept::Latest);
    it.RunsAfter<WaveManager>();
}

void EnemyVolumeSpawner::OnFirstFrame() {
    if (!GameControllerBase::instance || waves.empty())
        return;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    director.externalSpawn = true;
    director.waves = waves;
    Repeat(2, CheckEvery, &EnemyVolumeSpawner::CheckPlayerInVolume);
}

void EnemyVolumeSpawner::CheckPlayerInVolume() {
    // IsDueAgain adds to the quiet time whenever it is called. Standing last, it counts only on
    // the master, in a running match and after the first springing.
    if (!network->Room().IsMaster() || !GameControllerBase::IsRunning() || (spawning && !IsDueAgain()))
        return;
    GameControllerBase& match = *GameControllerBase::instance;
    const auto intruder = std::ranges::find_if(match.players, [&](const Ref<ZelvorCharacter>& player) {
        if (!player || player->IsDead)
            return false;
        const Vector3 place = colliderTransform->transform.PointToLocal(player->transform.Position());
        // Local coordinates take in the scale: in a box 10 wide, a player 4 from the middle is at
        // 0.4 and inside, one at 6 is at 0.6 and outside.
        return std::max({std::abs(place.x), std::abs(place.y), std::abs(place.z)}) < 0.5f;
    });
    if (intruder == match.players.end())
        return;
    // Has to stand before the rest, since both HasComeAgain and BurstOut read the count that it
    // raises.
    Call(To::AllBuffered, &EnemyVolumeSpawner::NetworkSprung, timesSprung + 1);

    WaveManager& director = *match.waveManager;
    director.ResetEnemyCounters();
    // Not `SetWavesTarget`: this player's death is not to lose the match.
    director.target = (*intruder)->object;
    director.SetGameSpawning();
    // Or staying would pay more than going on.
    director.leavesRewards = !HasComeAgain();
    BurstOut(director);
    quietSeconds = 0;
}

void EnemyVolumeSpawner::BurstOut(WaveManager& director) const {
    // Rebuilt in the order of spawnPoints, so that the index of a lair is also the index of its
    // attack group.
    director.attackGroups.clear();
    for (const Ref<SceneObject>& point : spawnPoints)
        director.attackGroups.push_back({.name = point->Name(), .spawnPoint = {point}});
    const int lairs = static_cast<int>(spawnPoints.size());
    // Without spawn points this loop doesn't run, and so nothing is divided by zero.
    for (int lair = 0; lair < lairs; ++lair) {
        Wave wave = waves.front();
        wave.mainAttackOverride = true;
        wave.mainAttackIndex = lair;
        wave.mainAttackRatio = 1;
        // Adding the index spreads the remainder without losing anyone: 10 enemies from 3 lairs
        // make 3, 3 and 4, and at the second springing 20 make 6, 7 and 7.
        wave.enemiesToSpawn = (wave.enemiesToSpawn * timesSprung + lair) / lairs;
        // Three lairs each wait three times as long, which keeps the overall pace of the wave. At
        // the second springing the wait is half of that.
        wave.secondsBetweenEnemies *= static_cast<float>(lairs) / static_cast<float>(timesSprung);
        // The wave is copied for each lair, so without this every lair would send the full number
        // of bosses.
        if (lair > 0)
            wave.bossesToSpawn = 0;
        director.Start(director.SpawnWave(wave));
    }
}

bool EnemyVolumeSpawner::IsDueAgain() {
    // One enemy left to kill sets the quiet time back to 0, so only an unbroken pause counts.
    quietSeconds =
        GameControllerBase::instance->waveManager->pendingToKill > 0 ? 0 : quietSeconds + CheckEvery;
    return comesAgainAfter > 0 && quietSeconds >= comesAgainAfter;
}

// The count never falls below 1 here, which matters because BurstOut divides by it.
void EnemyVolumeSpawner::NetworkSprung(int times) {
    // A hostile master would leave the next one a flood.
    constexpr int Most = 20;
    spawning = true;
    // The next master goes on from here, and guests are advised by it.
    timesSprung = std::clamp(times, 1, Most);
}
