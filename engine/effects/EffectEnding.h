#pragma once

#include "engine/objects/SceneObject.h"

/// What becomes of the object of an effect that is over. Those of a pool hide.
enum class EffectEnding { Stay, Hide, Destroy };

inline void End(SceneObject& object, EffectEnding ending) {
    if (ending == EffectEnding::Hide)
        object.SetActive(false);
    else if (ending == EffectEnding::Destroy)
        object.Destroy();
}
