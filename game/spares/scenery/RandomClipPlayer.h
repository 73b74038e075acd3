#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundSource.h"

/// Plays one of its sounds each time it is switched on. Kept for things that are switched on again and again.
class RandomClipPlayer : public Component {
public:
    static void Describe(ClassOf<RandomClipPlayer>& it);

    /// If it is on the same object, it must stand before this.
    Ref<SoundSource> audioSource;
    std::vector<Sound> clips;

private:
    void OnEnabled() override;
};
