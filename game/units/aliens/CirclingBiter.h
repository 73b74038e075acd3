#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Has a flyer that bites a building go on to another side of it every few bites. Behind a tall one neither
/// turrets nor players on the other side could ever hit it.
class CirclingBiter : public Component {
public:
    static void Describe(ClassOf<CirclingBiter>&) {}

private:
    void OnCreated() override;

    void CountBite();

    Ref<TalvecAISystem> unit;
    int bites = 0;
};
