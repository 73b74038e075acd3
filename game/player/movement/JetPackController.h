#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class SoundSource;

/// The flames and the roar of an avatar's jet pack, as every player sees and hears them.
class JetPackController : public Component {
public:
    static void Describe(ClassOf<JetPackController>& it);

    std::vector<Ref<SceneObject>> rockets;
    /// The launch, and the loop that lasts for the flight. Either may be none.
    Ref<SoundSource> jetJump, jetSound;

    void Jump();
    void Land();

private:
    void OnCreated() override { Land(); }
};
