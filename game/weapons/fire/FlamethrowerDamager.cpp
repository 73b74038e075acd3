#include "game/weapons/fire/FlamethrowerDamager.h"

#include "engine/effects/Particles.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/effects/FireBurn.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

constexpr float ForceOfFlames = 100;
/// Metres between two fires of one burst.
constexpr float FireSpacing = 1.2f;

}  // namespace

void FlamethrowerDamager::Describe(ClassOf<FlamethrowerDamager>& it) {
    it.Field("damage", &FlamethrowerDamager::damage);
    it.Field("maxBurn", &FlamethrowerDamager::maxBurn);
    it.Field("burnPrefab", &FlamethrowerDamager::burnPrefab);
    it.Field("groundBurnPrefab", &FlamethrowerDamager::groundBurnPrefab);
}

void FlamethrowerDamager::OnCreated() {
    gun = object.GetAbove<VRGunHandler>(Inactive::Include);
    Particles& flame = *object.Get<Particles>();
    flame.Touched.Add(*this, [this](const ParticleTouch& touch) {
        if (touch.object && !touch.points.empty())
            Reach(*touch.object, touch.points.front().position);
    });
    flame.Entered.Add(*this, [this](const ParticleEntry& entry) {
        if (entry.collider && !entry.positions.empty())
            Reach(entry.collider->object, entry.positions.front());
    });
    Exposure::KeepWatchingPlayers(*this);
}

void FlamethrowerDamager::BeginBurst() {
    fires.clear();
    Exposure::WatchPlayers(*object.Get<Particles>());
}

void FlamethrowerDamager::OnFrame() {
    exposure.Pass(FrameTime(), [this](ZelvorActor& victim, int ticks) { Hurt(victim, ticks); });
}

void FlamethrowerDamager::Reach(SceneObject& other, Vector3 point) {
    const Ref<ZelvorActor> victim = ZelvorActor::Of(other), shooter = ZelvorActor::Of(gun->Instigator());
    if (other.Root() == object.Root() || (victim && (victim == shooter || victim->IsDead)))
        return;
    if (!victim)
        return LightScenery(point);
    if (IsMine())
        exposure.Touch(*victim);
    const bool isSpared =
        shooter && shooter->teamId == victim->teamId && !AppSettings::instance->FriendlyFire;
    const bool flies = victim->talvecRef && victim->talvecRef->flyingRoot;
    if (isSpared || flies || victim->object.GetBelow<FireBurn>())
        return;
    const Vector3 place = victim->talvecRef ? victim->GetPreferredTargetPoint() : point;
    Create(*burnPrefab, {.parent = victim->object, .position = place})->Get<FireBurn>()->instigator =
        gun->Instigator();
}

void FlamethrowerDamager::LightScenery(Vector3 point) {
    const auto isNear = [&](Vector3 fire) { return Distance(fire, point) < FireSpacing; };
    if (std::ssize(fires) >= maxBurn || std::ranges::any_of(fires, isNear) || dice->Int(0, 2) == 1)
        return;
    fires.push_back(point);
    Create(*groundBurnPrefab, {.position = point});
}

void FlamethrowerDamager::Hurt(ZelvorActor& victim, int ticks) {
    DamageableComponent::ReceiverOn(victim.object)
        ->TakeDamage(damage * ticks, DamageType::Fire, ForceOfFlames, gun->Instigator(), object);
}
