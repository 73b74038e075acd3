#pragma once

#include "engine/look/Owned.h"
#include "engine/look/Sight.h"
#include "engine/scenery/Air.h"

/// A camera of the renderer's library with all that is done to its picture.
class Viewfinder {
public:
    Viewfinder(filament::Engine& engine, filament::Scene& scene);
    ~Viewfinder();

    /// The result is ready to be drawn; a null target is the window or its stand-in. Without a grading the
    /// picture stays as its materials paint it.
    filament::View& Aim(const Sight& sight, const Air& air, filament::ColorGrading* grading,
                        filament::RenderTarget* target);

private:
    void SetCamera(const Sight& sight, float exposure);
    void SetQuality(const Quality& quality);
    void SetAir(const Air& air, const Quality& quality);

    filament::Engine& engine;
    OwnedEntity eye;
    filament::Camera& camera;
    Owned<filament::View> view;
};
