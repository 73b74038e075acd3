/*
 * Finds out which pixels of a half's shadow picture are lit, and gives the finished picture to the
 * terrain and its replicas. For each pixel tested, one ray from above finds the place that it
 * shows, and a second from this object's position tells whether light gets there. BakeLights and
 * BakeInTurns make whole pictures, at once or spread over frames, while TakeShadowOf mends a
 * rectangle of an earlier one. They start from the grey of Shaded, turn lit pixels white, and blur
 * last.
 */
#include "game/world/terrain/TextureGenerator.h"

#include <algorithm>

#include "engine/physics/Physics.h"
#include "engine/time/WorkShare.h"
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
        // Starts out wholly shaded, because BakeRow whitens the lit pixels and leaves the others
        // as they are.
        Image picture = Shaded();
        for (int row = 0; row < lightmapRes; ++row)
            BakeRow(*ground, row, picture, 0, lightmapRes);
        ground->SetShadowMap(std::make_shared<LiveTexture>(Blur(picture, blurIts)));
    }
}

Routine TextureGenerator::BakeInTurns() {
    // Among many things a row alone can take longer.
    constexpr int BetweenLooks = 16;
    WorkShare share(std::chrono::milliseconds(2));
    for (const Ref<TerrainGenerator> ground : {groundL, groundR}) {
        if (!ground->object.IsActive())
            continue;
        Image picture = Shaded();
        for (int row = 0; row < lightmapRes; ++row)
            for (int column = 0; column < lightmapRes; column += BetweenLooks) {
                // The last stretch may reach past the end of the row, where BakeRow cuts it off.
                BakeRow(*ground, row, picture, column, column + BetweenLooks);
                if (share.IsUsed()) {
                    co_await NextFrame();
                    share.Renew();
                }
            }
        // Set once the whole half is done, so the old shadows stay in sight while the new ones are
        // worked out.
        ground->SetShadowMap(std::make_shared<LiveTexture>(Blur(picture, blurIts)));
    }
}

Image TextureGenerator::Shaded() const {
    // The clamp keeps the product within a byte: 0.8 gives 204, and values above 1 give 255.
    const auto grey = std::uint8_t(std::clamp(shadow, 0.0f, 1.0f) * 255);
    return {lightmapRes, lightmapRes, {grey, grey, grey}};
}

void TextureGenerator::BakeRow(const TerrainGenerator& ground, int row, Image& picture, int from,
                               int to) const {
    const LayerMask mask = LayersNamed(layers);
    for (int column = from; column < std::min(to, lightmapRes); ++column)
        if (IsLit(ground, column, row, mask))
            picture.At(column, row) = {255, 255, 255};
}

void TextureGenerator::TakeShadowOf(const Bounds& body) {
    // The ground isn't level.
    constexpr float Margin = 3;
    const LayerMask mask = LayersNamed(layers);
    const Vector3 light = transform.Position(), middle = body.Centre();
    const Vector3 foot{middle.x, body.low.y, middle.z},
        way = Vector3{middle.x, body.high.y, middle.z} - light;
    // What reaches as high as the light throws a shadow without an end.
    if (way.y >= 0)
        return BakeLights();
    // It grows with the way from the light.
    const float growth = (foot.y - light.y) / way.y;
    // Where the line from the light over the body's top comes down to the level of its foot. With
    // the light at 100 m, the top at 20 and the foot at 0, growth is 100 / 80 = 1.25.
    const Vector3 tip = light + way * growth;
    for (const Ref<TerrainGenerator>& ground : {groundL, groundR}) {
        if (!ground->object.IsActive() || ground->shadowTex.IsNone())
            continue;
        Image picture = ground->shadowTex.Read();
        // Rows and columns are counted in lightmapRes here, so a picture of another size can't be
        // mended and is left alone.
        if (picture.Width() != lightmapRes || picture.Height() != lightmapRes)
            continue;
        const float pixel = PixelOf(*ground);
        const Vector3 one = ground->transform.PointToLocal(foot) / pixel,
                      other = ground->transform.PointToLocal(tip) / pixel;
        // Half the diagonal of the body's footprint, grown like the shadow and turned into pixels.
        // A footprint of 4 by 3 m with growth 1.25 reaches 3.125 m, which at 0.7 m a pixel is
        // about 4.4, and the margin is added to that.
        const float wide =
            growth * body.Size().Flat().Length() / 2 / (ground->transform.WorldScale().x * pixel) + Margin;
        // Keeps the rectangle inside the picture. If it lies wholly beside this half, both ends
        // meet and the loops do nothing.
        const auto within = [&](float place) { return int(std::clamp(place, 0.0f, float(lightmapRes))); };
        const int left = within(std::min(one.x, other.x) - wide),
                  right = within(std::max(one.x, other.x) + wide),
                  low = within(std::min(one.z, other.z) - wide),
                  high = within(std::max(one.z, other.z) + wide);
        Image part = Shaded();
        // With shadow below 1, a pixel that is still 255 after the earlier blur had a fully lit
        // square, so it needs no new rays. The greyer ones are tested again.
        for (int row = low; row < high; ++row)
            for (int column = left; column < right; ++column)
                if (picture.At(column, row).r == 255 || IsLit(*ground, column, row, mask))
                    part.At(column, row) = {255, 255, 255};
        part = Blur(part, blurIts);
        // The last ones were blurred with what isn't known.
        const auto known = [&](int end) { return end < lightmapRes ? end - blurIts : end; };
        for (int row = low; row < known(high); ++row)
            for (int column = left; column < known(right); ++column)
                picture.At(column, row) = part.At(column, row);
        ground->SetShadowMap(std::make_shared<LiveTexture>(std::move(picture)));
    }
}

