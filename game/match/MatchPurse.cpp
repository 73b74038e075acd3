#include "game/match/MatchPurse.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/multiplayer/replication/Properties.h"

bool MatchPurse::HasIncomeLeft(float earnedBefore) const {
    return mostIncome == 0 || earnedBefore <= mostIncome;
}

void MatchPurse::Earn(float seconds) {
    if (!HasIncomeLeft(earned))
        return;
    minerals += seconds * income;
    earned += seconds * income;
}

float MatchPurse::MostEarnedIn(float seconds) const {
    // Another game's clock may be a little ahead.
    constexpr float Ahead = 15;
    const float most = (seconds + Ahead) * income;
    return mostIncome == 0 ? most : std::min(most, mostIncome + Ahead * income);
}

void MatchPurse::PublishInTime(float seconds) {
    secondsToNextWord -= seconds;
    const float published = PlayerKeys::Resources.Of(network->Room().Me()).value_or(0);
    // Who leaves comes back with what was published last, so nothing is spent in silence.
    if (minerals < published || (secondsToNextWord < 0 && minerals != published))
        Publish();
}

void MatchPurse::Publish() {
    secondsToNextWord = 1;
    PlayerKeys::Resources.Write(network->Room().Me(), minerals);
}
