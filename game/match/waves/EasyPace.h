#pragma once

#include "engine/objects/SceneObject.h"

/// On the hub of a level that beginners play: on Easy it leaves them time to look around before the first
/// wave, and none to get bored between two.
class EasyPace : public Component {
public:
    static void Describe(ClassOf<EasyPace>& it);

    // Seconds from the start to the first wave, and from the end of a wave to the next.
    float start = 20, pause = 8;

private:
    void OnFirstFrame() override;
    void BeforeTheFirst();
    void BetweenWaves();
};
