#include "game/actors/visuals/BriefEffect.h"

#include "engine/objects/Create.h"

Ref<SceneObject> ShowBriefly(SceneObject& original, Vector3 place, Quaternion rotation, float seconds) {
    // TODO pool
    const Ref<SceneObject> copy = Create(original, {.position = place, .rotation = rotation});
    copy->DestroyAfter(seconds);
    return copy;
}
