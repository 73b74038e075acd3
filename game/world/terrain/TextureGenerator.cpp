#include "game/world/terrain/TextureGenerator.h"

#include <algorithm>

#include "engine/physics/Physics.h"
#include "game/world/terrain/TerrainGenerator.h"

void TextureGenerator::Describe(ClassOf<TextureGenerator>& it) {
    it.Field("groundL", &TextureGenerator::groundL);
    it.Field("groundR", &TextureGenerator::groundR);
    it.Field("lightmapRes", &TextureGenerator::lightmapRes);
    it.Field("blurIts", &TextureGenerator::blurIts);
    it.Field("shadow", &TextureGenerator::shadow);
    it.Field("minDist", &TextureGenerator::minDist);
    it.Field("topDistance", &TextureGenerator::topDistance);
    it.Field("layers", &TextureGenerator::layers);
    it.Method("BakeLights", &TextureGenerator::BakeLights);
}

void TextureGenerator::BakeLights() {
    for (const Ref<TerrainGenerator>& ground : {groundL, groundR}) {
        if (!ground->object.IsActive())
            continue;
        Image picture = Shaded();
        for (int row = 0; row < lightmapRes; ++row)
            BakeRow(*ground, row, picture);
        ground->SetShadowMap(std::make_shared<LiveTexture>(Blur(picture, blurIts)));
    }
}

Routine TextureGenerator::BakeInTurns() {
    // Some 0.3 ms each.
    constexpr int RowsAFrame = 3;
    for (const Ref<TerrainGenerator> ground : {groundL, groundR}) {
        if (!ground->object.IsActive())
            continue;
        Image picture = Shaded();
        for (int row = 0; row < lightmapRes; ++row) {
            BakeRow(*ground, row, picture);
            if (row % RowsAFrame == 0)
                co_await NextFrame();
        }
        ground->SetShadowMap(std::make_shared<LiveTexture>(Blur(picture, blurIts)));
    }
}

Image TextureGenerator::Shaded() const {
    const auto grey = std::uint8_t(std::clamp(shadow, 0.0f, 1.0f) * 255);
    return {lightmapRes, lightmapRes, {grey, grey, grey}};
}

void TextureGenerator::BakeRow(const TerrainGenerator& ground, int row, Image& picture) const {
    constexpr float Longest = 1000;
    const LayerMask mask = LayersNamed(layers);
    const Vector3 light = transform.Position();
    const auto isLit = [&](Vector3 place) {
        const auto probe = physics->Ray(place + Vector3::Up * float(topDistance), -Vector3::Up, Longest, mask,
                                        Triggers::Skip);
        const auto ray =
            probe ? physics->Ray(light, (probe->point - light).Normalized(), Longest, mask, Triggers::Skip)
                  : std::nullopt;
        const Ref<TerrainGenerator> met = ray ? ray->object->Get<TerrainGenerator>() : nullptr;
        if (!met || met.Get() != &ground)
            return bool(met);
        return Distance(ray->point, probe->point) < minDist || ray->point.y <= probe->point.y;
    };

    const float pixel = ground.size * float(ground.xSize) / float(lightmapRes);
    for (int column = 0; column < lightmapRes; ++column)
        if (isLit(
                ground.transform.PointToWorld(Vector3{float(column) + 0.01f, 0, float(row) + 0.01f} * pixel)))
            picture.At(column, row) = {255, 255, 255};
}

Image TextureGenerator::Blur(const Image& image, int blurSize) {
    Image blurred = image;
    for (int y = 0; y < image.Height() && blurSize > 1; ++y)
        for (int x = 0; x < image.Width(); ++x) {
            int red = 0, green = 0, blue = 0, count = 0;
            for (int up = y; up < std::min(y + blurSize, image.Height()); ++up)
                for (int right = x; right < std::min(x + blurSize, image.Width()); ++right, ++count) {
                    const Pixel pixel = image.At(right, up);
                    red += pixel.r;
                    green += pixel.g;
                    blue += pixel.b;
                }
            blurred.At(x, y) = {std::uint8_t(red / count), std::uint8_t(green / count),
                                std::uint8_t(blue / count)};
        }
    return blurred;
}
