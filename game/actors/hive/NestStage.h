#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// On each look of a nest, beside its animator: hands the events of its clips to the `AlienSpawner` above.
class NestStage : public Component {
public:
    static void Describe(ClassOf<NestStage>& it);

    /// Played by the `SoundSource` beside it.
    Sound birthSound;

private:
    void Spawn();
    void SetAnimFalse();
};
