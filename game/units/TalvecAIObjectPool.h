#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps the copies of effects and projectiles that are done, switched off, and hands them out again. They
/// are this peer's alone, and end with the scene.
class TalvecAIObjectPool {
public:
    /// So many copies are made when a template is first asked for.
    static constexpr int DEFAULT_POOL_SIZE = 3;

    static Ref<SceneObject> Spawn(SceneObject& original, Vector3 position, Quaternion rotation);
    /// The copy comes back by itself.
    static Ref<SceneObject> SpawnEffect(SceneObject& original, Vector3 position, Quaternion rotation,
                                        float SecondsToDespawn);
    /// Destroys what no pool has made.
    static void Despawn(SceneObject& copy);
};

/// Marks a copy that a pool has made.
class TalvecAIPoolMember : public Component {
public:
    static void Describe(ClassOf<TalvecAIPoolMember>&) {}

    Ref<SceneObject> original;
    bool isFree = false;

    void GoBack();
};
