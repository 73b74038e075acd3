/*
 * Creates a missile at the current socket, hands it its target, damage and shooter, and moves on
 * to the next socket. While the launcher is off, nothing is launched and the socket stays.
 */
#include "game/actors/turrets/MissileLauncher.h"

#include "engine/objects/Create.h"
#include "engine/sound/Sounds.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/turrets/HomingMissile.h"

void MissileLauncher::Describe(ClassOf<MissileLauncher>& it) {
    it.Inherits<Sockets>();
    it.Field("missile", &MissileLauncher::missile);
    it.Field("launchSound", &MissileLauncher::launchSound);
}

void MissileLauncher::Launch(Ref<ZelvorActor> target, int damage, Ref<SceneObject> shooter) {
    if (!IsOn())
        return;
    const Transform& socket = Socket().transform;
    const Ref<HomingMissile> flying =
        Create(*missile, {.position = socket.Position(), .rotation = socket.Rotation()})
            ->Get<HomingMissile>();
    flying->target = target;
    // The copies on other peers fly and burst alike, but with 0 they hurt nobody.
    flying->damage = IsMine() ? damage : 0;
    flying->shooter = shooter;
    flying->launcher = ZelvorActor::Of(object);
    if (!launchSound.IsNone())
        sounds->PlayAt(launchSound, socket.Position(), 1, "Weapons");
    AdvanceSocket();
}
