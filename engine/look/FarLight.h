#pragma once

#include <math/vec3.h>

#include <array>
#include <optional>
#include <vector>

#include "engine/look/Heavens.h"
#include "engine/look/Owned.h"
#include "engine/look/Sky.h"
#include "engine/scenery/Quality.h"
#include "engine/time/SideTask.h"

/// The light of the suns, and the light that comes from all sides and is mirrored by what is smooth.
class FarLight {
public:
    FarLight(filament::Engine& engine, filament::Scene& scene);
    ~FarLight();

    /// Another sky, or a sun in another part of it, takes some milliseconds. Who may wait for the light from
    /// all sides has that gathered beside the game, and calls this until it returns true.
    bool Shine(const Heavens& heavens, bool mayWait);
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

    struct Light {
        Harmonics harmonics{};
        /// For each face one after the other.
        std::vector<Vector3> pixels;
    };

    static Source SourceOf(const Heavens& heavens);
    static Light Gather(const Source& source);
    void Take(Light light);
    void Mirror(std::vector<Vector3> pixels);

    filament::Engine& engine;
    filament::Scene& scene;
    OwnedEntity sun;
    std::optional<Source> source;
    std::optional<SideTask<Light>> gathering;
    Harmonics harmonics{};
    Owned<filament::Texture> mirrored;
    Owned<filament::IndirectLight> around;
};
