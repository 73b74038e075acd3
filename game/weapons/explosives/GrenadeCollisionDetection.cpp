/*
 * Sets off a live grenade when it meets something solid, a shield or something that takes damage,
 * unless that belongs to the thrower. Touches that begin, touches that last and entered triggers
 * all lead to Meet.
 */
#include "game/weapons/explosives/GrenadeCollisionDetection.h"

#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/force/EnergyShield.h"

void GrenadeCollisionDetection::Meet(Collider& other) const {
    VRGrenade& thisGrenade = *object.Get<VRGrenade>();
    // Lasting touches are tested again, so a grenade that already lies against something goes off
    // once its ring is out.
    if (!thisGrenade.ringDetached || !IsMine())
        return;
    const Ref<SceneObject> root = other.object.Root(), eyes = AskPlayer::Eyes();
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    const Ref<EnergyShield> shield = root->Get<EnergyShield>();
    // The roots are compared, so that hands and whatever hangs on the player count as the player's
    // own.
    const bool isOwn = (eyes && root == eyes->Root()) || (me && root.Get() == &me->object) ||
                       (shield && shield->caster == me);
    // Most triggers are only places, which nobody sees.
    const bool isThere = !other.IsTrigger() || shield || other.object.Get<ITakeDamage>();
    if (isThere && !isOwn)
        thisGrenade.Explode();
}
