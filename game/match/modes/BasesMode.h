#pragma once

#include "engine/objects/Event.h"
#include "game/match/modes/MatchMode.h"

class ZelvorStructure;

/// What the modes have in common in which gates are captured: the table of their owners, and the countdown
/// that runs while one side has them all. Each stage is a gate, and its index the gate's letter.
class BasesMode : public MatchMode {
public:
    static void Describe(ClassOf<BasesMode>& it);

    /// The team that holds it; -1 for none, and for an index beyond the gates.
    int OwnerOf(int gate) const;
    int CountOf(int team) const;
    /// One team holds them all, and the countdown runs.
    bool allBasesOn() const;
    float allBasesOnTimer = 0;
    /// How long that countdown is, in seconds.
    virtual int GetAllBasesTimer() const = 0;
    std::string GetRemainingTimeToWin() const { return AsClock(allBasesOnTimer); }
    std::string Countdown() const override { return allBasesOn() ? GetRemainingTimeToWin() : ""; }
    /// The button of a gate at which the player stands, and could take it. One begins with the back to one.
    std::optional<Errand> Elsewhere() const override;

    /// Before the team's nearest gate that is safe; none when it has no such gate.
    virtual Ref<SceneObject> GetRespawnTransform(int team, const SceneObject& character) const;
    /// Who came back there would stand among rivals.
    virtual bool IsGateContested(const Transform& /*gate*/, int /*team*/) const { return false; }

    /// On every peer, after any change of owners.
    Event<> basesUpdated;

    /// From any peer: asks the master for that gate. It goes to the team of this player, who has to stand at
    /// it; only the master may name another, for a bot.
    void BaseOn(const ZelvorStructure& base, int teamId = -1);

protected:
    bool CanBePlayed() const override;
    void Begin() override;
    void Rule() override;
    void Refresh() override;
    ValueList Progress() const override;
    void TakeProgress(StateReader& progress) override;

    /// That team may hold gates.
    virtual bool IsSide(int team) const = 0;
    /// As the master: has all peers hear that it has been captured.
    virtual void TellCapture(int gate, int team) = 0;
    /// As the master: its countdown has run out.
    virtual void WinWithAllBases(int team) = 0;

    ZelvorStructure& GateAt(int index) const;
    /// As the master. The countdown begins anew.
    void SetOwner(int gate, int team);
    /// In place of the last line about bases on the intercom.
    static void ShowBaseAlert(const std::string& text);
    /// Leaves out the stages whose gate has been taken out of the level.
    void DropMissingGates();

    std::vector<int> owners;

private:
    void AskForBase(int gate, int team);
    void ShowOwner(int gate) const;

    /// As `Refresh` has last seen them.
    std::vector<int> shownOwners;
};
