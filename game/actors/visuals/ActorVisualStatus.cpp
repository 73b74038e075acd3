/*
 * Makes visible what happens to an actor: wounds, target marks, corruption, armour, death and
 * return. OnCreated subscribes to the actor's events, and these drive most of it: damage and
 * healing refresh the bar and the damaged look, while death and respawn both pass through
 * SetVisualState, which switches colliders and body and undoes on return what death began. The
 * shared actorState keeps the bar hidden on the dead, lets a second death pass without effect and
 * holds back a dissolve that is overtaken by a respawn.
 */
#include "game/actors/visuals/ActorVisualStatus.h"

#include <algorithm>

#include "engine/effects/Particles.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/paths/Obstacle.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scenery/Model.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Tween.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/effects/Blast.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/visuals/ActorHealthBar.h"
#include "game/actors/visuals/Charring.h"
#include "game/actors/visuals/CorruptedVisualization.h"
#include "game/actors/visuals/Remains.h"
#include "game/actors/visuals/UI_CombatText.h"
#include "game/foundation/scripts/AutoDestroy.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/explosives/RadialExplosion.h"

namespace {

constexpr Colour LockedRed{1, 0.12f, 0.1f};
constexpr Colour ArmourPlate{0.5f, 0.53f, 0.58f};
/// Shorter for what begins late, so that it is over before the corpse is taken away.
constexpr float DissolveSeconds = 0.75f, ShortestDissolve = 0.4f;

// Null entries are skipped, and so are the meshes of the health bar, which would otherwise be
// outlined, painted and dissolved with the body. Inactive parts are included, so that they look
// right if they are switched on later.
std::vector<Ref<Drawn>> MeshesOf(const std::vector<Ref<SceneObject>>& parts) {
    std::vector<Ref<Drawn>> meshes;
    for (const Ref<SceneObject>& part : parts)
        if (part)
            for (const Ref<Drawn>& mesh : part->GetAllBelow<Drawn>(Inactive::Include))
                if (!mesh->object.GetAbove<ActorHealthBar>(Inactive::Include))
                    meshes.push_back(mesh);
    return meshes;
}

Colour ColourOfKiller(const ZelvorActor& victim) {
    // KilledById is looked up as an actor first, whose owner is then the player; if there is none,
    // it is taken for a player's number itself. For a victim with a talvecRef it is always taken
    // as the number. A player or character that cannot be found gives the default colour.
    const Ref<ZelvorActor> credited = victim.talvecRef ? nullptr : ZelvorActor::Find(victim.KilledById);
    const RoomPlayer* killer = network->Room().FindPlayer(credited ? credited->ownerId : victim.KilledById);
    const Ref<ZelvorCharacter> character =
        killer ? ZelvorCharacter::Find(PlayerKeys::CViewId.Of(*killer).value_or(0)) : nullptr;
    return character ? character->AssignedColour().value_or(Colour()) : Colour();
}

/// A gate that nobody holds has only gone dark.
bool StandsWhenDead(const SceneObject& object) {
    const Ref<ZelvorStructure> structure = object.Get<ZelvorStructure>();
    return structure && structure->structureType == ZelvorStructure::StructureType::CommandCenter &&
           ModeNow().isForBases;
}

}  // namespace

