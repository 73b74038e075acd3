#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Image.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Bounds.h"
#include "engine/physics/Physics.h"
#include "engine/time/Routine.h"

class TerrainGenerator;

/// Bakes the shadow pictures of a map's two halves, by rays from where its object stands.
class TextureGenerator : public Component {
public:
    static void Describe(ClassOf<TextureGenerator>& it);

    Ref<TerrainGenerator> groundL, groundR;
    /// Pixels a side, and of the square over which they are blurred.
    int lightmapRes = 128, blurIts = 2;
    /// The grey of what is shaded.
    float shadow = 0.8f;
    /// Metres within which a ray has met the place that it was aimed at; and above which nothing stands.
    float minDist = 0.5f;
    int topDistance = 200;
    /// What throws shadows, or has them thrown on it.
    std::vector<std::string> layers{"Ground", "Default", "NotWalkable", "TeleportLadder"};
    /// Of those, which let the light through for now.
    std::function<bool(const Collider&)> isClear = [](const Collider&) { return false; };

    /// All in this frame.
    void BakeLights();
    /// A little in each frame, which takes a second or two.
    Routine BakeInTurns();
    /// Only where a body threw its shadow, for when that is gone: what is lit there stays so. All in this
    /// frame. For a body as high as the light it bakes all.
    void TakeShadowOf(const Bounds& body);
    /// Each pixel is the mean of the square above it and to its right.
    static Image Blur(const Image& image, int blurSize);

private:
    Image Shaded() const;
    void BakeRow(const TerrainGenerator& ground, int row, Image& picture, int from, int to) const;
    bool IsLit(const TerrainGenerator& ground, int column, int row, LayerMask mask) const;
    std::optional<Hit> FirstInLight(Vector3 from, Vector3 direction, LayerMask mask) const;
    /// In metres of the ground.
    float PixelOf(const TerrainGenerator& ground) const;
};
