#pragma once

#include "engine/objects/SceneObject.h"

/// What becomes of the object of an effect that is over. Those of a pool hide.
enum class Ending { Stay, Hide, Destroy };

inline void End(SceneObject& object, Ending ending) {
    if (ending == Ending::Hide)
        object.SetActive(false);
    else if (ending == Ending::Destroy)
        object.Destroy();
}