void ActorVisualStatus::Describe(ClassOf<ActorVisualStatus>& it) {
    it.Field("healthBarObject", &ActorVisualStatus::healthBarObject);
    it.Field("combatText", &ActorVisualStatus::combatText);
    it.Field("mesh", &ActorVisualStatus::mesh);
    it.Field("damagedGO", &ActorVisualStatus::damagedGO);
    it.Field("damageVisualPercent", &ActorVisualStatus::damageVisualPercent);
    it.Field("alternativeAccent", &ActorVisualStatus::alternativeAccent);
    it.Field("corruptedVisualizator", &ActorVisualStatus::corruptedVisualizator);
    it.Field("stunEffect", &ActorVisualStatus::stunEffect);
    it.Field("dieEffect", &ActorVisualStatus::dieEffect);
    it.Field("explosionDecalPrefab", &ActorVisualStatus::explosionDecalPrefab);
    it.Field("dieEffectTransform", &ActorVisualStatus::dieEffectTransform);
    it.Field("soot", &ActorVisualStatus::soot);
    it.Field("HideBodyOnDeath", &ActorVisualStatus::HideBodyOnDeath);
    it.Field("actor", &ActorVisualStatus::actor);
    it.Field("DespawnOnDeath", &ActorVisualStatus::DespawnOnDeath);
    it.Field("disableColliderOnDeath", &ActorVisualStatus::disableColliderOnDeath);
    it.Field("RagdollOnDeath", &ActorVisualStatus::RagdollOnDeath);
    it.Field("deadCollider", &ActorVisualStatus::deadCollider);
    it.Field("hasDissolve", &ActorVisualStatus::hasDissolve);
    it.Field("meshesToDissolve", &ActorVisualStatus::meshesToDissolve);
    it.Field("secondsToStartDissolving", &ActorVisualStatus::secondsToStartDissolving);
    it.Field("dissolveSoundEffect", &ActorVisualStatus::dissolveSoundEffect);
    it.Field("isRagdoll", &ActorVisualStatus::isRagdoll);
    it.Event("unitCorrupted", &ActorVisualStatus::unitCorrupted);
    it.Event("unitBackToNormal", &ActorVisualStatus::unitBackToNormal);
}

void ActorVisualStatus::OnCreated() {
    myActor = object.Get<ZelvorActor>();
    if (healthBarObject) {
        bar = healthBarObject->Get<ActorHealthBar>();
        bar->Hide();
    }
    myActor->DamageEvent.Add(*this, &ActorVisualStatus::ShowHealth);
    myActor->DeathEvent.Add(*this, &ActorVisualStatus::OnDeath);
    myActor->RespawnEvent.Add(*this, &ActorVisualStatus::OnRespawn);
    myActor->RestoreHealthEvent.Add(*this, &ActorVisualStatus::OnRestoreHealth);
    // These two events belong to this component, so raising them is enough to put the marker on or
    // take it off.
    unitCorrupted.Add(*this, &ActorVisualStatus::AddCorruptedVisualizator);
    unitBackToNormal.Add(*this, &ActorVisualStatus::RemoveCorruptedVisualizator);
}

// ---- Health

void ActorVisualStatus::UpdateHealthBarParams() {
    if (bar && AppSettings::instance->ShowEnemyHealthBar && actorState != VisualState::Dead)
        bar->Flash();
}

void ActorVisualStatus::ShowHealthBar(bool show) {
    // A dead actor's bar can be let go, but not held.
    if (bar)
        bar->Hold(show && actorState != VisualState::Dead);
}

void ActorVisualStatus::ShowHealth() {
    UpdateHealthBarParams();
    // The limit itself counts as damaged: at 0.5, an actor with 50 of 100 shows it, and healing to
    // 51 takes it away again.
    if (damagedGO && actorState != VisualState::Dead)
        damagedGO->SetActive(myActor->HealthShare() <= damageVisualPercent);
}

void ActorVisualStatus::SetHealth(float health) {
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp does
    // not allow. With a full health of 100, 120 becomes 100 and -3 becomes 0.
    myActor->CurrentHealth = std::clamp(RoundToEven(health), 0, std::max(myActor->StartingHealth, 0));
    myActor->SettleHealthSoon();
    ShowHealth();
}

void ActorVisualStatus::OnRestoreHealth() {
    // In modes for bases, health above 0 is enough to bring a dead actor back. The state has to
    // change before ShowHealth, which shows neither bar nor damage on the dead.
    if (ModeNow().isForBases && myActor->IsDead && myActor->CurrentHealth > 0) {
        myActor->IsDead = false;
        SetVisualState(VisualState::Alive);
    }
    ShowHealth();
}

void ActorVisualStatus::HighLightSelected() {
    if (bar)
        bar->Pulse();
}

void ActorVisualStatus::HighLightTarget() {
    UpdateHealthBarParams();
    HighLightSelected();
}

// ---- Marks and skins

void ActorVisualStatus::SetTargetLocked(bool newLocked) {
    // The mesh is tested first, so without one isLocked stays as it was. A repeated call with the
    // same value returns before it searches the meshes.
    if (!mesh || std::exchange(isLocked, newLocked) == newLocked)
        return;
    for (const Ref<Drawn>& part : MeshesOf({mesh}))
        part->outline = newLocked ? LockedRed : Colour{0, 0, 0, 0};
}

