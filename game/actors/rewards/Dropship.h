#pragma once

#include "game/actors/ZelvorActor.h"

/// A ship without a pilot. It passes over a point in a straight line, lets go of a crate or a bomb, and is
/// gone. The master creates it with that point, and whether it bombs.
class Dropship : public ZelvorActor {
public:
    static void Describe(ClassOf<Dropship>& it);

    // Set by the template.
    /// Templates: the crate, and the bomb with its `HomingMissile`.
    Ref<SceneObject> parachute, physicalBullet;
    Ref<SceneObject> shootOrigin;

    /// So many metres before the point over which its ship passes.
    static constexpr float CrateLandsBefore = 17;
    /// As the master, for all.
    static void Send(const SceneObject& original, Vector3 from, Vector3 point, bool bombs);

    /// At its own height.
    Vector3 destination;
    bool rewardDroped = false;

private:
    void OnNetworkCreated(const ValueList& data) override;
    void OnFrame() override;
    void TellNewcomer(int player) override;

    void Drop();
    void CloseDropShipDoor() { rewardDroped = true; }
    void DropShipDropBomb(int damage);
    void NetworkShipAt(Vector3 place, bool hasDropped);

    Vector3 missileTarget;
    bool goingToDropBombs = false;
    /// Metres a second; 0 without an order.
    float mainSpeed = 0;
};
