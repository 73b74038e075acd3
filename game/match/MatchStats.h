#pragma once

#include <map>
#include <string>
#include <vector>

/// What this player has done in the match. Its scores are also published as the player's properties.
///
/// A `key` is the name of a template, or of a copy of one.
class MatchStats {
public:
    /// How many of each this player has built.
    std::map<std::string, int> StructuresCreated;
    std::vector<std::string> AppliedUpgrades;
    int GatheredResources = 0;
    float UpgradesScore = 0, RepairesScore = 0, RecylcesScore = 0;
    bool UsedTacticalView = false, RepairedArmy = false, RepairedWarpGate = false;

    void AddGatheredResources(int resources);
    void AddUpgrade(float points, const std::string& upgrade);
    void AddRepairPoints(float points);
    void AddRecyclePoints(float points);
    /// Scores its price.
    void AddStructureCreate(const std::string& key);
    /// This player has come back to it, and its price is among the scores that they had.
    void RememberStructureCreate(const std::string& key);
    /// It was recycled, and so has scored nothing.
    void TakeBackStructureCreate(const std::string& key);

    /// What was built, for the match's log: "CombatDroid=1;Turret=2;".
    std::string GetStatsString() const;

private:
    /// How many of each count in the scores. What came in a crate never did.
    std::map<std::string, int> scored;
};