Ref<SceneObject> ActorVisualStatus::AddMarker(Colour colour) {
    if (!corruptedVisualizator)
        return {};
    // The bar hangs on whatever of the actor flies.
    SceneObject& below = healthBarObject ? *healthBarObject : object;
    // Hangs on the bar's parent and not on the bar, which is switched off and rescaled on its own
    // account and would take the marker with it.
    return CorruptedVisualization::Put(*corruptedVisualizator, healthBarObject ? *below.Parent() : object,
                                       below.transform.Position() + Vector3::Up, colour);
}

void ActorVisualStatus::AddCorruptedVisualizator() {
    // Needed when the actor is corrupted twice in a row. Otherwise the first marker would be left
    // behind, and the line below would store the notifyAttack already switched off, so that it
    // never came back on.
    RemoveCorruptedVisualizator();
    notifiedAttacks = std::exchange(myActor->notifyAttack, false);
    const Ref<ControllableActor> orders = object.Get<ControllableActor>();
    const Colour master = orders && orders->controlledBy ? orders->controlledBy->GetPlayerColor() : Colour();
    corruptedVisualizatorInstance = AddMarker(myActor->teamId == ZelvorActor::AlienTeam ? LockedRed : master);
}

void ActorVisualStatus::RemoveCorruptedVisualizator() {
    // Switches the notices on again only if corruption had switched them off; an actor that never
    // had them stays silent.
    if (std::exchange(notifiedAttacks, false))
        myActor->notifyAttack = true;
    if (corruptedVisualizatorInstance)
        corruptedVisualizatorInstance->Destroy();
}

Ref<SceneObject> ActorVisualStatus::AddStuntVisualizator() {
    return AddMarker(CorruptedVisualization::Stunned);
}

Ref<SceneObject> ActorVisualStatus::AddStunEffect() {
    SceneObject& middle = dieEffectTransform ? *dieEffectTransform : object;
    return stunEffect ? Create(*stunEffect, {.parent = middle, .position = middle.transform.Position()})
                      : nullptr;
}

void ActorVisualStatus::SetAlternativeSkin() {
    constexpr Colour AlienAccent{1, 0.1f, 0.62f}, AlienPlate{0.3f, 0.2f, 0.42f};
    if (!mesh)
        return;
    const bool isAlien = object.Get<ZelvorActor>()->teamId == ZelvorActor::AlienTeam;
    for (const Ref<Model>& model : mesh->GetAllBelow<Model>(Inactive::Include)) {
        model->accent = isAlien ? AlienAccent : alternativeAccent;
        // Only aliens get another body colour; for the others the accent alone changes.
        if (isAlien)
            model->SetColour("colour", AlienPlate, "Body");
    }
}

void ActorVisualStatus::SetArmour() {
    // Sets the scale instead of multiplying it, so a second call does not make the actor any
    // wider.
    transform.SetLocalScale({1.1f, 1, 1});
    for (const Ref<Drawn>& part : MeshesOf({mesh}))
        part->SetColour("colour", ArmourPlate, "Body");
}

// ---- Death

void ActorVisualStatus::OnDeath() {
    // Without this a repeated death would show the kill points and start the delays again.
    if (actorState == VisualState::Dead)
        return;
    ReturnSupply();
    RemoveCorruptedVisualizator();
    SetTargetLocked(false);
    ShowKillPoints();
    // These delays can start before the state changes, since SetVisualState cancels them only on
    // the way back to life.
    if (hasDissolve)
        Delay(secondsToStartDissolving, &ActorVisualStatus::StartDissolve);
    if (RagdollOnDeath)
        Delay(0.15f, &ActorVisualStatus::MakeItRagdollOnDeath);
    SetVisualState(VisualState::Dead);
}

void ActorVisualStatus::OnRespawn() {
    SetVisualState(VisualState::Alive);
}

