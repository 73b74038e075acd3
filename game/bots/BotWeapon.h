#pragma once

#include <string>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

class BotController;
class ZelvorActor;
class VRGunHandler;

/// A bot's gun. The master creates it, keeps it on the target, and fires a burst at each attack of the bot's
/// mind.
class BotWeapon : public Component {
public:
    static void Describe(ClassOf<BotWeapon>& it);

    // ---- Set by the template

    /// A template.
    std::string gun;
    /// What swings toward the target, with the hands; and the place of the gun on it.
    Ref<SceneObject> arms, weaponAttachPoint;
    /// In seconds.
    float minBurstTime = 0.5f, maxBurstTime = 1;

    /// None until it has arrived.
    Ref<VRGunHandler> equippedWeapon;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void InstantiateBotWeaponNetworked(int viewId);
    void OnTalvecAttack();
    void PullTrigger();
    void StopAttack();
    void FollowTarget();
    void Aim();
    Vector3 CalculateAimTarget() const;

    Ref<BotController> bot;
    bool isFiring = false;
    /// Whom it has in its sights, and where these are.
    Ref<ZelvorActor> sighted;
    Vector3 sights;
};
