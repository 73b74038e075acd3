#pragma once

#include "game/weapons/parts/VRAttachment.h"

/// The attachment that holds a gun's cartridges. With a `DestroyIn` it goes when it has lain about so long.
class VRMagazine : public VRAttachment {
public:
    static void Describe(ClassOf<VRMagazine>& it);

    int clipSize = 10;
    bool infiniteAmmo = false;
    bool startFull = true;
    /// Putting it in feeds the chamber, also where that takes a pull of the slide.
    bool addBulletOnLoad = true;

    /// Its gun's research has changed `clipSize`, which happens once.
    bool isSized = false;
    /// It holds twice as much, for who changes it by hand.
    bool isDouble = false;

    /// 1 for one that never runs dry.
    int bulletCount() const { return infiniteAmmo ? 1 : count; }
    /// Kept between none and `clipSize`.
    void SetBulletCount(int bullets);
    /// False when it is empty.
    bool TakeBullet();
    /// False when it is full.
    bool AddBullet();

    void AttachToGunHandler(VRAttachmentReceiver& receiver, bool playSound = false) override;

protected:
    void OnCreated() override;
    void DetatchFromGunHandler(VRAttachmentReceiver& receiver) override;
    void OnLoose(bool isLoose) override;

private:
    int count = 0;
};