void ActorVisualStatus::SetVisualState(VisualState newState) {
    const bool isDead = newState == VisualState::Dead;
    // The new state is stored in any case, but the rest runs only on a change between dead and not
    // dead. Respawning an actor that already lives therefore does nothing.
    if ((std::exchange(actorState, newState) == VisualState::Dead) == isDead)
        return;
    // Also that of a gate which goes on standing, or shots would not reach the nest in it.
    if (const Ref<Collider> collider = object.Get<Collider>(); collider && disableColliderOnDeath)
        collider->SetEnabled(!isDead);
    // Unlike the collider, the obstacle of a gate that goes on standing stays on, so that paths
    // still lead around it.
    if (const Ref<Obstacle> obstacle = object.Get<Obstacle>();
        obstacle && disableColliderOnDeath && !StandsWhenDead(object))
        obstacle->SetEnabled(!isDead);
    if (isDead) {
        ShowDeath();
        return;
    }
    // An actor that returns before these have run would otherwise dissolve or collapse while
    // alive.
    CancelDelays(&ActorVisualStatus::StartDissolve);
    CancelDelays(&ActorVisualStatus::MakeItRagdollOnDeath);
    CancelDelays(&ActorVisualStatus::DisableRagdollColliders);
    if (HideBodyOnDeath && actor)
        actor->SetActive(true);
    // Picks the same meshes as StartDissolve, the listed ones or else the whole body; a different
    // choice would leave some of them dissolved.
    if (hasDissolve)
        for (const Ref<Drawn>& part :
             MeshesOf(meshesToDissolve.empty() ? std::vector{mesh} : meshesToDissolve))
            part->SetFloat("dissolve", 0);
    // ShowDeath switched this off, so it is set anew from the health that the actor comes back
    // with.
    if (damagedGO)
        damagedGO->SetActive(myActor->HealthShare() <= damageVisualPercent);
}

// Gives back what the actor took up, but only on its owner's own peer and not for things of a bot.
// The exchange leaves 0 behind: with 20 in use and 5 for this actor, the first death makes it 15
// and the next one keeps it there. It cannot go below 0.
void ActorVisualStatus::ReturnSupply() const {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool takesSupply = myActor->actorType == ZelvorActor::ActorType::Bot ||
                             myActor->actorType == ZelvorActor::ActorType::Vehicle ||
                             object.Get<ZelvorStructure>();
    // Once: a shield dies again and again.
    if (rig && takesSupply && myActor->ownerId == network->Room().Me().number && myActor->ownerBotId < 0)
        rig->currentSupply = std::max(rig->currentSupply - std::exchange(myActor->actorSupply, 0.0f), 0.0f);
}

void ActorVisualStatus::ShowKillPoints() const {
    const Ref<ZelvorActor> killer = ZelvorActor::Of(myActor->LastHitBy);
    if (!combatText || !killer || killer == myActor || killer->actorType == ZelvorActor::ActorType::Alien ||
        !AppSettings::instance->showKillPoints)
        return;
    // The text appears where the bar is, if there is one, since the actor's own position can be
    // far below a body that flies.
    const Vector3 place = (healthBarObject ? healthBarObject->transform : transform).Position();
    UI_CombatText::At(*combatText, place)
        ->ShowKillPoints(myActor->killPoints, ColourOfKiller(*myActor),
                         myActor->killedBonus == ZelvorActor::KilledBonus::longShot);
}

