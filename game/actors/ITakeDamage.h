#pragma once

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"
#include "game/actors/DamageType.h"

class SceneObject;
class ZelvorActor;
struct Hit;

/// What a weapon knows of its victim: an actor, or a hit box that hands the hit on to one.
///
/// Only the one peer that decides a hit calls these; the victim tells the others. The instigator is who
/// attacks, or any object below it; without one nothing happens. The causer is what carries the damage, such
/// as a shell, and may be none.
class ITakeDamage {
public:
    virtual ~ITakeDamage() = default;

    virtual Ref<ZelvorActor> GetDamagedActor() = 0;
    virtual void TakeDamage(int damageAmount, DamageType damageType, float impactForce,
                            Ref<SceneObject> instigator, Ref<SceneObject> causer) = 0;
    /// Of `hit` only the point and the normal count.
    virtual void TakePointDamage(int damageAmount, DamageType damageType, Vector3 damageDirection,
                                 const Hit& hit, float impactForce, Ref<SceneObject> instigator,
                                 Ref<SceneObject> causer) = 0;
};
