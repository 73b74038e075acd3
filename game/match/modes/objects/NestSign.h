#pragma once

#include "engine/objects/SceneObject.h"

class AlienSpawner;

/// Where the players are to destroy nests, it stands over the one that is nearest to this player.
class NestSign : public Component {
public:
    static void Describe(ClassOf<NestSign>& it) { it.Field("sign", &NestSign::sign); }

    /// What is seen of it.
    Ref<SceneObject> sign;

private:
    void OnFrame() override;

    static bool IsWanted(const AlienSpawner& nest);
    static Ref<AlienSpawner> NearestNest();

    float secondsToLook = 0;
};
