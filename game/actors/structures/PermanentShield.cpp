/*
 * Every peer counts the time that a broken shield has left, but only the owner acts on it, by
 * reviving the shield or destroying it; the owner also mends it while it stands. The rest follows
 * events: damage shows the effect, revival refills the health, and the generator's death ends the
 * shield.
 */
#include "game/actors/structures/PermanentShield.h"

#include <algorithm>

#include "engine/effects/Particles.h"
#include "engine/network/Network.h"
#include "game/actors/LivingActors.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/modes/GameControllerProtect.h"

void PermanentShield::Describe(ClassOf<PermanentShield>& it) {
    it.Inherits<ZelvorStructure>();
    it.Field("regenValue", &PermanentShield::regenValue);
    it.Field("regenTimer", &PermanentShield::regenTimer);
    it.Field("reviveTimer", &PermanentShield::reviveTimer);
    it.Field("shieldFxGo", &PermanentShield::shieldFxGo);
    it.Field("reviveEffect", &PermanentShield::reviveEffect);
    it.Field("generator", &PermanentShield::generator);
    it.Field("spawnerShield", &PermanentShield::spawnerShield);
}

void PermanentShield::OnFirstFrame() {
    // Has to come first, since the health and both counters are copied from values that it
    // changes.
    FitDifficulty();
    CurrentHealth = StartingHealth;
    regenCounter = regenTimer;
    reviveCounter = reviveTimer;
    DamageEvent.Add(*this, &PermanentShield::ShowFX);
    StructureRevived.Add(*this, &PermanentShield::RevivedStructure);
    if (generator)
        generator->DeathEvent.Add(*this, &PermanentShield::DestroyShield);
}

// With the defaults of 10 health and 15 seconds, Easy gives 3 and 60, Normal 5 and 45; the
// division drops the remainder. Other difficulties keep the template's values.
void PermanentShield::FitDifficulty() {
    if (AppSettings::instance->difficulty == AppSettings::Difficulty::Easy) {
        StartingHealth /= 2;
        reviveTimer *= 4;
        regenValue /= 3;
    } else if (AppSettings::instance->difficulty == AppSettings::Difficulty::Normal) {
        reviveTimer *= 3;
        regenValue /= 2;
    }
}

// The countdown is subtracted before ownership is tested, so it runs on all peers and a new owner
// goes on from the same point.
void PermanentShield::OnFrame() {
    if (!IsDead) {
        reviveCounter = reviveTimer;
        if (CurrentHealth < StartingHealth && IsMine())
            Regenerate();
    } else if ((reviveCounter -= FrameTime()) <= 0 && IsMine()) {
        ComeBack();
    }
}

void PermanentShield::Regenerate() {
    const Ref<GameControllerProtect> escort = GameControllerProtect::Escort();
    // While no game is in progress, or the escort rests at a checkpoint, it mends in one go and
    // not in steps.
    if (AppSettings::instance->gameState != GameState::GameInProgress || (escort && escort->isAtCheckPoint)) {
        RestoreHealthToActor(StartingHealth);
    } else if ((regenCounter -= FrameTime()) <= 0) {
        regenCounter = regenTimer;
        RestoreHealthToActor(regenValue);
    }
}

void PermanentShield::ComeBack() {
    if (spawnerShield && !CoversNest())
        DestroyShield();
    else
        ReviveStructure();
}

bool PermanentShield::CoversNest() const {
    constexpr float Reach = 2;
    return std::ranges::any_of(
        livingActors->Within(transform.Position(), Reach),
        [](const Ref<ZelvorActor>& actor) { return actor->actorNameId == ActorNameId::Spawner; });
}

void PermanentShield::RevivedStructure() {
    // Set before the event is raised, so that listeners read the full health.
    CurrentHealth = StartingHealth;
    RestoreHealthEvent.Raise();
    if (reviveEffect)
        reviveEffect->Play();
}

void PermanentShield::ShowFX() {
    // Steady while it is under attack: many bites must not make it flicker.
    constexpr float SecondsAfterLastHit = 1;
    if (!shieldFxGo)
        return;
    shieldFxGo->SetActive(true);
    // Each hit starts the second anew: after hits at 0 and 0.7 the effect ends at 1.7, not at 1.
    CancelDelays(&PermanentShield::StopShield);
    Delay(SecondsAfterLastHit, &PermanentShield::StopShield);
}

// Needs no test for a missing effect, as it is only scheduled once `ShowFX` has found one.
void PermanentShield::StopShield() {
    shieldFxGo->SetActive(false);
}

void PermanentShield::DestroyShield() {
    if (IsMine())
        network->Destroy(object);
}
