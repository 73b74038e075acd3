#pragma once

#include "engine/objects/SceneObject.h"

/// On the hub of a level whose waves have a long way to go: nobody gets bored between two, unless the match
/// is a hard one, in which the time is needed. On Easy it also leaves beginners time to look around before
/// the first.
class WavePace : public Component {
public:
    static void Describe(ClassOf<WavePace>& it);

    // Seconds from the start to the first wave, and from the end of a wave to the next.
    float start = 20, pause = 8;

private:
    void OnFirstFrame() override;
    void BeforeTheFirst();
    void BetweenWaves();
};
