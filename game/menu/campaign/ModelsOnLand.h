#pragma once

#include "engine/scenery/Model.h"

class LandCut;
class TerrainGenerator;

/// Copies what stands on a level's land to that of its miniature: only the looks, since nothing acts there.
/// Cliffs and rivers that span the land are sawn off at its edge; whatever else hangs over it is left out.
class ModelsOnLand {
public:
    /// The middle is that of the level's land. The miniature's `ground` lies as the level's does. Waters wear
    /// the given material, each in its own colour: real ones would be too shallow to be seen.
    ModelsOnLand(const LandCut& cut, Vector3 middle, Ref<SceneObject> ground, MaterialAsset water)
        : cut(cut), middle(middle), ground(std::move(ground)), water(std::move(water)) {}

    /// With all that is below the object.
    void Copy(const SceneObject& from) const;

private:
    bool IsOnLand(const Model& model) const;
    void CopyWhole(const Model& model) const;
    void CopySawnOff(const Model& model) const;
    void CopyDress(const Model& from, Drawn& to) const;

    const LandCut& cut;
    const Vector3 middle;
    const Ref<SceneObject> ground;
    const MaterialAsset water;
};
