#pragma once

#include "game/actors/ZelvorStructure.h"

class WeaponStation;

/// A gun on a structure that anybody may walk up to and man. It belongs beside a `WeaponStation`, on an
/// object with a view of its own, which passes to whoever has taken a handle last.
class RidableCannon : public Component {
public:
    static void Describe(ClassOf<RidableCannon>& it);

    /// It counts as a turret while the gun is manned, and else as a wall. The nearest one above unless set.
    Ref<ZelvorStructure> tower;

    /// Nobody can take it any more, and this player falls who stands at it.
    void DropCannon();

private:
    void OnCreated() override;
    void OnDisabled() override;

    void AnnounceGrip();
    void TellNewcomer(int player);
    void HandToGunner();
    void SetGunner(int player);
    void DropGunner() const;

    // On every peer.
    void ChangeTowerStructureType(ZelvorStructure::StructureType type);

    Ref<WeaponStation> station;
    /// The number of a player; 0 while it is not manned.
    int gunner = 0;
    /// By this player.
    bool wasHeld = false;
};
