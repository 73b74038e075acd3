/*
 * Turns a unit to another side and back, with its looks, faction, relations and temper. A switch
 * saves what an alien was before, and the restoring puts that back, so the two have to come in
 * this order. Both read `teamId` as the side that the unit has now, and both end in `TakeSide`,
 * which sets its relation to players and restarts its behaviour.
 */
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/units/MatchForUnits.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIEventsManager.h"

// Has to run while `actorType` is not yet `Alien`, or it does nothing. Each run doubles the ranges
// of a Robot or Drone, say 20 to 40.
void TalvecAISystem::SetAsAlien() {
    if (actorType == ActorType::Alien)
        return;
    SetEnemySkin();
    if (actorNameId != ActorNameId::Robot && actorNameId != ActorNameId::Drone)
        return;
    for (int* range : {&DetectionRadius, &StartingDetectionRadius, &MaxChaseDistance, &StartingChaseDistance})
        *range *= 2;
    RangedAttackDistance *= 2;
}

void TalvecAISystem::SetEnemySkin() {
    if (const Ref<ActorVisualStatus> looks = object.Get<ActorVisualStatus>();
        looks && actorType != ActorType::Alien)
        looks->SetAlternativeSkin();
}

// Judged from the local player's team, so the same unit may look different on two peers.
void TalvecAISystem::SetEnemySkinPvP() {
    if (const Ref<ZelvorCharacter> player = ZelvorCharacter::Local(); player && player->teamId != teamId)
        SetEnemySkin();
}

void TalvecAISystem::SetNotifyAttack() {
    if (IsOnLocalTeam())
        notifyAttack = true;
}

UnitTuning::RelationType TalvecAISystem::RelationToPlayers() const {
    return PlayerFaction.empty() ? RelationType::Neutral : PlayerFaction.front().RelationTypeRef;
}

void TalvecAISystem::SetRelationToPlayers(RelationType relation) {
    if (PlayerFaction.empty())
        PlayerFaction.emplace_back();
    PlayerFaction.front().RelationTypeRef = relation;
}

void TalvecAISystem::OnTeamSwitched() {
    // Saved before it is overwritten with 0 below.
    originalFaction = CurrentFaction;
    const Ref<ControllableActor> orders = object.Get<ControllableActor>();
    if (actorType == ActorType::Alien) {
        isMindControlled = true;
        CurrentFaction = 0;
        originalRelations = std::exchange(FactionRelations, {1, 2, 0});
        ReportCapture(*this, true);
    } else if (orders) {
        orders->RefreshCommand();
    }
    goToTheBase = actorType != ActorType::Alien;
    // An alien that switches becomes a friend of the players. Others become their enemy only on
    // the alien team.
    TakeSide(actorType != ActorType::Alien && teamId == AlienTeam ? RelationType::Enemy
                                                                  : RelationType::Friendly);
}

void TalvecAISystem::OnTeamRestored(int /*formerTeam*/) {
    const Ref<ControllableActor> orders = object.Get<ControllableActor>();
    if (actorType == ActorType::Alien) {
        isMindControlled = false;
        CurrentFaction = originalFaction;
        FactionRelations = originalRelations;
        ReportCapture(*this, false);
        if (orders)
            orders->Destroy();
    } else if (orders) {
        // Cleared first, so that the refresh meets a unit that nobody controls.
        orders->controlledById = -1;
        orders->RefreshCommand();
    }
    goToTheBase = teamId == AlienTeam;
    TakeSide(teamId == AlienTeam ? RelationType::Enemy : RelationType::Friendly);
}

void TalvecAISystem::TakeSide(RelationType towardPlayers) {
    // The relation changes even for a dead unit, but the dead are not sent back into a behaviour.
    SetRelationToPlayers(towardPlayers);
    if (IsDead)
        return;
    doesNotAttack = false;
    StartingDestination = transform.Position();
    TalvecEventsManagerComponent->ChangeBehavior(CurrentBehavior::Aggressive);
    TalvecEventsManagerComponent->ChangeConfidence(ConfidenceType::Foolhardy);
    // Last, so that it starts with the new temper and destination.
    TalvecBehaviorsComponent->DefaultState();
}
