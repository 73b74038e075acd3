#pragma once

#include <optional>

#include "game/match/MatchPurse.h"
#include "game/match/MatchScores.h"

class WaveManager;

/// What a player may have in a match, and when and where the fallen come back. A part of
/// `GameControllerBase`.
///
/// A map may have its own numbers; with `getDefault` they don't count.
class MatchRules : public MatchScores {
public:
    static void Describe(ClassOf<MatchRules>& it);

    // ---- Set by the scene

    Ref<WaveManager> waveManager;
    /// Of team 0, and of all others.
    std::vector<Ref<SceneObject>> playerSpawnLocationsA, playerSpawnLocationsB;
    /// By id; with none all are.
    std::vector<std::string> allowedWeapons;
    float MaxSupply = 25;
    /// Whoever is below has fallen out of the world.
    float lowerHeightLimit = -60;
    // In metres: how far the view from above may go, and how far from the ground it is.
    float tacticalViewMaxDistance = 200, tacticalVerticalOffset = -4;
    // The rings within which one builds from above: around others, around gates, around oneself.
    float tacticalViewPlayersSpanwDist = 8, tacticalViewWarpSpawnDist = 12,
          tacticalViewLocalPlayerSpanwDist = 50;

    // ---- Minerals, supply and weapons

    MatchPurse purse;
    /// What this player may spend: in a squad, the minerals of all.
    float availableResources() const;
    /// The players share their minerals.
    bool SquadModeActive() const;
    float GetInitialResources(bool getDefault) const;
    /// Publishes this player's minerals at once.
    void SetResourcesCustomProperty();
    float GetMaxSupply(bool getDefault) const;
    bool IsWeaponAllowed(const std::string& weaponId) const;

    // ---- Coming back

    bool hasRespawnLimit = false;
    /// The deaths after which a player stays dead; -1 is never.
    int respawnLimit = -1;
    /// How often this player has died; the rig counts.
    int currentRespawnNumber = 0;
    /// The fallen wait for two minutes.
    bool disableRespawns = false;

    float GetPlayerRespawnTime(bool getDefault) const;
    int GetRespawnLimit(bool getDefault) const;
    /// The number of the death after which a player or bot stays dead; none while all return.
    std::optional<int> LastDeath() const;
    /// Of this player, with the one that is lived; none without a limit.
    std::optional<int> LivesLeft() const;

    const std::vector<Ref<SceneObject>>& SpawnPointsOf(int team) const {
        return team <= 0 ? playerSpawnLocationsA : playerSpawnLocationsB;
    }
    /// Where a player or bot comes back; without spawn points, `character` itself.
    Ref<SceneObject> GetPlayerSpawnTransform(int team, Ref<SceneObject> character) const;
    /// None when the team has no spawn points.
    Ref<SceneObject> SearchNearestSpawnpoint(int team, Vector3 place) const;

protected:
    void OnFirstFrame() override;
    void OnFrame() override;
};
