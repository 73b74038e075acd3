#pragma once

#include <memory>
#include <string>

#include "engine/look/Heavens.h"

/// Finds the surroundings, suns and planet of the current game, and reads their pictures.
class HeavensWatch {
public:
    /// A picture that can't be read is logged once, and left out. `enough` is as in `Image::Decode`.
    Heavens Now(int enough);

private:
    struct Picture {
        std::string file;
        std::shared_ptr<const Image> image;

        /// Of no file when the name is empty.
        template <class Kind>
        const std::shared_ptr<const Image>& Of(const Asset<Kind>& asset, int enough);
    };

    Picture sky, lightFrom, planetMap;
};
