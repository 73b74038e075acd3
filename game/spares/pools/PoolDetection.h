#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/SoundSource.h"

/// Keeps a copy quiet that is only made to fill a pool. Kept for what a `PoolManager` makes.
class PoolDetection : public Component {
public:
    static void Describe(ClassOf<PoolDetection>& it);

    Ref<SoundSource> audioSource;

private:
    void OnCreated() override;
};
