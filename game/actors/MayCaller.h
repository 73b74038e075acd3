#pragma once

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"

class ZelvorActor;

/// What the sender of the remote call that is running may do to an actor. Handlers that are open to anyone
/// ask here, on every peer, and do nothing when the answer is no. The master and the actor's owner may do it
/// all.
namespace MayCaller {

/// Repair, heal, revive or improve it: whoever is on its side.
bool Help(const ZelvorActor& actor);
/// Hurt it in the name of `attacker`, which has to be the sender's own, on another side, and alive or only
/// just fallen. What somebody has left behind, such as a mine, strikes as long as that `carrier` stands.
bool Strike(const ZelvorActor& victim, Ref<ZelvorActor> attacker, Ref<ZelvorActor> carrier);
/// Say that what is its own is on this side: one of the players'.
bool Join(int team);
/// Lay hands on what is at this place: whose living body is within so many metres.
bool Reach(Vector3 place, float metres);

/// A side that players can be on in this mode. A player's side is a property, which that player can write.
bool IsForPlayers(int team);

}  // namespace MayCaller
