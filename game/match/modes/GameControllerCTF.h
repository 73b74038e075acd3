#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class BotController;

/// The modes in which players fight each other: it puts all at their side's starting places, and in Capture
/// the flag ends the match when a base falls. In other modes it does nothing.
class GameControllerCTF : public Component {
public:
    static void Describe(ClassOf<GameControllerCTF>& it);

    // Set by the scene.
    Ref<SceneObject> TeamABase, TeamBBase;
    /// The turrets of the camps, which only Supremacy has: here they would keep all from each other's base.
    std::vector<Ref<SceneObject>> guards;
    /// In Capture the flag. Between equals, lives last a little longer than gates: some six minutes. With
    /// fewer, all matches were decided by lives.
    int respawnLimit = 30;
    int gateHealth = 5000;
    /// The template that marks the rival's base there.
    Ref<SceneObject> goalSign;

    Ref<SceneObject> GateOf(int side) const { return side == 0 ? TeamABase : TeamBBase; }
    /// In percent, and 0 only once it has fallen.
    int HealthOfGate(int side) const;
    bool HasGateFallen(int side) const;

    /// As the master: to the place of its number, far from where players begin.
    void MoveBotToSpawnPos(const BotController& bot) const;

private:
    void OnFirstFrame() override;

    /// A level may have more, for Supremacy.
    void RemoveOtherBases() const;
    void SetHealthOfGates() const;
    void OnGameStarted();
    void PlaceBots() const;
    Routine PlacePlayer();
    void EndWithFallenBase();

    bool hasPlaced = false;
};
