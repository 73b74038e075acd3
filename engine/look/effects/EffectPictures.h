#pragma once

#include <map>
#include <string>

#include "engine/data/Image.h"
#include "engine/effects/EffectLook.h"

namespace filament {
class Engine;
class MaterialInstance;
class Texture;
}  // namespace filament

/// The pictures of all effects as the sheets of one texture, so that any mix of them is drawn at once.
class EffectPictures {
public:
    explicit EffectPictures(filament::Engine& engine);
    ~EffectPictures();
    EffectPictures(const EffectPictures&) = delete;

    /// Reads it when it is first asked for. One that can't be had is reported once, and is plain.
    int SheetOf(const EffectPicture& picture);
    void GiveTo(filament::MaterialInstance& paint) const;

private:
    int Add(Image picture);

    filament::Engine& engine;
    filament::Texture* texture;
    std::map<std::string, int> sheets;
    int used = 0;
};
