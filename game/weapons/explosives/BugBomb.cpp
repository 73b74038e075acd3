/*
 * Blows up an alien once on each peer, when it attacks or dies. An attack is noticed on every peer
 * but passed on by the owner alone, while a death reaches ExplodeBug through DeathEvent. Whichever
 * comes first disarms the charge. Each peer shows the blast, the owner deals the damage, and the
 * master sends out the small bugs.
 */
#include "game/weapons/explosives/BugBomb.h"

#include "engine/network/Network.h"
#include "game/units/MatchForUnits.h"
#include "game/units/TalvecAISystem.h"

namespace {

// Metres to its side at which a small bug appears, and to which it runs first.
constexpr float BroodGap = 1, BroodRun = 7;

}  // namespace

void BugBomb::Describe(ClassOf<BugBomb>& it) {
    it.Inherits<Charge>();
    it.Field("childs", &BugBomb::childs);
    it.Field("bugBody", &BugBomb::bugBody);
    it.Remote("ExplodeBug", &BugBomb::ExplodeBug, From::Owner);
}

void BugBomb::OnCreated() {
    bug = object.Get<TalvecAISystem>();
    bug->OnAttackEvent.Add(*this, &BugBomb::ExplodeByProximity);
    bug->DeathEvent.Add(*this, &BugBomb::ExplodeBug);
}

void BugBomb::ExplodeByProximity() {
    if (isArmed && IsMine())
        Call(To::All, &BugBomb::ExplodeBug);
}

void BugBomb::ExplodeBug() {
    // The charge is disarmed before anything else, because the ActorDeath below raises DeathEvent
    // and so leads back here.
    if (!std::exchange(isArmed, false))
        return;
    ShowExplosion(transform.Position());
    if (IsMine())
        HurtAround(*bug, object, Aim::AtFeet);
    if (childs > 0 && network->Room().IsMaster())
        Start(SpawnChilds());
    // Its own blast would count as friendly fire, and leave it alive.
    if (!bug->IsDead) {
        // The killer is cleared along with the health, so that nobody who hit it earlier is
        // credited with this death.
        bug->CurrentHealth = bug->KilledById = 0;
        bug->LastHitBy = nullptr;
        bug->ActorDeath();
    }
    // Only the body vanishes; the object has to stay, since SpawnChilds is still running on it.
    bugBody->SetActive(false);
}

Routine BugBomb::SpawnChilds() {
    // With 2 or more childs, the first appears after 0.1 s on the right and the second 0.6 s later
    // on the left.
    for (int i = 0; i < std::min(childs, 2); ++i) {
        co_await Seconds(i == 0 ? 0.1f : 0.6f);
        // The place is read after the wait, so it is where the bug is by then.
        const Vector3 place = transform.Position(), side = transform.Right() * (i == 0 ? 1.f : -1.f);
        const Ref<SceneObject> child =
            network->Create("BugBomb", place + side * BroodGap, transform.Rotation(), OwnedBy::Room);
        if (!child)
            co_return;
        TalvecAISystem& mind = *child->Get<TalvecAISystem>();
        ReportSummoned(*bug, mind);
        // The goal is measured from the bomb, so a small bug that appears at 1 m has 6 m to run.
        mind.SetNewDestination(place + side * BroodRun);
        mind.evade = true;
    }
}
