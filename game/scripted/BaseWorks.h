#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/time/Routine.h"
#include "game/scripted/Duty.h"

class ScriptedPlayer;

/// What a commander does beside shooting: mines, builds, repairs and improves, by the hand menu. It pays with
/// what the match gives, builds what the player has unlocked, and chooses places as a person does who sees a
/// ghost.
class BaseWorks {
public:
    /// The pause is the seconds from one job to the next at least.
    explicit BaseWorks(ScriptedPlayer& player, float pause = 1) : player(player), pause(pause) {}

    struct Job {
        /// From the table of structures; for a thing that stands, the button on its page.
        std::string what;
        Vector3 place;
        /// To be repaired or improved.
        Ref<SceneObject> thing;
    };
    /// The most urgent one that can be paid and begun now.
    std::optional<Job> Next(const Duty& duty);
    /// Home can be left for a while.
    bool IsHomeSafe() const;
    /// Goes there and does it. What turns out to be impossible is not tried there again.
    Routine Do(Job job);

private:
    std::optional<Job> Repair(const Duty& duty) const;
    /// In a quiet moment, for what no new gun needs.
    std::optional<Job> Improve(const Duty& duty) const;
    /// With guns beside it, wherever it is held up.
    std::optional<Job> CoverAdvance(const Duty& duty) const;
    std::optional<Job> Build(const std::string& what, std::optional<Vector3> place) const;
    bool CanPay(const std::string& what) const;
    std::optional<Vector3> FindDeposit(Vector3 base) const;
    std::optional<Vector3> FindGunPlace(Vector3 base) const;
    std::optional<Vector3> FindSiegePlace(Vector3 nest) const;
    bool IsHopeless(Vector3 place) const;
    Routine Work(Job job);

    ScriptedPlayer& player;
    float pause;
    std::vector<Vector3> hopeless;
    /// When the next of a kind can be built, in game time.
    std::map<std::string, double> readyAt;
    double looksAgainAt = 0;
    /// No place for a gun is left.
    bool isHomeFull = false;
};
