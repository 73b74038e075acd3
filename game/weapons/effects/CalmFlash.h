#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Particles;

/// Keeps shots and hits near the player from flickering before their eyes, which can make people ill: what is
/// large to the eye flares up at most three times a second in one part of the view. In between there are only
/// sparks, smoke and dull fire.
class CalmFlash : public Component {
public:
    static void Describe(ClassOf<CalmFlash>& it);

    /// What is left out then.
    std::vector<Ref<Particles>> flares;
    /// What glows less then: the fire of a blast, which is there but not white-hot.
    std::vector<Ref<Particles>> fires;
    /// Left out too: what lights up the ground; may be none.
    Ref<SceneObject> light;
    /// Of what shines brightly, in metres.
    float width = 0.6f;
    /// Seconds that must lie between it and one before. A large one may still follow two smaller ones within
    /// a second.
    float pause = 0.55f;

private:
    void OnEnabled() override;

    bool MayFlare() const;
    /// That one is small to the eye, and shines at every shot.
    bool IsOwnGun() const;

    /// Of the fires, in their order.
    std::vector<float> fullGlows;
};
