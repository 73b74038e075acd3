#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "engine/look/Layer.h"
#include "engine/look/Owned.h"
#include "engine/look/Renderer.h"
#include "engine/panels/Canvas.h"

namespace filament {
class Engine;
class Material;
class Scene;
class Texture;
}  // namespace filament

/// Shows the panels of the game in which it is made: those in the world among all other things, those on the
/// screen over the picture. Where a window's picture is drawn coarse to save time, the panels that the player
/// works with go over it too, since they could not be read otherwise.
class PanelView : public Layer {
public:
    /// The renderer must outlive this.
    explicit PanelView(Renderer& renderer);
    ~PanelView() override;

    void Prepare(const Sight& sight) override;
    void DrawOver(filament::Renderer& library) override;

private:
    enum class Where { InWorld, BehindHands, OverWorld, OverPicture };
    class Likeness;
    class Over;
    struct Paint;

    static Where WhereToDraw(const Canvas& canvas, const Sight& sight);
    void UpdateAtlas();
    void UpdateAir();
    /// The paint for a picture, or for plain shapes.
    const Paint& PaintWith(const std::shared_ptr<const Image>& picture, Where where);

    filament::Engine& engine;
    filament::Scene& world;
    Budget& budget;
    /// The log has it already.
    bool isOverBudget = false;
    Owned<filament::Material> material, overlay;
    filament::Texture* atlas;
    /// For the panels on the screen, and for those of the world that go over the picture.
    std::unique_ptr<Over> over, sharp;
    bool hasSharp = false;
    std::map<std::pair<std::shared_ptr<const Image>, Where>, std::unique_ptr<Paint>> paints;
    /// By the numbers of the canvases' objects.
    std::map<std::pair<std::uint64_t, Where>, std::unique_ptr<Likeness>> likenesses;
    // What panels in the world have to make up for.
    float contrast = 1;
    float saturation = 1;
    // Of the atlas, as the card has it.
    int version = -1;
    int edition = -1;
    int rows = 0;
};
