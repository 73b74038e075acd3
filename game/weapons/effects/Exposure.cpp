/*
 * Turns chance touches of particles into steady damage by time. `Touch` opens or renews a short
 * span for an actor, and `Pass`, called as time goes by, turns the spans into ticks and hands them
 * out in batches. The watch lists let a stream notice players at all.
 */
#include "game/weapons/effects/Exposure.h"

#include "engine/effects/Particles.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"

namespace {

/// One particle counts for so long, which bridges the gaps between them.
constexpr float SecondsOfATouch = 0.15f;
/// Each hit is a call to every peer.
constexpr float TicksOfAHit = 9;

}  // namespace

void Exposure::Touch(ZelvorActor& victim) {
    const auto known = std::ranges::find(victims, Ref<ZelvorActor>(victim), &Victim::actor);
    if (known == victims.end())
        victims.push_back({victim, SecondsOfATouch});
    else
        known->secondsLeft = SecondsOfATouch;
}

void Exposure::Pass(float seconds, const std::function<void(ZelvorActor&, int)>& hurt) {
    for (Victim& victim : victims) {
        // No more than the span left is counted: one touch and a frame of 0.2 s give 0.15 * 90 =
        // 13.5 ticks, of which 13 are dealt.
        victim.ticks += std::min(seconds, victim.secondsLeft) * TicksASecond;
        victim.secondsLeft -= seconds;
        const int due = victim.ticks >= TicksOfAHit || victim.secondsLeft <= 0 ? Truncate(victim.ticks) : 0;
        // The fraction stays for the next batch. `hurt` must not call `Touch` on this object, as
        // the loop still refers into the list.
        victim.ticks -= float(due);
        if (due > 0 && victim.actor && !victim.actor->IsDead)
            hurt(*victim.actor, due);
    }
    std::erase_if(victims, [](const Victim& victim) { return victim.secondsLeft <= 0; });
}

void Exposure::WatchPlayers(Particles& stream) {
    stream.watched.clear();
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        if (stream.watched.size() < ParticleContacts::MostWatched)
            stream.watched.push_back(character->bodyCollider);
}

void Exposure::KeepWatchingPlayers(Component& listener) {
    const auto watch = [stream = listener.object.Get<Particles>()] { WatchPlayers(*stream); };
    watch();
    if (GameControllerBase::instance)
        GameControllerBase::instance->PlayersListUpdated.Add(listener, watch);
}
