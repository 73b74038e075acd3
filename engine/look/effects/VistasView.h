#pragma once

#include <memory>
#include <vector>

#include "engine/effects/Vista.h"
#include "engine/look/Figure.h"
#include "engine/look/Layer.h"
#include "engine/look/Renderer.h"

/// Shows the vistas of the game in which it is made.
class VistasView : public Layer {
public:
    /// The renderer must outlive this.
    explicit VistasView(Renderer& renderer);

    void Prepare(const Sight& sight) override;

private:
    struct Opening {
        std::shared_ptr<LoadedPaint> paint;
        std::unique_ptr<Figure> figure;
    };
    Opening Make();
    /// The first picture waits for what it shows; later ones must not be held up.
    bool HasPictureOf(const Vista& vista);
    void Show(Opening& opening, const Vista& vista);

    Store store;
    Owned<filament::Material> material;
    /// As many as were ever shown at once; those that are left over are hidden.
    std::vector<Opening> openings;
    bool hasDrawn = false;
};
