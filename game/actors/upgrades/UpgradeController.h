#pragma once

#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/panels/IconAsset.h"
#include "engine/time/Routine.h"

class ZelvorActor;

/// Lets the actor on its object be upgraded, and take its owner's research.
class UpgradeController : public Component {
public:
    static void Describe(ClassOf<UpgradeController>& it);

    enum class UpgradeList {
        FasterTurnRateL1,
        FasterFireRateL1,
        LongerRangeL1,
        ReinforcedArmorL1,
        Drivable,
        CannonTower,
        WallShield,
        TalvecArmour,
        TalvecFlamer,
        TalvecAK5
    };

    struct UpgradeData {
        UpgradeList upgradeType{};
        /// `specialUpgradeID` has to be researched at the armory, or be among the player's lasting techs.
        bool needsArmory = false, needsResearch = false;
        int specialUpgradeID = 0;
        float seconsToUpgrade = 10;
        /// The key of its title.
        std::string text;
        /// What it adds, such as "+50 %", to be shown behind the title; may be empty.
        std::string gain;
        /// The key of what else there is to know before one buys it; may be empty.
        std::string description;
        IconAsset sprite;
        float cost = 0;
        /// On offer while the thing is at this level.
        int level = 0;
        /// Of armour only the whole part counts.
        float statMultiplier = 1;

        static void Describe(ClassOf<UpgradeData>& it);
    };

    // ---- Set by the template

    std::vector<UpgradeData> upgrades;
    /// The ids of the research that it accepts.
    std::vector<int> globalUpgrades;

    // ---- To be read

    /// The one that was finished last.
    UpgradeList upgrade{};
    int level = 0;
    /// One was bought, finished or not.
    bool hasUpgrade = false;
    bool isUpgrading = false;
    /// In their order; what has levels gets the same kind again and again.
    const std::vector<UpgradeList>& Finished() const { return done; }
    /// The `specialUpgradeID` of all that were bought.
    std::vector<int> appliedUpgrades;
    /// The ids of the research that it has.
    std::vector<int> appliedResearch;
    /// Added to every shot, and to every blow.
    int upgradedDamage = 0, upgradedMeleeDamage = 0;
    /// A unit that gets its special upgrade without an armory.
    bool allowSpecialUpgrade = false;
    Event<> upgradeCompleted;

    /// What this player may see on offer now. What has levels goes on only with the kind that it began with.
    std::vector<UpgradeData> Offers() const;
    /// Of what is on offer only one can be had, and the others are gone for good.
    bool IsChoice() const { return HasLevels() && done.empty() && Offers().size() > 1; }
    /// Until this player's armory has researched it.
    static bool IsLocked(const UpgradeData& offer);
    /// Of that name and the present level, or a null pointer.
    const UpgradeData* SearchUpgrade(const std::string& upgradeType) const;

    /// Nothing can be bought before what runs is done.
    bool IsBusy() const { return isUpgrading && (HasLevels() || Offers().empty()); }

    /// Starts the countdown for all, by the name of an `UpgradeList`. The caller has paid.
    void Upgrade(const std::string& upgradeType);
    /// On this peer; nothing happens unless it accepts that id.
    void ApplyGlobalUpgrade(int ability);

    /// As shares of what a thing has at first.
    struct Gain {
        float damage = 0, health = 0;
    };
    /// What it has of all this research, of which it takes only what it accepts. A template tells what one
    /// that is built now will have.
    Gain GainFrom(const std::vector<int>& research) const;

protected:
    void OnCreated() override;
    void OnFirstFrame() override;

    /// What it does to this kind of thing, on every peer. A newcomer runs it for all that are finished.
    virtual void ApplyUpgrade(const UpgradeData& /*data*/) {}
    /// `share` of the first damage is to be added, in place of any before.
    virtual void ApplyDamageResearch(float /*share*/) {}
    /// Its upgrades come in levels; otherwise each can be had once.
    virtual bool HasLevels() const { return false; }
    /// Without levels: whether what it has rules this one out.
    virtual bool IsRuledOut(UpgradeList kind) const { return IsTaken(kind); }
    /// Finished, or on its way.
    bool IsTaken(UpgradeList kind) const;

    void MultiplyHealth(int factor);
    /// As its owner: another structure takes its place, for all.
    void ReplaceBy(const std::string& templateName, float turn);

    Ref<ZelvorActor> actor;

private:
    struct Countdown {
        UpgradeList kind{};
        float seconds = 0, elapsed = 0;
    };

    const UpgradeData* Find(UpgradeList kind) const;
    void Begin(UpgradeList kind, float elapsed);
    Routine CountDown();
    void Finish(UpgradeList kind);
    void Celebrate();
    void TakeResearch();
    void UpdateFullHealth(int currentFactor);
    void TellNewcomer(int player);

    // On every peer.
    void NetworkUpgrade(std::string upgradeType);
    void NetworkResearch(int ability) { ApplyGlobalUpgrade(ability); }
    void NetworkUpgradesDone(std::vector<UpgradeList> kinds, std::vector<int> research);
    void NetworkUpgradeRunning(UpgradeList kind, float elapsed);

    std::vector<Countdown> countdowns;
    std::vector<UpgradeList> done;
    // Full health is the first one, plus the researched share, times the armour.
    int initialHealth = 0, armour = 1;
};