void ActorVisualStatus::ShowDeath() {
    // Comes before the test for a standing gate, as its bar has to go too, while everything after
    // that test is only for what falls.
    if (bar)
        bar->Hide();
    if (StandsWhenDead(object))
        return;
    if (damagedGO)
        damagedGO->SetActive(false);
    if (DespawnOnDeath)
        object.Add<AutoDestroy>();
    // Not below the actor, which is taken away long before the smoke has cleared.
    if (dieEffect) {
        const Vector3 place = (dieEffectTransform ? dieEffectTransform->transform : transform).Position();
        const Ref<SceneObject> effect =
            Create(*dieEffect, {.position = place, .rotation = transform.Rotation()});
        // Fire and smoke that begin at the height of the chest reach down to the ground all the same.
        if (dieEffectTransform)
            for (const Ref<Particles>& source : effect->GetAllBelow<Particles>(Inactive::Include))
                source->floor = transform.Position().y;
        // Only when the body itself is hidden below; otherwise the remains and the body would be
        // seen together.
        if (const Ref<Remains> remains = effect->Get<Remains>(); remains && actor && HideBodyOnDeath)
            remains->Follow(*actor);
        const Ref<RadialExplosion> debris = effect->Get<RadialExplosion>();
        // The point lies two units in front of where hits show, so the debris is thrown from there
        // towards the back.
        const Ref<SceneObject> front = myActor->talvecRef ? myActor->talvecRef->HitEffectTransform : nullptr;
        // A machine mostly faces whoever shoots at it, and its pieces fly the other way.
        if (debris && front)
            debris->explodePos = front->transform.PointToWorld({0, 0, 2});
        if (const Ref<Model> body = mesh ? mesh->GetBelow<Model>() : nullptr; debris && body)
            debris->PaintLike(*body);
    }
    // A soot left at the default colour means that the body does not char.
    if (soot != Colour())
        BurnOut();
    if (HideBodyOnDeath && actor)
        actor->SetActive(false);
    // A foot often stands just inside the ground.
    MarkGround(explosionDecalPrefab, transform.Position() + Vector3::Up * 0.5f, 2.5f);
}

void ActorVisualStatus::BurnOut() {
    constexpr float Seconds = 0.8f;
    std::vector<Charring> parts;
    for (const Ref<Model>& model : mesh->GetAllBelow<Model>(Inactive::Include)) {
        model->SetFloat("glow", 0);
        parts.emplace_back(*model, *model, soot);
    }
    // The parts are captured by value because the tween goes on after this method has returned and
    // its vector is gone.
    StartTween(*this, "Burn out", Seconds, [parts](float progress) {
        for (const Charring& part : parts)
            part.Show(progress);
    });
}

void ActorVisualStatus::MakeItRagdollOnDeath() {
    const Ref<RigidBody> body = object.GetAbove<RigidBody>();
    if (!body)
        return;
    body->SetKinematic(false);
    // The actor's usual collider may have been switched off at death, so the falling body needs
    // this one to rest on the ground.
    if (deadCollider)
        deadCollider->Get<Collider>()->SetEnabled(true);
}

void ActorVisualStatus::StartDissolve() {
    // An actor that is soon taken away and lists no meshes of its own cannot finish a dissolve
    // here, so its mesh is handed over to the remains. Others stay and fade in the tween below.
    if (myActor->talvecRef && myActor->despawnOnDeath && meshesToDissolve.empty()) {
        myActor->RemainsLeft.Raise();
        Remains::Leave(*mesh, dissolveSoundEffect, myActor->actorSize == ZelvorActor::ActorSize::Big);
        return;
    }
    // Below the cries of those that still live.
    constexpr float Volume = 0.5f;
    if (!dissolveSoundEffect.IsNone())
        sounds->PlayAt(dissolveSoundEffect, transform.Position(), Volume, "Units");
    const auto parts = MeshesOf(meshesToDissolve.empty() ? std::vector{mesh} : meshesToDissolve);
    const MatchTuning tuning = AppSettings::instance ? MatchTuning(*AppSettings::instance) : MatchTuning();
    // What is left until the corpse is taken away, kept between 0.4 and 0.75 seconds. With 4
    // seconds in all, a start at 1 leaves 3 and gives 0.75, one at 3.5 gives 0.5, and one at 3.8
    // gives 0.4.
    const float left = tuning.CharactersDefaultDespawnTime - secondsToStartDissolving;
    StartTween(*this, "Dissolve", std::clamp(left, ShortestDissolve, DissolveSeconds),
               [this, parts](float progress) {
                   // A part can be gone before the tween ends, and the actor can be alive again.
                   // Without the test of the state, the tween would write over the 0 that
                   // SetVisualState has set on return.
                   for (const Ref<Drawn>& part : parts)
                       if (part && actorState == VisualState::Dead)
                           part->SetFloat("dissolve", progress);
               });
    // Waits for the longest dissolve, so the colliders do not go before the body has faded. A
    // return to life cancels it.
    if (isRagdoll)
        Delay(DissolveSeconds, &ActorVisualStatus::DisableRagdollColliders);
}

void ActorVisualStatus::DisableRagdollColliders() {
    for (const Ref<Collider>& collider : object.GetAllBelow<Collider>())
        collider->SetEnabled(false);
}
