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

/// A picture in the texture, and the part of it that is not empty.
struct EffectSheet {
    int number = 0;
    Vector2 low{0, 0}, high{1, 1};
};

/// The pictures of all effects as the sheets of one texture, so that any mix of them is drawn at once. Plain
/// ones hold their colours as a screen shows them, which spares the processor much when it reads them.
class EffectPictures {
public:
    EffectPictures(filament::Engine& engine, bool isPlain);
    ~EffectPictures();
    EffectPictures(const EffectPictures&) = delete;

    /// Reads it when it is first asked for. One that can't be had is reported once, and is plain.
    const EffectSheet& SheetOf(const EffectPicture& picture);
    void GiveTo(filament::MaterialInstance& paint) const;

private:
    EffectSheet Add(Image picture);

    filament::Engine& engine;
    bool isPlain;
    filament::Texture* texture;
    std::map<std::string, EffectSheet> sheets;
    int used = 0;
};
