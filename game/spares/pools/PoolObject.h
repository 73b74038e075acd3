#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/objects/SceneObject.h"

/// What a `PoolManager` is to hold, and kept for the same scenes. A template with this component serves
/// several levels.
class PoolObject : public Component {
public:
    static void Describe(ClassOf<PoolObject>& it) { it.Field("pools", &PoolObject::pools); }

    struct Pool {
        /// No two pools have the same.
        std::string tag;
        /// The template of its objects.
        Ref<SceneObject> prefab;
        int size = 0;

        static void Describe(ClassOf<Pool>& it) {
            it.Field("tag", &Pool::tag);
            it.Field("prefab", &Pool::prefab);
            it.Field("size", &Pool::size);
        }
    };
    std::vector<Pool> pools;
};
