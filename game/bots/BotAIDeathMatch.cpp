/*
 * Chooses between two habits each time it is asked. A bot that helps people gets the place of the
 * nearest rival, updated at every call with no rest between; others, or one without living rivals,
 * rest and then walk to the next spawn point. The list of rivals is made once per call and serves
 * both.
 */
#include "game/bots/BotAIDeathMatch.h"

#include <algorithm>

#include "engine/maths/Vector.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"

void BotAIDeathMatch::CheckMission(BotController& bot) {
    const std::vector<Vector3> rivals = PlacesOfRivals(bot);
    if (bot.HelpsPeople() && !rivals.empty())
        return SetDestination(bot, NearestOf(rivals, transform.Position()));
    if (HasRested(bot))
        SetDestination(bot, NextPost(bot, rivals));
}

std::vector<Vector3> BotAIDeathMatch::PlacesOfRivals(const BotController& bot) {
    std::vector<Vector3> places;
    for (const Ref<ZelvorCharacter>& one : FindAll<ZelvorCharacter>())
        if (!one->IsDead && one->teamId != bot.myCharacter->teamId)
            places.push_back(one->transform.Position());
    return places;
}

// `places` must not be empty, as `std::ranges::min` has no result for that. Both callers check
// first.
Vector3 BotAIDeathMatch::NearestOf(const std::vector<Vector3>& places, Vector3 to) {
    return std::ranges::min(places, {}, [&](Vector3 place) { return Distance(place, to); });
}

Vector3 BotAIDeathMatch::NextPost(const BotController& bot, const std::vector<Vector3>& rivals) const {
    constexpr float AWalk = 20;
    std::vector<Vector3> posts;
    // The points of both sides count. Those within 20 m are left out, or the bot might choose the
    // one where it stands.
    for (const int side : {0, 1})
        for (const Ref<SceneObject>& point : GameControllerBase::instance->SpawnPointsOf(side))
            if (point && Distance(point->transform.Position(), transform.Position()) > AWalk &&
                !IsTaken(bot, point->transform.Position()))
                posts.push_back(point->transform.Position());
    // With its own position as the goal it stays, and looks again later.
    if (posts.empty())
        return transform.Position();
    // Two draws, and the one with a rival closer by wins: 10 m beats 40 m. This prefers busy posts
    // without sending every bot to the same one.
    const Vector3 one = dice->Pick(posts), other = dice->Pick(posts);
    if (rivals.empty())
        return one;
    const auto quiet = [&](Vector3 post) { return Distance(NearestOf(rivals, post), post); };
    return quiet(one) < quiet(other) ? one : other;
}
