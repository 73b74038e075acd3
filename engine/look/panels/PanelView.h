#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "engine/look/Layer.h"
#include "engine/panels/Canvas.h"

namespace filament {
class Engine;
class Material;
class Scene;
class Texture;
}  // namespace filament

/// Shows the panels of the game in which it is made: those in the world among all other things, those on the
/// screen over the picture.
class PanelView : public Layer {
public:
    /// `world` is the scene that the renderer draws. Both must outlive this.
    PanelView(filament::Engine& engine, filament::Scene& world);
    ~PanelView() override;

    void Prepare(const Sight& sight) override;
    void DrawOver(filament::Renderer& library) override;

private:
    class Likeness;
    class Over;
    struct Paint;

    void UpdateAtlas();
    void UpdateAir();
    /// The paint for a picture, or for plain shapes.
    const Paint& PaintWith(const std::shared_ptr<const Image>& picture, const Canvas& canvas);

    filament::Engine& engine;
    filament::Scene& world;
    filament::Material* material;
    filament::Texture* atlas;
    std::unique_ptr<Over> over;
    /// By picture, and whether it is on the screen or over the world.
    std::map<std::tuple<std::shared_ptr<const Image>, bool, bool>, std::unique_ptr<Paint>> paints;
    /// By the numbers of the canvases' objects.
    std::map<std::uint64_t, std::unique_ptr<Likeness>> likenesses;
    // What panels in the world have to make up for.
    float contrast = 1;
    float saturation = 1;
    // Of the atlas, as the card has it.
    int version = -1;
    int edition = -1;
    int rows = 0;
};
