#pragma once

#include <string>
#include <vector>

#include "engine/data/Image.h"
#include "engine/objects/SceneObject.h"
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

    /// All in this frame.
    void BakeLights();
    /// A little in each frame, which takes a second or two.
    Routine BakeInTurns();
    /// Each pixel is the mean of the square above it and to its right.
    static Image Blur(const Image& image, int blurSize);

private:
    Image Shaded() const;
    void BakeRow(const TerrainGenerator& ground, int row, Image& picture) const;
};
