#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <span>

#include "engine/data/Image.h"
#include "engine/look/Layer.h"

namespace filament {
class Engine;
class Scene;
class Texture;
}  // namespace filament
class Budget;
struct Heavens;

/// Draws what its layers put into its world, under one sky: into a window, a texture or a picture.
class Renderer {
public:
    /// Throws where no graphics exist. A window is given by its system's handle (X11: its number) and must
    /// outlive this. Who has textures of his own to be drawn into, such as a headset, gives the graphics
    /// context they are in (X11: a GLXContext).
    explicit Renderer(void* window = nullptr, void* sharedContext = nullptr);
    ~Renderer();

    bool HasCard() const;
    /// The processor has to do the drawing, and to fill a window with it.
    bool IsSlow() const;
    /// See `Quality::isPlain`. Layers and stores are made for one kind, and must be made anew after a change.
    void SetPlain(bool isPlain);
    bool IsPlain() const;
    /// All may change in every frame. What a new sky changes in the light comes some frames later for who may
    /// wait, and else takes some milliseconds.
    void SetHeavens(const Heavens& heavens, bool mayWait = false);

    using Layers = std::span<Layer* const>;
    /// Shows the sights in the window, one over the other. False when the frame is left out, because
    /// drawing has fallen behind.
    bool Draw(std::span<const Sight> sights, Layers layers);
    Image Picture(const Sight& sight, Layers layers);
    /// The same, but it comes some frames later, once the card has drawn it. For sights beside the screen.
    std::future<Image> Expose(const Sight& sight, Layers layers);
    void DrawInto(filament::Texture& texture, const Sight& sight, Layers layers);
    Image Read(filament::Texture& texture);

    /// One eye of a headset, with its texture in the shared context.
    struct Eye {
        std::uint32_t texture = 0;
        Sight sight;
    };
    /// The textures are complete when this returns.
    void DrawEyes(std::span<const Eye> eyes, Layers layers);

    // For layers, which draw with the library itself.
    filament::Engine& Library() const;
    filament::Scene& World() const;
    Budget& Handles() const;

private:
    class Stage;
    std::unique_ptr<Stage> stage;
};
