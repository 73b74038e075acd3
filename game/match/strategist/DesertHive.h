#pragma once

#include "engine/network/Network.h"
#include "game/match/GameControllerBase.h"

/// For tests and benches, as the master and before the start: gives the desert what Conquer needs. The nests
/// lie behind its northern rocks, some 80 m from the gate.
inline void PlantDesertHive() {
    for (const Vector3 place : {Vector3{-15.4f, 0.9f, 64}, Vector3{15.4f, 1.1f, 64}})
        network->Create("SK_ScaramarSpawner", place, {}, OwnedBy::Room);
    for (const Vector3 place :
         {Vector3{0, 0.5f, 60}, Vector3{-47.5f, 2.4f, 35.7f}, Vector3{49.4f, 0.7f, 32.3f},
          Vector3{-56, 1.9f, 4}, Vector3{55.9f, 0.6f, 2.1f}})
        network->Create("Minerals", place, {}, OwnedBy::Room);
    GameControllerBase::instance->waveManager->waveInterval = 120;
}
