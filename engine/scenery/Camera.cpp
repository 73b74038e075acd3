/*
 * Chooses which cameras draw to an output and in what order, and converts between pixels and
 * places in the world. `Main` takes the lowest camera that `AllFor` leaves. `RayThrough` and
 * `PixelOf` undo each other and share `Pixels` and `PixelSize`, so a change to one must fit the
 * other.
 */
#include "engine/scenery/Camera.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/content/Content.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/scenery/GameScreen.h"

namespace {

// A layer's number is its bit: layers 1 and 3 give 2 + 8 = 10. An unknown name throws instead of
// being skipped.
std::uint32_t BitsOf(const std::vector<std::string>& layers) {
    std::uint32_t bits = 0;
    for (const std::string& name : layers) {
        const int layer = Game::Current()->content.Layer(name);
        if (layer < 0)
            throw std::invalid_argument("there is no layer \"" + name + "\"; see layers.json");
        bits |= 1u << layer;
    }
    return bits;
}

}  // namespace

// `Lens` has no description of its own, so its six fields are listed here too.
void Camera::Describe(ClassOf<Camera>& it) {
    it.Field("fieldOfView", &Camera::fieldOfView);
    it.Field("nearest", &Camera::nearest);
    it.Field("farthest", &Camera::farthest);
    it.Field("orthographicSize", &Camera::orthographicSize);
    it.Field("background", &Camera::background);
    it.Field("backgroundColour", &Camera::backgroundColour);
    it.Field("output", &Camera::output);
    it.Field("order", &Camera::order);
    it.Field("layers", &Camera::layers);
    it.Field("hiddenLayers", &Camera::hiddenLayers);
}

Ref<Camera> Camera::Main() {
    for (const Output output : {Output::Headset, Output::Window})
        if (const std::vector<Ref<Camera>> cameras = AllFor(output); !cameras.empty())
            return cameras.front();
    return {};
}

std::vector<Ref<Camera>> Camera::AllFor(Output output) {
    std::vector<Ref<Camera>> cameras = FindAll<Camera>();
    std::erase_if(cameras, [&](const Ref<Camera>& camera) {
        return !camera->IsOn() || camera->target ||
               (camera->output != output && camera->output != Output::Everywhere);
    });
    const auto covers = [](const Ref<Camera>& camera) { return camera->background != Background::None; };
    // From the top down; at equal order, cameras without a background come above those with one.
    // What lies below the first covering camera would be painted over, so it is dropped, and the
    // reversal then puts that camera first.
    std::ranges::stable_sort(cameras, std::greater(), [&](const Ref<Camera>& camera) {
        return std::tuple(camera->order, !covers(camera), camera->output == output);
    });
    if (const auto ground = std::ranges::find_if(cameras, covers); ground != cameras.end())
        cameras.erase(ground + 1, cameras.end());
    std::ranges::reverse(cameras);
    return cameras;
}

std::optional<Image> Camera::Picture(int width, int height) const {
    if (!gameScreen->photographer)
        return {};
    return gameScreen->photographer->Picture(*this, width, height);
}

Camera::Ray Camera::RayThrough(Vector2 pixel) const {
    const Vector2 aside = (pixel - Pixels() / 2) * PixelSize();
    if (orthographicSize > 0)
        return {transform.Position() + transform.DirectionToWorld({aside.x, aside.y, 0}),
                transform.Forward()};
    // With z at 1, `way * nearest` ends on the near plane, also towards the corners, so it is
    // normalized only for the direction.
    const Vector3 way = transform.DirectionToWorld({aside.x, aside.y, 1});
    return {transform.Position() + way * nearest, way.Normalized()};
}

Vector3 Camera::PixelOf(Vector3 point) const {
    const Vector3 seen = transform.DirectionToLocal(point - transform.Position());
    // At 90 degrees and 720 rows a pixel is 1/360 m one metre ahead, so a point 2 m ahead and 1 m
    // to the right lands 180 pixels right of the middle. In the camera's own plane the size is 0,
    // and the middle is given instead of dividing by it.
    const float size = PixelSize() * (orthographicSize > 0 ? 1 : seen.z);
    const Vector2 pixel = Pixels() / 2 + (size == 0 ? Vector2{} : Vector2{seen.x, seen.y} / size);
    return {pixel.x, pixel.y, seen.z};
}

std::uint32_t Camera::SeenLayers() const {
    return (layers.empty() ? ~0u : BitsOf(layers)) & ~BitsOf(hiddenLayers);
}

Vector2 Camera::Pixels() const {
    if (target)
        return {float(target->Width()), float(target->Height())};
    return {float(gameScreen->width), float(gameScreen->height)};
}

float Camera::PixelSize() const {
    return (orthographicSize > 0 ? orthographicSize : std::tan(fieldOfView / 2 * ToRadians)) * 2 / Pixels().y;
}
