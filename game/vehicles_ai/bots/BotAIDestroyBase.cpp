/*
 * Chooses where a bot goes, by rank: an intruder at its own base comes first, then the rivals'
 * base, unless this bot is the guard. A guard that has rested walks to a random point 14 metres
 * from its base.
 */
#include "game/vehicles_ai/bots/BotAIDestroyBase.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerCTF.h"

void BotAIDestroyBase::CheckMission(BotController& bot) {
    constexpr float Round = 14;
    const Ref<GameControllerCTF> mode = FindFirst<GameControllerCTF>();
    if (!mode || !mode->TeamABase || !mode->TeamBBase)
        return;
    const bool isFirstSide = bot.myCharacter->teamId == 0;
    const Vector3 own = (isFirstSide ? mode->TeamABase : mode->TeamBBase)->transform.Position();
    const Vector3 rivals = (isFirstSide ? mode->TeamBBase : mode->TeamABase)->transform.Position();
    // Asked before StaysAtHome, so attackers turn back for an intruder as well.
    if (const std::optional<Vector3> intruder = IntruderAt(bot, own))
        SetDestination(bot, *intruder);
    else if (!StaysAtHome(bot))
        SetDestination(bot, rivals);
    else if (HasRested(bot))
        SetDestination(bot, own + Quaternion::Euler(0, dice->Float(0, 360), 0) * Vector3::Forward * Round);
}

bool BotAIDestroyBase::StaysAtHome(const BotController& bot) {
    // With a guard on either side a match might never end.
    constexpr float Longest = 150;
    // Past 150 of gameDuration the guard attacks like the rest, and so does a bot that helps
    // people.
    if (bot.HelpsPeople() || GameControllerBase::instance->gameDuration > Longest)
        return false;
    std::vector<int> comrades;
    for (const Ref<BotController>& one : FindAll<BotController>())
        if (one->myCharacter->teamId == bot.myCharacter->teamId)
            comrades.push_back(one->myCharacter->BotID);
    // Of the bots 3, 5 and 8 on one side, 3 stays. Each bot finds the same answer without asking
    // the others. A lone bot attacks, or nobody would.
    return comrades.size() > 1 && std::ranges::min(comrades) == bot.myCharacter->BotID;
}
