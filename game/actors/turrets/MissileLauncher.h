#pragma once

#include "engine/sound/Sound.h"
#include "game/actors/turrets/Sockets.h"

class ZelvorActor;

/// Lets missiles go while it is on, from one socket after the other. Those of the owner's copy hurt.
class MissileLauncher : public Sockets {
public:
    static void Describe(ClassOf<MissileLauncher>& it);

    /// A template with a `HomingMissile`.
    Ref<SceneObject> missile;
    Sound launchSound;

    /// `shooter` is credited with it.
    void Launch(Ref<ZelvorActor> target, int damage, Ref<SceneObject> shooter);
};
