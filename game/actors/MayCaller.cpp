#include "game/actors/MayCaller.h"

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/weapons/AskPlayer.h"

namespace MayCaller {
namespace {

/// Of all, where they are friends.
constexpr int PlayersTeam = 0;

bool IsAmongRivals() {
    return AppSettings::instance && AppSettings::instance->IsPlayingInVersusMode();
}

bool Decides(const Sender& caller) {
    return caller.isMaster || caller.isOwner;
}

/// What it has thrown, shot or set on fire may still be on its way when it falls.
bool CanStrike(const ZelvorActor& actor) {
    constexpr double SecondsOnTheWay = 5;
    return !actor.IsDead || Game::Current()->clock.Now() - actor.diedAt < SecondsOnTheWay;
}

}  // namespace

bool Help(const ZelvorActor& actor) {
    const Sender caller = network->Caller();
    if (Decides(caller))
        return true;
    if (!IsAmongRivals())
        return actor.teamId != ZelvorActor::AlienTeam;
    const Ref<ZelvorCharacter> helper = AskPlayer::CharacterOf(caller.player);
    return helper && helper->teamId == actor.teamId;
}

bool Join(int team) {
    return network->Caller().isMaster || IsForPlayers(team);
}

bool Strike(const ZelvorActor& victim, Ref<ZelvorActor> attacker, Ref<ZelvorActor> carrier) {
    const Sender caller = network->Caller();
    if (Decides(caller))
        return true;
    const auto strikes = [&](const Ref<ZelvorActor>& actor) {
        return actor && actor->ownerId == caller.player && CanStrike(*actor);
    };
    // Aliens are the master's alone.
    if (!attacker || attacker->ownerId != caller.player || !(strikes(attacker) || strikes(carrier)) ||
        attacker->actorType == ZelvorActor::ActorType::Alien)
        return false;
    // Where all players are friends, none can say to be on another side; only a Corruptor turns their units.
    if (!IsAmongRivals() && !attacker->isCorrupted)
        return !victim.IsSparedBy(PlayersTeam);
    // One that has been turned fights its owner's side, and its owner is credited all the same.
    return !victim.IsSparedBy((carrier && carrier->HasSwitchedTeam() ? carrier : attacker)->teamId);
}

bool Reach(Vector3 place, float metres) {
    const Sender caller = network->Caller();
    if (Decides(caller))
        return true;
    const Ref<ZelvorCharacter> body = AskPlayer::CharacterOf(caller.player);
    return body && !body->IsDead && Distance(body->transform.Position(), place) <= metres;
}

bool IsForPlayers(int team) {
    if (!IsAmongRivals())
        return team == PlayersTeam;
    return AppSettings::instance->IsPlayingInTeams() ? team == 0 || team == 1
                                                     : team >= 0 && team != ZelvorActor::AlienTeam;
}

}  // namespace MayCaller
