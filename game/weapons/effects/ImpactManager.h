#pragma once

#include "engine/objects/SceneObject.h"

struct Hit;

/// What is seen where a bullet lands; it chooses among its children by what was hit.
class ImpactManager : public Component {
public:
    static void Describe(ClassOf<ImpactManager>& it);

    /// The mark that stays. Bodies get none, or with `checkPlayer` only this player's own gets none.
    Ref<SceneObject> impact;
    bool checkPlayer = false;
    /// Its kinds, below it: in hard things, and in land, which gives way.
    Ref<SceneObject> dent, dimple;
    /// What flies off land, off aliens, and off all else.
    Ref<SceneObject> ground, chitin, metal;

    void ApplyImpact(const Hit& hit);

    /// Puts a copy from the pool on the surface, for some seconds. Nothing happens without a template.
    static void Place(Ref<SceneObject> original, const Hit& hit);
};
