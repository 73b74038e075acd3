#pragma once

#include "engine/classes/ClassOf.h"

/// The numbers that hold for every match. Times are in seconds, and "VS" is where players fight each other. A
/// part of `AppSettings`.
class MatchTuning {
public:
    static void Describe(ClassOf<MatchTuning>& it);

    float resourcesXSecondCoop = 1;
    float resourcesXSecondVS = 10;
    /// The most minerals that a player can have in a match.
    float maxResourcesCoop = 10000;
    float maxResourcesVS = 10000;
    float playerRespawnDelay = 10;
    float playerVSRespawnDelay = 5;
    float ReloadCooldown = 4;
    /// Seconds until what is dead is taken away.
    float StructuresDefaultDespawnTime = 1.5f;
    float CharactersDefaultDespawnTime = 1.5f;
    int distanceBonus = 2;
    float LastHitDelay = 0;
    /// What the health of units is multiplied with where players fight each other.
    float PvPUnitHpBonus = 3;
    float teleportEnergy = 1;
    float teleportMaxDistance = 10;
    /// How far a stick has to be pushed for a turn.
    float snapTurnTriggerThreshold = 0.5f;
    float repairCost = 2;
    /// The share of its price that a recycled thing brings.
    float recycleRatio = 0.5f;
    float powerUpsTimer = 37;
};
