/*
 * Stands between units and the match, so that their code needn't know whether there is one. Each
 * function looks up the current match, its waves or the lessons when it is called, and does
 * nothing or answers no if they are absent. Summons and captures change the waves on the master
 * alone.
 */
#include "game/units/MatchForUnits.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/waves/WaveEnemy.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/units/TalvecAISystem.h"

namespace {

Ref<WaveManager> WavesOfMatch() {
    return GameControllerBase::instance ? GameControllerBase::instance->waveManager : nullptr;
}

}  // namespace

bool WavesHaveTarget() {
    const Ref<WaveManager> waves = WavesOfMatch();
    return waves && waves->target;
}

void AskWavesForGoal(TalvecAISystem& unit) {
    if (const Ref<WaveManager> waves = WavesOfMatch())
        waves->GetNewTarget(unit);
}

// Holds for a gate that is neither the waves' main target nor among the secondary ones, and only
// in modes that leave bases behind.
bool IsLeftBehind(const Ref<SceneObject>& target) {
    const Ref<WaveManager> waves = WavesOfMatch();
    const Ref<ZelvorActor> actor = ZelvorActor::Of(target);
    return waves && actor && actor->actorNameId == ZelvorActor::ActorNameId::WarpGate &&
           ModeNow().LeavesBasesBehind() && target != waves->target &&
           std::ranges::count(waves->secondaryTargets, target) == 0;
}

void ReportSeenEnemy(ZelvorActor::ActorNameId kind) {
    const Ref<GameControllerBase> match = GameControllerBase::instance;
    // Each kind is listed once, at its first sighting.
    if (match && std::ranges::count(match->seenEnemies, kind) == 0)
        match->seenEnemies.push_back(kind);
}

void ReportKill(ZelvorActor& killer, int points) {
    const Ref<GameControllerBase> match = GameControllerBase::instance;
    if (!match)
        return;
    // A bot that is a character scores under its own id. Other killers, such as a droid, score for
    // the bot that owns them, or for the owning player when `ownerBotId` is negative.
    if (const Ref<ZelvorCharacter> character = Cast<ZelvorCharacter>(killer); character && character->isBot)
        match->AddPlayerKill(killer.id, points, true);
    else
        match->AddPlayerKill(killer.ownerBotId >= 0 ? killer.ownerBotId : killer.ownerId, points, false);
}

void ReportDeath() {
    const Ref<OnBoardingManager> lessons = OnBoardingManager::instance;
    if (lessons && lessons->canPauseWaves && PlaceRules::Here().hasLessons)
        lessons->ShowReloadInstructions();
}

void ReportSummoned(TalvecAISystem& summoner, TalvecAISystem& helper) {
    const Ref<WaveManager> waves = WavesOfMatch();
    const Ref<WaveEnemy> enemy = summoner.object.Get<WaveEnemy>();
    // Helpers count only if their summoner is itself enlisted in the waves.
    if (!waves || !network->Room().IsMaster() || !enemy || !enemy->IsEnlisted())
        return;
    // The helper adds one to what is still to be killed, then takes over its summoner's goal and
    // damage bonus. It needs a `WaveEnemy` of its own.
    ++waves->pendingToKill;
    helper.object.Get<WaveEnemy>()->Enlist(summoner.defaultTargetPosition, true, 0, summoner.damageBonus,
                                           false);
}

void ReportCapture(TalvecAISystem& alien, bool isCaptured) {
    const Ref<WaveManager> waves = WavesOfMatch();
    if (!waves || !network->Room().IsMaster())
        return;
    if (isCaptured)
        waves->AddCapturedEnemy(alien);
    else
        waves->RemoveCapturedEnemy(alien);
}
