#pragma once

#include <memory>
#include <vector>

#include "engine/effects/Globe.h"
#include "engine/look/Figure.h"
#include "engine/look/Layer.h"
#include "engine/look/Renderer.h"
#include "engine/look/effects/StarsView.h"

/// Shows the globes and spiral galaxies of the game in which it is made.
class GalaxyView : public Layer {
public:
    /// The renderer must outlive this.
    explicit GalaxyView(Renderer& renderer);

    void Prepare(const Sight& sight) override;

private:
    /// One mesh with a paint of its own.
    struct Body {
        std::shared_ptr<LoadedPaint> paint;
        std::unique_ptr<Figure> figure;
    };
    Body Make(Solid solid, filament::Material& material, Outfit::Turn turn);
    /// A texture of a material.
    struct Map {
        const char* name;
        const TextureAsset& asset;
        Textures::Holds holds;
    };
    void GiveMaps(const Body& body, std::initializer_list<Map> maps);

    struct ShownGlobe {
        Body ground, air;

        void Hide();
    };
    void Show(ShownGlobe& shown, const Globe& globe);
    /// Large maps must not hold up a frame: from the second picture on, worlds appear one after another, each
    /// as soon as its maps are read.
    bool HasMapsOf(const Globe& globe, bool& mayLoad);
    struct ShownGalaxy {
        std::shared_ptr<const std::vector<Star>> list;
        std::unique_ptr<StarsView> stars;
        Body gas;

        void Hide();
    };
    void Show(ShownGalaxy& shown, SpiralGalaxy& galaxy);

    Store store;
    Owned<filament::Material> globeMaterial, airMaterial, gasMaterial, starMaterial;
    /// As many as were ever shown at once; those that are left over are hidden.
    std::vector<ShownGlobe> globes;
    std::vector<ShownGalaxy> galaxies;
    bool hasDrawn = false;
};
