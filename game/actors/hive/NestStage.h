#pragma once

#include "engine/objects/SceneObject.h"

/// On each look of a nest, beside its animator: hands the events of its clips to the `AlienSpawner` above.
class NestStage : public Component {
public:
    static void Describe(ClassOf<NestStage>& it);

private:
    void Spawn();
    void SetAnimFalse();
};
