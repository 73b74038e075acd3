#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/scenery/Lens.h"
#include "engine/scenery/LiveTexture.h"

/// Looks at the scene: for the window, for a headset, into a texture, or for a picture on request.
class Camera : public Component, public Lens {
public:
    static void Describe(ClassOf<Camera>& it);

    /// Where it shows while it is on. The eyes of a headset stand on the floor that its parent is.
    enum class Output { Everywhere, Window, Headset, Nowhere };
    Output output = Output::Everywhere;
    /// It draws into this in every frame, and nowhere else.
    std::shared_ptr<LiveTexture> target;
    /// Higher ones draw over lower ones. Among equals, one that is for this output alone wins, then the
    /// first.
    int order = 0;
    /// It sees objects on these layers, on all when none is named, but not on the hidden ones.
    std::vector<std::string> layers;
    std::vector<std::string> hiddenLayers;
    /// What the viewer wears and holds, with all below it, is drawn at this share of its distance and size.
    /// In a window that looks the same, but it no longer sticks in a wall. A headset's eyes would notice:
    /// there it stays where it is.
    std::vector<Ref<SceneObject>> held;
    float heldNearness = 1;

    /// The player's eyes: the camera of the headset, worn or not, or else that of the window. May be none.
    static Ref<Camera> Main();
    /// Those that can be seen in the window or in the headset, in the order in which they draw.
    static std::vector<Ref<Camera>> AllFor(Output output);

    /// What it sees at this very moment, also when it is off; none where nothing is drawn.
    std::optional<Image> Picture(int width, int height) const;

    // Pixels count from the bottom left of its target, or of the window.
    struct Ray {
        Vector3 origin;
        Vector3 direction;
    };
    /// It begins where the picture does.
    Ray RayThrough(Vector2 pixel) const;
    /// With the distance ahead as z, which is below 0 behind the camera.
    Vector3 PixelOf(Vector3 point) const;

    /// A bit for each layer that it sees.
    std::uint32_t SeenLayers() const;

private:
    Vector2 Pixels() const;
    /// The size of a pixel in metres; with perspective, one metre ahead.
    float PixelSize() const;
};
