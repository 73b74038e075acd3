#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/System.h"

class Animator;
class Skeleton;

/// Lets all animators of a game go on, whether anybody looks or not, and then solves limbs.
class Animation : public System {
public:
    void Animate() override;
    void SolveLimbs() override;

    /// Grows with every skeleton that is made.
    int SkeletonsMade() const { return skeletonsMade; }

private:
    friend class Animator;
    friend class Skeleton;

    std::vector<Ref<Animator>> animators;  // those that are on
    std::vector<Ref<Skeleton>> skeletons;
    int skeletonsMade = 0;
};

/// That of the current game.
inline PerGame<Animation> animation;
