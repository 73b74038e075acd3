/*
 * Looks five times a second for a better target than the one that the bot's mind has, and hands it
 * to the mind's detection. Each candidate gets a remoteness, its distance weighted by what it is
 * and whether it has just shot at the bot, and the least one wins. OnHit feeds this by noting the
 * last attacker and the time, which count for two seconds.
 */
#include "game/bots/BotAttention.h"

#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotController.h"
#include "game/match/GameControllerBase.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"

void BotAttention::OnFirstFrame() {
    constexpr float Often = 0.2f;
    bot = object.Get<BotController>();
    bot->myCharacter->DamageEvent.Add(*this, &BotAttention::OnHit);
    Repeat(0, Often, &BotAttention::LookAround);
}

bool BotAttention::IsArriving(const ZelvorActor& rival) const {
    constexpr float Opening = 25;
    // IsPerson has to come first: it makes sure that there is a ZelvorCharacter, which the last
    // test uses without asking.
    return BotController::IsPerson(rival) && (GameControllerBase::instance->gameDuration < Opening ||
                                              rival.object.Get<ZelvorCharacter>()->HasJustReturned());
}

void BotAttention::OnHit() {
    // Just the latest attacker is kept. A second one takes the place of the first, whose fire then
    // no longer counts.
    attacker = ZelvorActor::Of(bot->myCharacter->LastHitBy);
    attackedAt = Game::Current()->clock.Now();
}

void BotAttention::LookAround() {
    // Who changed for every step would never hit anybody.
    constexpr float ClearlyNearer = 0.7f;
    const TalvecAISystem& mind = *bot->botTalvec;
    // While the bot runs for cover, its target is left as it is.
    if (!IsMine() || !mind.IsOn() || !mind.MayAct() || mind.evading)
        return;
    TalvecAIDetection& eyes = *mind.TalvecDetectionComponent;
    const Ref<ZelvorActor> target = bot->botTalvec->GetCurrentTargetActor();
    const bool hasTarget = target && !target->IsDead && !mind.TargetObstructed;
    // With a target at remoteness 20 the bar is 14, so a rival at 13 takes over and one at 15
    // doesn't. Without a target that is alive and in the open there is no bar, and the least
    // remote rival wins.
    float least = hasTarget ? ClearlyNearer * Remoteness(*target) : INFINITY;
    Ref<ZelvorActor> chosen;
    for (const Ref<ZelvorActor>& rival : livingActors->OthersWithin(
             mind.teamId, transform.Position(), static_cast<float>(mind.ExpandedDetectionRadius)))
        if (const float remoteness = Remoteness(*rival);
            remoteness < least && rival != target && IsEnemyOf(mind, *rival) && Notices(*rival) &&
            eyes.CalculateTargetValue(*rival) > 0 && !eyes.ObstructionBefore(*rival)) {
            least = remoteness;
            chosen = rival;
        }
    if (chosen)
        eyes.SetDetectedTargetAttacker(*chosen);
}

bool BotAttention::Notices(const ZelvorActor& rival) const {
    constexpr float Earshot = 10, HalfOfView = 65;
    const Vector3 way = rival.transform.Position() - transform.Position();
    // The view is a cone of 130 degrees in all, measured flat, so that a rival high above still
    // counts as ahead. Hearing goes by the full distance, height included.
    return way.Length() < Earshot || Angle(transform.Forward().Flat(), way.Flat()) < HalfOfView ||
           IsUnderFireOf(rival);
}

bool BotAttention::IsUnderFireOf(const ZelvorActor& rival) const {
    constexpr double Fresh = 2;
    return attacker.Get() == &rival && Game::Current()->clock.Now() - attackedAt < Fresh;
}

float BotAttention::Remoteness(const ZelvorActor& rival) const {
    constexpr float Shooting = 0.5f, Standing = 2, Person = 3;
    // The factors multiply. A person 10 m away counts as 30, or as 15 while shooting at the bot; a
    // building at 10 m counts as 20.
    return Distance(rival.transform.Position(), transform.Position()) *
           (IsUnderFireOf(rival) ? Shooting : 1) * (BotController::IsPerson(rival) ? Person : 1) *
           (rival.actorType == ZelvorActor::ActorType::Structure ? Standing : 1);
}
