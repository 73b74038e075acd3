/*
 * Goes down a list of duties at each call, and the first that fits sets the destination: a rival
 * near the own base, whoever shoots at its gate, guard duty, the march on the rivals' base, or a
 * wait in the middle. The march begins when `gameDuration` reaches the `peaceOfGates` of the bot's
 * skill. The gate's health is kept between calls to notice that it is under fire.
 */
#include "game/bots/BotAIDestroyBase.h"

#include <algorithm>
#include <utility>

#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/units/TalvecAISystem.h"

void BotAIDestroyBase::CheckMission(BotController& bot) {
    constexpr float Round = 14;
    const Ref<GameControllerCTF> mode = FindFirst<GameControllerCTF>();
    if (!mode || !mode->TeamABase || !mode->TeamBBase)
        return;
    const bool isFirstSide = bot.myCharacter->teamId == 0;
    const Vector3 own = (isFirstSide ? mode->TeamABase : mode->TeamBBase)->transform.Position();
    const Ref<SceneObject> goal = isFirstSide ? mode->TeamBBase : mode->TeamABase;
    const Vector3 rivals = goal->transform.Position();
    // Asked at each call, even if an intruder goes first, since it compares the health with that
    // of the call before.
    const Ref<ZelvorActor> besieger = BesiegerOf(*(isFirstSide ? mode->TeamABase : mode->TeamBBase));
    const bool besieges = GameControllerBase::instance->gameDuration >= bot.Skill().peaceOfGates;
    // The same condition as for the march below, so the value of the gate as a target changes in
    // the same call.
    bot.botTalvec->targetValues[goal->Get<ZelvorActor>()->actorNameId] = besieges ? 1 : -1;
    if (const std::optional<Vector3> intruder = IntruderAt(bot, own))
        SetDestination(bot, *intruder);
    else if (besieger && !IsPastHalfway(bot, own, rivals))
        SetDestination(bot, besieger->transform.Position());
    else if (StaysAtHome(bot)) {
        if (HasRested(bot))
            SetDestination(bot,
                           own + Quaternion::Euler(0, dice->Float(0, 360), 0) * Vector3::Forward * Round);
    } else if (besieges)
        SetDestination(bot, NextOnTheWay(bot, own, rivals));
    else if (HasRested(bot))
        SetDestination(bot, InTheMiddle(own, rivals));
}

// A loss of health since the last call renews `besiegedAt`. If the gate falls from 500 to 480 by
// second 100, its last attacker is reported until second 108, unless dead by then or the gate
// loses more.
Ref<ZelvorActor> BotAIDestroyBase::BesiegerOf(SceneObject& gate) {
    constexpr double Fresh = 8;
    const ZelvorActor& actor = *gate.Get<ZelvorActor>();
    const double now = Game::Current()->clock.Now();
    if (std::exchange(healthOfGate, actor.CurrentHealth) > actor.CurrentHealth)
        besiegedAt = now;
    const Ref<ZelvorActor> besieger = ZelvorActor::Of(actor.LastHitBy);
    return besieger && !besieger->IsDead && now - besiegedAt < Fresh ? besieger : nullptr;
}

bool BotAIDestroyBase::IsPastHalfway(const BotController& bot, Vector3 own, Vector3 rivals) {
    constexpr float AboutHalf = 0.42f;
    const Vector3 way = (rivals - own).Flat();
    // Compares the share of the way between the bases without a division; steps aside don't count.
    // With bases 100 m apart the limit is 4200, and a bot 50 m ahead has 5000.
    return Dot(bot.transform.Position() - own, way) > AboutHalf * way.LengthSquared();
}

Vector3 BotAIDestroyBase::NextOnTheWay(const BotController& bot, Vector3 own, Vector3 rivals) {
    constexpr float Aside = 0.2f;
    // Gives -1, 0 or 1: left, straight on or right. ID 4 after one respawn gives 5 % 3 - 1 = 1,
    // and the next respawn changes the route.
    const int flank = (bot.myCharacter->BotID + bot.currentRespawnNumber) % 3 - 1;
    if (flank == 0 || IsPastHalfway(bot, own, rivals))
        return rivals;
    const Vector3 way = (rivals - own).Flat();
    // The cross product is as long as the way itself, so at 100 m this lies 50 m ahead and 20 m
    // aside. The bot turns to the base at 42 percent, before it would stop here.
    return own + way / 2 + Cross(Vector3::Up, way) * (Aside * float(flank));
}

Vector3 BotAIDestroyBase::InTheMiddle(Vector3 own, Vector3 rivals) {
    constexpr float Nearest = 0.35f, Furthest = 0.6f, Aside = 0.2f;
    const Vector3 way = (rivals - own).Flat();
    // For bases 100 m apart: 35 to 60 m ahead, and up to 20 m to either side.
    return own + way * dice->Float(Nearest, Furthest) + Cross(Vector3::Up, way) * dice->Float(-Aside, Aside);
}

bool BotAIDestroyBase::StaysAtHome(const BotController& bot) {
    // With a guard on either side a match might never end.
    constexpr float Longest = 150;
    if (bot.HelpsPeople() || GameControllerBase::instance->gameDuration > Longest)
        return false;
    std::vector<int> comrades;
    for (const Ref<BotController>& one : FindAll<BotController>())
        if (one->myCharacter->teamId == bot.myCharacter->teamId)
            comrades.push_back(one->myCharacter->BotID);
    // The bot counts itself, so one without another bot on its team doesn't stay. The lowest ID
    // makes all agree on the same guard without a word between them.
    return comrades.size() > 1 && std::ranges::min(comrades) == bot.myCharacter->BotID;
}
