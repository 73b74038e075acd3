#pragma once

#include "game/units/TalvecAISystem.h"

/// A unit's blows and shots: when one may begin, and what it does when the clip comes to it. Every copy
/// shows them; only the owner's hurts.
class UnitAttacks : public Component {
public:
    static void Describe(ClassOf<UnitAttacks>& it);

    /// The one that its clip will deliver.
    UnitTuning::MeleeAttackClass blow;

    /// How near it goes with the weapon that it uses now.
    float Range() const;
    /// From its middle to the outline of its target, seen from above.
    float Gap() const;
    /// How much of that gap one with teeth or claws leaves when it strikes.
    float StrikingGap() const;
    bool IsInReach() const;

    /// Counts toward the next attack while it stands in reach, and makes it.
    void AttackWhenReady();
    /// Now, if it is time to and the target is before it.
    void Attack();
    /// Of the attack that is under way.
    void End();
    /// Also starts the wait for the next one anew.
    void Cancel();
    /// The blow falls, or the shot leaves.
    void Deliver();
    /// Fires the ability that is picked, now.
    void ShootAt(Vector3 point);

    /// Of one blow, with all bonuses.
    int GetDamageAmount() const;
    /// Of one shot, with all bonuses.
    int ShotDamage(int plain) const;

    /// One frame, for `TalvecAISystem`.
    void GoOn();

private:
    void OnCreated() override;

    /// Who waits long before the first shot at somebody doesn't just stand there.
    void ThreatenAtFirst();
    bool IsAimed();
    void PickAttack();
    void Begin();

    void AttackNetworked();
    void SwitchWeapons();
    bool GenerateCritOdds() const;
    /// With the bonus of its wave.
    int WithBonus(int damage) const;

    void SendTalvecDamage();
    void CreateTalvecProjectile();
    /// Where the muzzle of the model is, which may still be on its way to the target.
    Vector3 AsSeen(Vector3 muzzle);
    void Lob(Vector3 muzzle, Vector3 point);
    void SpawnProjectileToAllPlayers(int id);
    void ShowShot(Vector3 muzzle, Vector3 direction);

    Ref<TalvecAISystem> unit;
    /// Whom it has threatened last.
    Ref<SceneObject> threatened;
    /// Where the target was when the attack began.
    Vector3 aimPoint;
    float attackLeft = 0, switchDelay = 0;
    int abilityPickedCounter = 0;
    bool isOtherGunsTurn = false;
};
