#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Image.h"
#include "engine/effects/EffectLook.h"
#include "engine/time/SideTask.h"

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

    /// All are read beside the game from the start, so that no shot waits for its flash. One that can't be
    /// had is reported when it is first asked for, and is plain.
    const EffectSheet& SheetOf(const EffectPicture& picture);
    void GiveTo(filament::MaterialInstance& paint) const;

private:
    /// A picture in all the sizes that the card wants, the largest first.
    using Sizes = std::vector<Image>;
    static Sizes Shrink(Image picture);
    EffectSheet Add(const Sizes& sizes);

    filament::Engine& engine;
    bool isPlain;
    filament::Texture* texture;
    std::map<std::string, SideTask<Sizes>> expected;
    std::map<std::string, EffectSheet> sheets;
    int used = 0;
};
