#pragma once

#include <filament/Material.h>

#include <cstdint>
#include <span>

#include "engine/look/Owned.h"

/// A .mat file as the build has compiled it, for both kinds of picture. `#include "sky.mat.h"` gives
/// `SkyCode`.
struct MaterialCode {
    std::span<const std::uint8_t> full, plain;

    Owned<filament::Material> Load(filament::Engine& engine, bool isPlain) const {
        const std::span<const std::uint8_t> code = isPlain ? plain : full;
        return Own(engine, filament::Material::Builder().package(code.data(), code.size()).build(engine));
    }
};
