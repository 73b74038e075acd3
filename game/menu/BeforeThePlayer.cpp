#include "game/menu/BeforeThePlayer.h"

#include "game/player/ZelvorPlayerController.h"

void BeforeThePlayer::Describe(ClassOf<BeforeThePlayer>& it) {
    it.Field("player", &BeforeThePlayer::player);
}

void BeforeThePlayer::OnCreated() {
    const Vector3 way = player->transform.PointToLocal(transform.Position());
    const Quaternion turn = player->transform.Rotation().Inverse() * transform.Rotation();
    player->CharacterMountedEvent.Add(*this, [this, way, turn] {
        transform.SetPlace(player->transform.PointToWorld(way), player->transform.Rotation() * turn);
    });
}