bool TextureGenerator::IsLit(const TerrainGenerator& ground, int column, int row, LayerMask mask) const {
    // The small shift puts the point just inside the ground, where the first row and column would
    // otherwise lie right on its border.
    const Vector3 place = ground.transform.PointToWorld(
        Vector3{float(column) + 0.01f, 0, float(row) + 0.01f} * PixelOf(ground));
    const Vector3 light = transform.Position();
    const auto probe = FirstInLight(place + Vector3::Up * float(topDistance), -Vector3::Up, mask);
    const auto ray = probe ? FirstInLight(light, (probe->point - light).Normalized(), mask) : std::nullopt;
    const Ref<TerrainGenerator> met = ray ? ray->object->Get<TerrainGenerator>() : nullptr;
    // Without a terrain at the end of the ray, something else is in the way or nothing was met,
    // and the pixel is shaded. Meeting another terrain counts as lit.
    if (!met || met.Get() != &ground)
        return bool(met);
    // On the same ground a hit that is both higher and farther off than minDist is a hill in the
    // way. The distance allows for small differences between the two rays.
    return Distance(ray->point, probe->point) < minDist || ray->point.y <= probe->point.y;
}

std::optional<Hit> TextureGenerator::FirstInLight(Vector3 from, Vector3 direction, LayerMask mask) const {
    constexpr float Longest = 1000, Onward = 0.001f;
    std::optional<Hit> hit = physics->Ray(from, direction, Longest, mask, Triggers::Skip);
    // Goes on a little behind each clear collider, or the next ray could meet the same surface
    // again. Each new ray has the full length once more. An isClear without a function would throw
    // here.
    while (hit && isClear(*hit->collider))
        hit = physics->Ray(hit->point + direction * Onward, direction, Longest, mask, Triggers::Skip);
    return hit;
}

float TextureGenerator::PixelOf(const TerrainGenerator& ground) const {
    // 30 cells of 3 m on 128 pixels make about 0.7 m. The same length serves for rows and columns,
    // so the ground must have as many cells along z as along x.
    return ground.size * float(ground.xSize) / float(lightmapRes);
}

Image TextureGenerator::Blur(const Image& image, int blurSize) {
    Image blurred = image;
    // Reads from the untouched image, so blurred pixels don't feed into later ones. A blurSize of
    // 1 or less returns a plain copy.
    for (int y = 0; y < image.Height() && blurSize > 1; ++y)
        for (int x = 0; x < image.Width(); ++x) {
            int red = 0, green = 0, blue = 0, count = 0;
            // The square is cut off at the top and right edges, and count follows what is left. It
            // is at least 1, since the pixel itself is in it. Three pixels of 255 and one of 204
            // give 969 / 4, so 242.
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
