/*
 * Passes the request on to the object pool, which supplies the copy it returns.
 */
#include "game/actors/visuals/BriefEffect.h"

#include "game/units/TalvecAIObjectPool.h"

Ref<SceneObject> ShowBriefly(SceneObject& original, Vector3 place, Quaternion rotation, float seconds) {
    return TalvecAIObjectPool::SpawnEffect(original, place, rotation, seconds);
}
