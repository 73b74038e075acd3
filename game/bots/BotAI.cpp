/*
 * Once a second `Think` lets the derived class choose in `CheckMission` where a bot without a
 * fight goes, and `SetDestination` hands that to the bot's mind if it is new. The other methods
 * answer questions about places and about who is on the way, mostly from the state of the minds
 * themselves; `leavesAt` is all that is kept here.
 */
#include "game/bots/BotAI.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotController.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/UnitTuning.h"

void BotAI::Think() {
    BotController& bot = *object.Get<BotController>();
    const TalvecAISystem& mind = *bot.botTalvec;
    if (mind.IsOn() && GameControllerBase::IsRunning() && !mind.IsInCombat() &&
        mind.m_NavMeshAgent->IsOnGround())
        CheckMission(bot);
}

// One that has lost its path doesn't count as under way, so `SetDestination` may send it to the
// same place again.
bool BotAI::IsUnderWay(const BotController& bot) {
    const TalvecAISystem& mind = *bot.botTalvec;
    return mind.WanderTypeRef == UnitTuning::WanderType::Destination && mind.m_NavMeshAgent->HasPath() &&
           !mind.AIReachedDestination;
}

// Living comrades still on the way hold a place. Once one has arrived, others may choose it.
bool BotAI::IsTaken(const BotController& bot, Vector3 place) {
    constexpr float Same = 10;
    return std::ranges::any_of(FindAll<BotController>(), [&](const Ref<BotController>& one) {
        return one.Get() != &bot && one->myCharacter->teamId == bot.myCharacter->teamId &&
               !one->myCharacter->IsDead && IsUnderWay(*one) &&
               Distance(one->botTalvec->SingleDestination, place) < Same;
    });
}

// Has to be asked while the bot walks: each call then moves `leavesAt` 2 to 6 seconds ahead, and
// the last value counts after the arrival. A bot that has not walked yet may leave at once.
bool BotAI::HasRested(const BotController& bot) {
    constexpr float ShortestRest = 2, LongestRest = 6;
    const double now = Game::Current()->clock.Now();
    if (IsUnderWay(bot))
        leavesAt = now + dice->Float(ShortestRest, LongestRest);
    return now >= leavesAt;
}

// The first one found, which need not be the nearest.
Ref<ZelvorCharacter> BotAI::RivalAt(const BotController& bot, Vector3 place) {
    constexpr float About = 25;
    for (const Ref<ZelvorCharacter>& one : FindAll<ZelvorCharacter>())
        if (!one->IsDead && one->teamId != bot.myCharacter->teamId &&
            Distance(one->transform.Position(), place) < About)
            return one;
    return nullptr;
}

// The 60 m are from the bot to the place, not to the rival, who may be up to 25 m beyond it and so
// 85 m away.
std::optional<Vector3> BotAI::IntruderAt(const BotController& bot, Vector3 place) {
    constexpr float NearEnough = 60;
    if (Distance(bot.transform.Position(), place) > NearEnough)
        return {};
    if (const Ref<ZelvorCharacter> rival = RivalAt(bot, place))
        return rival->GetFollowPosition();
    return {};
}

void BotAI::SetDestination(BotController& bot, Vector3 place) {
    constexpr float Within = 15;
    TalvecAISystem& mind = *bot.botTalvec;
    const std::optional<Vector3> ground = Paths::instance->NearestPoint(place, Within);
    // Without ground within 15 m the bot keeps what it was doing. The second test matters as
    // missions repeat their wish every second, and a walk to the same point shouldn't begin anew.
    if (!ground || (IsUnderWay(bot) && IsNear(mind.SingleDestination, *ground)))
        return;
    mind.m_NavMeshAgent->stoppingDistance = mind.StoppingDistance;
    mind.TalvecEventsManagerComponent->ChangeWanderType(UnitTuning::WanderType::Destination);
    mind.TalvecEventsManagerComponent->HeadFor(*ground);
}
