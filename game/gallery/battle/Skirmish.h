#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class Selector;
class TalvecAISystem;

/// Keeps armies of real units at full strength, and sends each to its goal. The master creates them; where
/// there is no room, it opens one of its own.
class Skirmish : public Component {
public:
    static void Describe(ClassOf<Skirmish>& it);

    struct Troop {
        /// The name of a template.
        std::string unit;
        int count = 1;
        /// Seen from this object.
        Vector3 start, goal;
        /// It comes only through `Bear`. Such troops are listed last.
        bool isBred = false;

        static void Describe(ClassOf<Troop>& it);
    };

    std::vector<Troop> troops;
    /// They start, and aim, anywhere within so many metres of their points.
    Vector3 spread{12, 0, 4};
    /// Lets the visitor choose one kind of alien, or all; may be none.
    Ref<Selector> choice;

    /// To about so many units in all, at least one of each troop that needs no nest, on a front that is wide
    /// enough for them.
    void Resize(int units);
    // As the master.
    bool LacksBrood() const { return Lacking(true).has_value(); }
    void Bear(Vector3 place);

private:
    void OnCreated() override { ranks.resize(troops.size()); }
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void OfferChoice();
    /// Empty for all.
    void Choose(const std::string& alien);
    bool IsWanted(const Troop& troop) const;
    std::optional<std::size_t> Lacking(bool isBred) const;
    /// Nothing happens where there is no ground yet.
    void Recruit(std::size_t troop, Vector3 place);
    void Welcome(int player);
    void Enlist(int unitId, int troop, Vector3 goal);
    /// None for what is no unit, or no troop.
    Ref<TalvecAISystem> Enrol(int unitId, int troop);
    void EnrolVeteran(int unitId, int troop) { Enrol(unitId, troop); }
    Vector3 Near(Vector3 point) const;

    /// Of each troop, all that have ever joined it and aren't known to be dead.
    std::vector<std::vector<Ref<TalvecAISystem>>> ranks;
    std::string chosenAlien;
    bool hasOpenedRoom = false;
};
