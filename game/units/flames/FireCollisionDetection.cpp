/*
 * Turns particle contacts into burns and damage. Two particle events, touches and entries, lead to
 * `OnParticleCollision`, which either lights the ground or burns and hurts an actor. Fires are lit
 * on every peer that sees the contact, while damage is dealt by the owner's copy alone.
 * `BeginBurst` must be called before each burst, as it renews the allowance of ground fires.
 */
#include "game/units/flames/FireCollisionDetection.h"

#include "engine/effects/Particles.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/units/UnitAttacks.h"
#include "game/weapons/effects/Exposure.h"
#include "game/weapons/effects/FireBurn.h"

void FireCollisionDetection::Describe(ClassOf<FireCollisionDetection>& it) {
    it.Field("damage", &FireCollisionDetection::damage);
    it.Field("burnPrefab", &FireCollisionDetection::burnPrefab);
    it.Field("maxBurn", &FireCollisionDetection::maxBurn);
}

void FireCollisionDetection::OnCreated() {
    talvecComponent = object.GetAbove<TalvecAISystem>();
    Particles& flame = *object.Get<Particles>();
    flame.Touched.Add(*this, [this](const ParticleTouch& touch) {
        if (touch.object && !touch.points.empty())
            OnParticleCollision(*touch.object, touch.points.front().position, touch.points.size());
    });
    flame.Entered.Add(*this, [this](const ParticleEntry& entry) {
        const Ref<ZelvorActor> player = entry.collider ? ZelvorActor::Of(entry.collider->object) : nullptr;
        // Entries by actors of its own team are dropped here, before `FriendlyFire` is looked at.
        if (player && player->teamId != talvecComponent->teamId && !entry.positions.empty())
            OnParticleCollision(entry.collider->object, entry.positions.front(), entry.positions.size());
    });
    Exposure::KeepWatchingPlayers(*this);
}

void FireCollisionDetection::BeginBurst() {
    instantiatedBurns = 0;
    Exposure::WatchPlayers(*object.Get<Particles>());
}

void FireCollisionDetection::OnParticleCollision(SceneObject& other, Vector3 point, std::size_t particles) {
    constexpr float ImpactForce = 100;
    const Ref<ZelvorActor> victim = ZelvorActor::Of(other);
    if (!victim) {
        // Ground fires are held down twice: by a draw, and by `maxBurn` for one burst. Fires on
        // actors don't count toward it.
        if (instantiatedBurns < maxBurn && dice->Int(0, 2) == 0) {
            ++instantiatedBurns;
            Ignite(nullptr, point);
        }
        return;
    }
    const bool isSpared = victim->teamId == talvecComponent->teamId && !AppSettings::instance->FriendlyFire;
    if (victim == talvecComponent || victim->IsDead || isSpared)
        return;
    // The fire hangs under its victim, so finding one there means that it burns already.
    if (!victim->object.GetBelow<FireBurn>())
        Ignite(victim->object, point);
    // Contacts come in groups, so damage grows with the particles: three at 10 each give 30 before
    // `ShotDamage`.
    if (IsMine())
        ArmourOf(*victim).TakeDamage(
            talvecComponent->attacks->ShotDamage(damage * static_cast<int>(particles)), DamageType::Fire,
            ImpactForce, talvecComponent->object, object);
}

void FireCollisionDetection::Ignite(Ref<SceneObject> parent, Vector3 point) {
    if (burnPrefab)
        Create(*burnPrefab, {.parent = parent, .position = point})->Get<FireBurn>()->instigator =
            talvecComponent->object;
}
