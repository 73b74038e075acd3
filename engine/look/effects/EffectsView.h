#pragma once

#include <map>
#include <memory>

#include "engine/look/Layer.h"
#include "engine/look/Renderer.h"
#include "engine/look/effects/DecalsView.h"
#include "engine/look/effects/EffectPictures.h"
#include "engine/look/effects/PatchBuffer.h"
#include "engine/look/effects/Sprites.h"
#include "engine/look/effects/StarsView.h"

/// Shows the particles, lines, trails, decals and stars of the game in which it is made.
class EffectsView : public Layer {
public:
    /// The renderer must outlive this.
    explicit EffectsView(Renderer& renderer);

    void Prepare(const Sight& sight) override;

private:
    void PrepareSprites(const Sight& sight);
    void PrepareDecals(const Sight& sight);
    void PrepareStars(const Sight& sight);

    filament::Engine& engine;
    filament::Scene& world;
    EffectPictures pictures;
    Sprites sprites;
    PatchBuffer floating;
    DecalsView decals;
    Owned<filament::Material> starMaterial;
    std::map<std::shared_ptr<const std::vector<Star>>, std::unique_ptr<StarsView>> stars;
};
