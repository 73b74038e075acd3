/*
 * Turns the contacts of an ice stream's particles into damage and icicles. Particles that enter or
 * touch an actor lead to Chill, which on the master notes the exposure and may grow an icicle
 * around the victim; particles that touch something else may leave one on the spot. OnFrame later
 * deals out the noted exposure as damage. BeginBurst starts a new breath and gives back the
 * allowance of ground icicles that the last one used up, while the pauses between freezes carry
 * over from breath to breath.
 */
#include "game/weapons/effects/IceCollisionDetection.h"

#include "engine/Game.h"
#include "engine/effects/Particles.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/effects/Icicle.h"

namespace {

constexpr float ForceOfIce = 100;
/// No icicle grows on the ground within so many metres of another.
constexpr float IcicleSpacing = 256;
/// From one freeze to the next. Without a moment to step out of the breath, nobody would ever leave it.
constexpr double SecondsBetweenFreezes = 9;

}  // namespace

void IceCollisionDetection::Describe(ClassOf<IceCollisionDetection>& it) {
    it.Field("damage", &IceCollisionDetection::damage);
    it.Field("icicleTemplate", &IceCollisionDetection::icicleTemplate);
    it.Field("maxBurn", &IceCollisionDetection::maxBurn);
}

void IceCollisionDetection::OnFirstFrame() {
    Particles& stream = *object.Get<Particles>();
    stream.Touched.Add(*this, &IceCollisionDetection::OnTouched);
    stream.Entered.Add(*this, &IceCollisionDetection::OnEntered);
    Exposure::KeepWatchingPlayers(*this);
}

void IceCollisionDetection::BeginBurst() {
    instantiatedBurns = 0;
    Exposure::WatchPlayers(*object.Get<Particles>());
}

void IceCollisionDetection::OnFrame() {
    exposure.Pass(FrameTime(), [this](ZelvorActor& victim, int ticks) {
        // An avatar takes the damage for its player; other victims take it themselves. With damage
        // 10, a victim with 3 ticks loses 30 in one call. If there is no source by now, these
        // ticks do nothing.
        const Ref<ZelvorCharacter> player = victim.object.Get<ZelvorCharacter>();
        if (const Ref<ZelvorActor> source = Source())
            DamageableComponent::ReceiverOn(player ? *player->Avatar : victim.object)
                ->TakeDamage(damage * ticks, DamageType::Fire, ForceOfIce, source->object, object);
    });
}

// The actor above in the hierarchy gets the credit; a stream that hangs on none is credited to
// this peer's own player. The result is null if there is neither.
Ref<ZelvorActor> IceCollisionDetection::Source() const {
    const Ref<ZelvorActor> above = ZelvorActor::Of(object);
    return above ? above : Ref<ZelvorActor>(ZelvorCharacter::Local());
}

void IceCollisionDetection::OnEntered(const ParticleEntry& entry) {
    if (const Ref<ZelvorActor> victim = ZelvorActor::Of(entry.collider->object))
        Chill(*victim);
}

void IceCollisionDetection::OnTouched(const ParticleTouch& touch) {
    if (const Ref<ZelvorActor> victim = ZelvorActor::Of(touch.object))
        return Chill(*victim);
    // Only the master grows ground icicles, and the dice thin them out further. A touch that is
    // turned down here, or by the spacing below, doesn't count toward maxBurn.
    if (!network->Room().IsMaster() || instantiatedBurns >= maxBurn || dice->Int(0, 2) == 1)
        return;
    const Vector3 place = touch.points.front().position;
    // Icicles around actors count as neighbours too, since the search takes in every kind. One at
    // 255 m blocks the place, one at exactly 256 m doesn't.
    for (const Ref<Icicle>& other : FindAll<Icicle>())
        if (Distance(other->transform.Position(), place) < IcicleSpacing)
            return;
    Grow(place);
    ++instantiatedBurns;
}

void IceCollisionDetection::Chill(ZelvorActor& victim) {
    const Ref<ZelvorActor> source = Source();
    // The source doesn't chill itself, and neither is a block of ice chilled, although it is an
    // actor too.
    if (!network->Room().IsMaster() || !source || source.Get() == &victim || victim.object.Get<Icicle>())
        return;
    const Ref<ZelvorCharacter> player = victim.object.Get<ZelvorCharacter>();
    // This comes before the checks for freezing, so that a victim who is jumping, already in ice
    // or within the pause still takes damage.
    exposure.Touch(victim);
    const double now = Game::Current()->clock.Now();
    // A player without an entry gets 0 from the map, so the first freeze needs no wait.
    if (victim.IsDead || victim.object.GetBelow<Icicle>() ||
        (player && (player->jumping || now < nextFreeze[victim.id])))
        return;
    // A player frozen at 20 s can be frozen again from 29 s on. Units have no such pause, and are
    // only spared while ice is on them.
    if (player)
        nextFreeze[victim.id] = now + SecondsBetweenFreezes;
    // The block is created at the victim's position first, and then hung on it on all peers by its
    // view.
    Grow(victim.transform.Position())->SetIcicleParent(victim.id);
}

Ref<Icicle> IceCollisionDetection::Grow(Vector3 place) const {
    return network->Create(icicleTemplate->Name(), place, Quaternion::Identity, OwnedBy::Room)->Get<Icicle>();
}
