/*
 * Turns the grenade on the same object into one that a gun has fired. It is live, under way and
 * trailing smoke from its creation; LaunchedBy then hands over the gun's damage and the shooter.
 * The smoke is an object of its own, which follows each frame and is left behind at the end.
 */
#include "game/weapons/explosives/GrenadeLauncherMod.h"

#include "engine/effects/Particles.h"
#include "engine/objects/Create.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/guns/VRGunHandler.h"

void GrenadeLauncherMod::Describe(ClassOf<GrenadeLauncherMod>& it) {
    it.Field("initialVelocity", &GrenadeLauncherMod::initialVelocity);
    it.Field("fuseTime", &GrenadeLauncherMod::fuseTime);
    it.Field("smoke", &GrenadeLauncherMod::smoke);
    it.Method("LaunchedBy", &GrenadeLauncherMod::LaunchedBy);
}

void GrenadeLauncherMod::OnCreated() {
    VRGrenade& grenade = *object.Get<VRGrenade>();
    // Nobody pulls a ring here, and without this the contact fuse would ignore the grenade.
    grenade.ringDetached = grenade.leverEjected = true;
    // The fuse is the grenade's own delay, and sets it off even if it hits nothing.
    grenade.Delay(fuseTime, &VRGrenade::Explode);
    object.Get<RigidBody>()->SetVelocity(transform.Forward() * initialVelocity);
    trail = Create(*smoke, {.position = transform.Position(), .rotation = transform.Rotation()});
}

void GrenadeLauncherMod::LaunchedBy(Ref<VRGunHandler> gun) {
    VRGrenade& grenade = *object.Get<VRGrenade>();
    grenade.damage = float(gun->damage);
    // The shooter is looked for above the gun's instigator, which must not be null.
    grenade.launchedBy = gun->Instigator()->GetAbove<ZelvorCharacter>();
}

void GrenadeLauncherMod::OnLateFrame() {
    // This runs late in the frame, so that the smoke takes the place the grenade has reached by
    // then.
    if (trail)
        trail->transform.SetPlace(transform.Position(), transform.Rotation());
}

void GrenadeLauncherMod::OnDisabled() {
    // The smoke is only stopped, not destroyed, so the puffs already in the air can fade.
    if (trail)
        trail->Get<Particles>()->Stop();
}
