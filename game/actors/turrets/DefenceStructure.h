#pragma once

#include "game/actors/ZelvorStructure.h"

class TurretAim;

/// A structure that looks for enemies at intervals, and keeps the `TurretAim` on its object on one of them.
class DefenceStructure : public ZelvorStructure {
public:
    static void Describe(ClassOf<DefenceStructure>& it);

    /// Of one shot.
    int damage = 50;
    /// Seconds between two scans.
    float detectionFrequency = 1;
    float detectionRadius = 5;
    /// Where it looks from, seen from its foot.
    Vector3 eye = Vector3::Up;

    Ref<ZelvorActor> target;
    bool isFiring = false;

protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    /// After every scan. Its target is now the first enemy that it sees and can aim at, or none; those within
    /// its reach come first.
    virtual void Engage() = 0;
    virtual bool IsWanted(Vector3 /*point*/) const { return true; }
    virtual bool IsInReach(const ZelvorActor& /*enemy*/) const { return true; }

    Ref<TurretAim> aim;

private:
    void BeginScan();
    void GoOnScanning();
    void EndScan(Ref<ZelvorActor> found);
    bool IsEnemy(const ZelvorActor& other) const;
    bool CanAimAt(Vector3 point) const;
    bool Sees(Vector3 point);

    float counter = 0;
    /// Whom this scan has still to look at, the next one last.
    std::vector<Ref<ZelvorActor>> unseen;
    bool isScanning = false;
};
