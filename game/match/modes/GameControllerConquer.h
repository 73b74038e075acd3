#pragma once

#include <vector>

#include "game/match/modes/MatchMode.h"

class AlienSpawner;

/// The mode in which the players root out a hive: it chooses which of their bases stands, and which the
/// aliens go for, and lets the fallen come back near the front.
class GameControllerConquer : public MatchMode {
public:
    static void Describe(ClassOf<GameControllerConquer>& it);

    // Set by the scene or the map.
    /// The first is the aliens' main target.
    std::vector<Ref<SceneObject>> targets;
    /// Each has a view. Of several, one is drawn and the others go.
    std::vector<Ref<SceneObject>> possibleTargets;
    bool conquerDisableCorruptors = false;

    bool GetConquerDisableCorruptos(bool getDefault) const;
    /// The players may come back there, as soon as no other nest is near.
    void NestFell(const AlienSpawner& nest);

    /// Displays count the nests.
    std::string Task() const override { return ""; }
    std::optional<Errand> Elsewhere() const override;

private:
    GameType Type() const override { return GameType::Conquer; }
    /// It needs no stages.
    bool CanBePlayed() const override { return true; }
    void Begin() override;
    void Rule() override {}

    void ChooseTarget();
    void SetWavesTarget(int id);
    void OnGameStarted();
    /// While the last nest is still seen to burst.
    void AnnounceVictory();
    /// Where a nest has stood, also for who joins when nothing is left of it.
    void AddStarts(const ValueList& places);
    void ChooseStarts();
    bool IsBaseBesieged() const;

    /// Those of the level, and where nests have stood.
    std::vector<std::vector<Ref<SceneObject>>> starts;
    bool hasTarget = false, hasBegun = false;
    /// The match's time. Who joins late also hears of nests that fell before.
    float paysFrom = 0;
};
