#pragma once

#include <array>

#include "game/actors/ZelvorStructure.h"

class WeaponStation;

/// A gun on a structure that anybody may walk up to and man. It belongs beside a `WeaponStation`, on an
/// object with a view of its own, which passes to whoever has taken a handle last.
class RidableCannon : public Component {
public:
    static void Describe(ClassOf<RidableCannon>& it);

    /// It counts as a turret while the gun is manned, and else as a wall. The nearest one above unless set.
    Ref<ZelvorStructure> tower;
    /// They kick back: the right one, then the left one.
    std::vector<Ref<SceneObject>> barrels;

    /// Nobody can take it any more, and this player falls who stands at it.
    void DropCannon();

private:
    /// How far a barrel is behind its rest, in metres, and how fast it returns.
    struct Recoil {
        Vector3 rest;
        float back = 0, speed = 0;
    };

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;

    void AnnounceGrip();
    void TellNewcomer(int player);
    void HandToGunner();
    void SetGunner(int player);
    void DropGunner() const;
    void ApplyRecoil();

    // On every peer.
    void ChangeTowerStructureType(ZelvorStructure::StructureType type);

    Ref<WeaponStation> station;
    /// The number of a player; 0 while it is not manned.
    int gunner = 0;
    std::array<Recoil, 2> recoils;
};
