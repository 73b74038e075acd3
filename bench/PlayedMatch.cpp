/*
 * Follows a running match and keeps its figures. Of starts the player's routine, then lets the
 * story run a second at a time and calls Watch inside the game after each. Watch overwrites the
 * totals, such as kills and minerals, and keeps extremes, such as the highest wave and the least
 * health; until the end it also calls three watchers that compare this look with the one before.
 * Told puts the figures into a sentence.
 */
#include "bench/PlayedMatch.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <utility>

#include "engine/Game.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/MatchMode.h"
#include "game/match/waves/Onslaught.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/scripted/Senses.h"

namespace {

bool IsEnemyInSight() {
    constexpr float Far = 80;
    return std::ranges::any_of(Senses::Enemies(), [](const Ref<SceneObject>& enemy) {
        // The distance is compared first, so Sees is asked only about enemies nearer than 80.
        return Distance(enemy->transform.Position(), Senses::Feet()) < Far && Senses::Sees(*enemy);
    });
}

/// To the next base, or to a nest.
bool IsSentSomewhere() {
    return (MatchMode::played && MatchMode::played->HoldsWaves()) ||
           GameControllerBase::instance->waveManager->pendingSpawners > 0;
}

}  // namespace

void Need(const testing::AssertionResult& hasWorked) {
    if (!hasWorked)
        throw std::runtime_error(hasWorked.message());
}

PlayedMatch PlayedMatch::Of(Story& story, Story::Player& player, Character character, float atMost) {
    PlayedMatch match;
    const int experienceBefore = player.Ask([] { return AppSettings::instance->totalExpPoints; });
    player.game.Do([&] { player.scripted->Perform(PlayMatch(*player.scripted, character)); });
    // With the usual 20 minutes this makes at most 1200 looks. If the time runs out, hasEnded
    // stays false and Told says "not over".
    for (float second = 0; second < 60 * atMost && !match.hasEnded; ++second) {
        story.peers.Run(1);
        player.game.Do([&] { match.Watch(); });
    }
    // It lets go of all keys in its own time.
    story.peers.Run(1);
    // Waits only after a real end; when the time has run out, the routine may still be in the
    // middle of the match.
    if (match.hasEnded)
        story.peers.RunUntil(player.game, [&] { return !player.scripted->IsBusy(); });
    // Looks once more for totals that changed during the wait.
    player.game.Do([&] { match.Watch(); });
    // Watch stores the player's whole experience, so the subtraction has to follow the last look.
    // With 5800 before and 8700 after, 2900 remain.
    match.experience -= experienceBefore;
    return match;
}

void PlayedMatch::Watch() {
    const GameControllerBase& hub = *GameControllerBase::instance;
    const AppSettings& settings = *AppSettings::instance;
    hasEnded = settings.gameState == GameState::GameEnded;
    isWon = hasEnded && hub.LastGameWon;
    minutes = hub.gameDuration / 60;
    // The index counts from 0, the told wave from 1.
    wave = std::max(wave, hub.waveManager->currentWaveIndex + 1);
    if (const Ref<ZelvorActor> base = Onslaught::Base(); base && !hasEnded)
        leastHealth = std::min(leastHealth, base->HealthShare());
    // After the end, time without enemies and later deaths no longer count.
    if (!hasEnded) {
        WatchForEnemies();
        WatchForReturns();
        WatchForLosses();
    }
    const RoomPlayer& me = network->Room().Me();
    kills = PlayerKeys::Kills.Of(me).value_or(0);
    deaths = PlayerKeys::Deaths.Of(me).value_or(0);
    experience = settings.totalExpPoints;
    minerals = static_cast<int>(hub.availableResources());
    // Runs over the whole room but keeps one set of figures, enough for the single friend of a
    // plan. Figures of a friend who has left stay as last seen.
    for (const auto& [number, player] : network->Room().Players()) {
        if (number == me.number)
            continue;
        hasFriend = true;
        deathsOfFriend = PlayerKeys::Deaths.Of(player).value_or(0);
        mineralsOfFriend = static_cast<int>(PlayerKeys::Resources.Of(player).value_or(0));
    }
}

void PlayedMatch::WatchForEnemies() {
    const float now = GameControllerBase::instance->gameDuration;
    // Must come before lastSight moves, or the gap that ends with this look would be lost: last
    // sight at 40 s and an enemy at 55 s give 15 s. A gap still open counts too.
    longestQuiet = std::max(longestQuiet, now - lastSight);
    const bool isInSight = IsEnemyInSight();
    // Grows with each look until hasSeenEnemy is set below, so it stops at the look that first
    // finds an enemy. If none is ever seen, it is the time of the last look before the end.
    if (!hasSeenEnemy)
        untilFirstSight = now;
    hasSeenEnemy |= isInSight;
    if (isInSight || IsSentSomewhere())
        lastSight = now;
}

void PlayedMatch::WatchForReturns() {
    const float now = GameControllerBase::instance->gameDuration;
    // Stores the new state and gives back the old one, so that only a change between two looks
    // counts. Back at 100 s and dead at 112 s makes a life of 12 s. The first death is measured
    // from minus infinity, which gives infinity and leaves shortestLife as it was.
    const bool wasDead = std::exchange(isDead, ZelvorCharacter::Local()->IsDead);
    if (wasDead && !isDead)
        returnedAt = now;
    else if (isDead && !wasDead)
        shortestLife = std::min(shortestLife, now - returnedAt);
}

void PlayedMatch::WatchForLosses() {
    losses += int(std::ranges::count_if(FindAll<ZelvorActor>(), [&](const Ref<ZelvorActor>& actor) {
        const bool isBought = actor->actorType == ZelvorActor::ActorType::Structure || actor->talvecRef;
        // A fallen actor may be found again at later looks; comparing diedAt with the last look
        // counts it once.
        return isBought && actor->IsDead && actor->diedAt > lastLook && actor->IsOnLocalTeam();
    }));
    // Taken from the game's clock, not from gameDuration as in the other watchers, and only after
    // the count has used the old value.
    lastLook = Game::Current()->clock.Now();
}

std::string PlayedMatch::Told() const {
    char text[300];
    // Cuts off what goes beyond 299 characters; the parts added below are strings and have no such
    // limit.
    std::snprintf(
        text, sizeof text,
        "%s after %.1f min, in wave %d, with %d kills, %d deaths and %d things lost; the target was down to "
        "%.0f %%; "
        "%d experience, %d minerals left; the first enemy in sight after %.0f s, at most %.0f s of quiet",
        !hasEnded ? "not over"
        : isWon   ? "won"
                  : "lost",
        minutes, wave, kills, deaths, losses, 100 * leastHealth, experience, minerals, untilFirstSight,
        longestQuiet);
    std::string told = text;
    // Finite only if the player has died again after coming back at least once.
    if (std::isfinite(shortestLife))
        told += ", fell again " + std::to_string(int(shortestLife)) + " s after coming back";
    if (!hasFriend)
        return told;
    return told + (", the friend had " + std::to_string(deathsOfFriend) + " deaths and " +
                   std::to_string(mineralsOfFriend) + " minerals left");
}
