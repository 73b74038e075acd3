/*
 * Sends the bot from base to base and has it press their buttons. A mission check looks first for
 * an intruder at a base of the bot's own side, and goes on to the objective if there is none. The
 * objective outlasts the check, until the bot captures it or finds that its side holds it already.
 * A capture empties the objective and, a second or two later, has the purse buy a unit.
 */
#include "game/bots/BotAISupremacy.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/bots/BotPurse.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/objects/BaseActivator.h"

void BotAISupremacy::CheckMission(BotController& bot) {
    // Until the players have been counted in and have looked around, the first bases wait for them.
    constexpr float ArmsReach = 2.5f, HeadStart = 6;
    const int team = bot.myCharacter->teamId;
    for (const Ref<BaseActivator>& base : FindAll<BaseActivator>())
        if (const std::optional<Vector3> intruder = base->thisStructure->teamId == team
                                                        ? IntruderAt(bot, base->transform.Position())
                                                        : std::nullopt)
            return SetDestination(bot, *intruder);
    // If the bot's side holds all bases, TargetBase still returns one of them, so the choice is
    // made anew at each check.
    if (!lastObjective || lastObjective->thisStructure->teamId == team)
        lastObjective = TargetBase(bot);
    if (!lastObjective)
        return;
    const Vector3 button = lastObjective->transform.Position();
    // Height is left out, so a button above the bot's feet doesn't keep it out of reach.
    if (Distance(button.Flat(), transform.Position().Flat()) >= ArmsReach)
        return SetDestination(bot, button);
    // The bot stands and waits here with its objective kept, so a later check can press the button
    // once the six seconds are over.
    if (lastObjective->thisStructure->teamId == team ||
        GameControllerBase::instance->gameDuration < HeadStart)
        return;
    // The exchange empties the objective in the same step as the press, so the next check has to
    // choose again.
    std::exchange(lastObjective, nullptr)->BotActivate(team);
    Delay(dice->Float(1, 2), &BotAISupremacy::SpawnNewUnitDelayed);
}

Ref<BaseActivator> BotAISupremacy::TargetBase(const BotController& bot) const {
    // Lower is better: 0 for a base of nobody, whose team is negative, 1 for one of the rivals, 2
    // for the bot's own.
    const auto rank = [&](const Ref<BaseActivator>& base) {
        const int team = base->thisStructure->teamId;
        return team < 0 ? 0 : team != bot.myCharacter->teamId ? 1 : 2;
    };
    std::vector<Ref<BaseActivator>> bases = FindAll<BaseActivator>();
    if (bases.empty())
        return nullptr;
    // A filter that would drop all bases drops none. So the list never runs empty, and min and
    // Pick below have something to choose from.
    const auto avoid = [&](const auto& isWorse) {
        if (!std::ranges::all_of(bases, isWorse))
            std::erase_if(bases, isWorse);
    };
    avoid([&](const Ref<BaseActivator>& base) { return IsTaken(bot, base->transform.Position()); });
    const int best = rank(std::ranges::min(bases, {}, rank));
    avoid([&](const Ref<BaseActivator>& base) { return rank(base) != best; });
    // An earlier filter outweighs a later one. If the one free base has a rival beside it and a
    // base of the rivals stands empty, the rank has already left just the free one, and the bot
    // goes there in spite of the rival.
    avoid([&](const Ref<BaseActivator>& base) { return bool(RivalAt(bot, base->transform.Position())); });
    // Nobody runs past the one beside them, least of all at the start, when the rivals take theirs.
    constexpr float AtHand = 20;
    const auto distance = [&](const Ref<BaseActivator>& base) {
        return Distance(base->transform.Position(), transform.Position());
    };
    const Ref<BaseActivator> nearest = std::ranges::min(bases, {}, distance);
    // At a probability of 0.8, about one choice in five may go far, and even that one may draw the
    // nearest base.
    const bool goesFar = dice->Float() > bot.thisBotConfig.nearestGateDestinationProbability;
    return goesFar && distance(nearest) > AtHand ? dice->Pick(bases) : nearest;
}

void BotAISupremacy::SpawnNewUnitDelayed() {
    BotPurse& purse = *object.Get<BotPurse>();
    const bool wantsDroid = dice->Float() <= object.Get<BotController>()->thisBotConfig.talvecUnitsProbabilty;
    // MayBuy asks about the permission and not the price. If neither unit is allowed, TRepeater is
    // passed on all the same, and SpawnNewUnit refuses it.
    if (IsMine())
        purse.SpawnNewUnit(purse.MayBuy("CombatDroid") && (wantsDroid || !purse.MayBuy("TRepeater"))
                               ? "CombatDroid"
                               : "TRepeater");
}
