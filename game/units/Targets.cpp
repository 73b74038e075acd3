/*
 * Answers what units ask about an actor before and while they fight it: whether it is an enemy,
 * whether they can get at it, where to aim and what takes the blow. The answers are worked out
 * afresh from the actor's present state, and nothing is stored here.
 */
#include "game/units/Targets.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/units/TalvecAISystem.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/weapons/effects/DamageableComponent.h"

// A player without an avatar, or one that is no `ZelvorCharacter`, falls through to the actor's
// own object.
Ref<SceneObject> TargetObjectOf(ZelvorActor& actor) {
    if (actor.actorType == ZelvorActor::ActorType::Player)
        if (const Ref<ZelvorCharacter> character = Cast<ZelvorCharacter>(actor);
            character && character->Avatar)
            return character->Avatar;
    return actor.object;
}

int ViewIdOf(Ref<SceneObject> object) {
    const Ref<NetworkView> view = object ? object->GetAbove<NetworkView>() : nullptr;
    return view ? view->id : 0;
}

bool IsWall(const ZelvorActor& actor) {
    const auto* structure = dynamic_cast<const ZelvorStructure*>(&actor);
    return structure && structure->structureType == ZelvorStructure::StructureType::Wall;
}

bool IsDeserted(const ZelvorActor& actor) {
    const auto seats =
        actor.actorType == ZelvorActor::ActorType::Vehicle ? actor.object.Get<VehicleSeats>() : nullptr;
    return seats && seats->IsDeserted();
}

bool IsEnemyOf(const TalvecAISystem& unit, const ZelvorActor& actor) {
    using Kind = ZelvorActor::ActorType;
    if (actor.IsDead || actor.isLandmark || &actor == &unit)
        return false;
    // Units are told apart by team alone, so `UseNonAITagRef` matters just for structures and
    // vehicles.
    if (actor.talvecRef)
        return actor.teamId != unit.teamId;
    if (actor.actorType != Kind::Player)
        return actor.teamId != unit.teamId && unit.UseNonAITagRef == UnitTuning::YesOrNo::Yes &&
               (actor.actorType == Kind::Structure ||
                (actor.actorType == Kind::Vehicle && !IsDeserted(actor)));
    if (actor.isInvisible || actor.isInVehicle)
        return false;
    // Nor could they hurt him yet.
    const auto* character = dynamic_cast<const ZelvorCharacter*>(&actor);
    if (unit.teamId == ZelvorActor::AlienTeam && character && character->HasJustReturned())
        return false;
    if (AppSettings::instance && AppSettings::instance->IsPlayingInVersusMode())
        return actor.teamId != unit.teamId;
    // Outside versus mode a player's team is not compared: the unit's relation to players decides,
    // and `SetRelationToPlayers` can change it.
    return unit.RelationToPlayers() == UnitTuning::RelationType::Enemy;
}

bool IsLowEnoughFor(const TalvecAISystem& unit, const ZelvorActor& actor) {
    constexpr float SlopeAllowance = 3;
    const float reach = unit.IsMeleeOnly() ? unit.AttackDistance : unit.RangedAttackDistance;
    // Only height counts here: with a reach of 5, a vehicle up to 8 above the unit is low enough,
    // and one below it is too.
    if (!unit.flyingRoot && actor.actorType == ZelvorActor::ActorType::Vehicle)
        return actor.transform.Position().y - unit.transform.Position().y <= reach + SlopeAllowance;
    if (unit.flyingRoot || !actor.talvecRef || !actor.talvecRef->flyingRoot)
        return true;
    // A flyer is measured at its `flyingRoot`, which can hang far above its own transform. This is
    // the full distance, so height and way along the ground share one reach.
    return Distance(actor.talvecRef->flyingRoot->transform.Position(), unit.transform.Position()) <= reach;
}

Vector3 AimPointOf(ZelvorActor& actor) {
    if (actor.talvecRef)
        return actor.talvecRef->HitPointTransform->transform.Position();
    // Buildings name their foot as the point to aim at.
    const Vector3 preferred = actor.GetPreferredTargetPoint();
    // Raised by half a unit when it coincides with the actor's position, so that shots don't go
    // into the ground.
    return IsNear(preferred, actor.transform.Position()) ? preferred + Vector3::Up * 0.5f : preferred;
}

ITakeDamage& ArmourOf(ZelvorActor& actor) {
    // Looked for on the target object, so a player's avatar can bring its own.
    if (const Ref<DamageableComponent> armour = TargetObjectOf(actor)->Get<DamageableComponent>())
        return *armour;
    return actor;
}
