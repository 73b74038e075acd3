/*
 * Keeps a magazine's cartridge count and ties the magazine to its gun. Attaching and detaching
 * both update the gun's current magazine before the base class does its part.
 */
#include "game/weapons/parts/VRMagazine.h"

#include <algorithm>

#include "game/interaction/pool/DestroyIn.h"
#include "game/weapons/guns/VRGunHandler.h"

void VRMagazine::Describe(ClassOf<VRMagazine>& it) {
    it.Inherits<VRAttachment>();
    it.Field("clipSize", &VRMagazine::clipSize);
    it.Field("infiniteAmmo", &VRMagazine::infiniteAmmo);
    it.Field("startFull", &VRMagazine::startFull);
    it.Field("addBulletOnLoad", &VRMagazine::addBulletOnLoad);
}

void VRMagazine::OnCreated() {
    VRAttachment::OnCreated();
    count = startFull ? clipSize : 0;
}

void VRMagazine::SetBulletCount(int bullets) {
    // The inner max keeps the upper bound at 0 or more, as std::clamp needs it no lower than the
    // other. With a clipSize of 10, 12 becomes 10 and -1 becomes 0.
    count = std::clamp(bullets, 0, std::max(clipSize, 0));
}

bool VRMagazine::TakeBullet() {
    if (bulletCount() < 1)
        return false;
    // An endless magazine gets here even with a count of 0, and the clamp then keeps it from
    // reaching -1.
    SetBulletCount(count - 1);
    return true;
}

bool VRMagazine::AddBullet() {
    if (infiniteAmmo || count >= clipSize)
        return false;
    ++count;
    return true;
}

void VRMagazine::AttachToGunHandler(VRAttachmentReceiver& receiver, bool playSound) {
    VRGunHandler& gun = *receiver.gunHandler;
    gun.SetCurrentMagazine(*this);
    if (playSound)
        gun.PlaySound(gun.loadMagazine);
    VRAttachment::AttachToGunHandler(receiver, playSound);
}

void VRMagazine::DetatchFromGunHandler(VRAttachmentReceiver& receiver) {
    VRGunHandler& gun = *receiver.gunHandler;
    gun.SetCurrentMagazine(nullptr);
    gun.PlaySound(gun.unloadMagazine);
    VRAttachment::DetatchFromGunHandler(receiver);
}

void VRMagazine::OnLoose(bool isLoose) {
    if (const Ref<DestroyIn> end = item->Get<DestroyIn>())
        end->SetEnabled(isLoose);
}
