#pragma once

#include <math/vec3.h>

#include <array>
#include <optional>

#include "engine/look/Heavens.h"
#include "engine/look/Owned.h"
#include "engine/look/Sky.h"
#include "engine/scenery/Quality.h"

/// The light of the suns, and the light that comes from all sides and is mirrored by what is smooth.
class FarLight {
public:
    FarLight(filament::Engine& engine, filament::Scene& scene);
    ~FarLight();

    /// Another sky, or a sun in another part of it, costs some milliseconds; all else nothing.
    void Shine(const Heavens& heavens);
    void SetShadows(Quality::Shadows shadows);

private:
    /// All that the light from all sides depends on, but its strength.
    struct Source {
        std::shared_ptr<const Image> picture;
        Sky colours;
        std::array<Vector3, 2> toSuns, hazes;

        bool operator==(const Source&) const = default;
    };
    using Harmonics = std::array<filament::math::float3, 9>;

    static Source SourceOf(const Heavens& heavens);
    void Gather();

    filament::Engine& engine;
    filament::Scene& scene;
    OwnedEntity sun;
    std::optional<Source> source;
    Harmonics harmonics{};
    Owned<filament::Texture> mirrored;
    Owned<filament::IndirectLight> around;
};
