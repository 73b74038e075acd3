/*
 * Remembers where a panel stands relative to the scene's player, or to the origin, and rebuilds
 * that place around the player's feet and heading whenever CharacterMountedEvent is raised.
 */
#include "game/menu/BeforeThePlayer.h"

#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

void BeforeThePlayer::Describe(ClassOf<BeforeThePlayer>& it) {
    it.Field("player", &BeforeThePlayer::player);
    it.Field("isBeforeOrigin", &BeforeThePlayer::isBeforeOrigin);
}

void BeforeThePlayer::OnCreated() {
    // The offsets are captured by value at creation, so each mounting starts from the scene's
    // layout and not from where the panel was last put.
    const Transform& seenFrom = player->transform;
    const Vector3 way = isBeforeOrigin ? transform.Position() : seenFrom.PointToLocal(transform.Position());
    const Quaternion turn =
        isBeforeOrigin ? transform.Rotation() : seenFrom.Rotation().Inverse() * transform.Rotation();
    player->CharacterMountedEvent.Add(*this, [this, way, turn] {
        // The rig's own front is that of the room in which a headset is worn.
        const Quaternion ahead = player->transform.Rotation() * RigTravel::Heading(*player);
        transform.SetPlace(RigTravel::Feet(*player) + ahead * way, ahead * turn);
    });
}
