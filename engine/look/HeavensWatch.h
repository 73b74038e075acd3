#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/look/Heavens.h"
#include "engine/time/SideTask.h"

/// Finds the surroundings, suns and planet of the current game, and reads their pictures.
class HeavensWatch {
public:
    using CanTake = std::function<bool(const SideTask<Image>&)>;
    /// A picture that can't be read is logged once, and left out; one that can't be taken yet is not, so then
    /// there is nothing. `enough` is as in `Image::Decode`.
    std::optional<Heavens> Now(int enough, const CanTake& canTake);

private:
    struct Picture {
        std::string file;
        std::optional<SideTask<Image>> reading;
        std::shared_ptr<const Image> image;

        /// Of no file when the name is empty.
        template <class Kind>
        const std::shared_ptr<const Image>& Of(const Asset<Kind>& asset, int enough, const CanTake& canTake);
    };

    Picture sky, lightFrom, planetMap;
};
