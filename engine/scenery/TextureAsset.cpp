/*
 * Gets the pixels of a texture from its live picture where it has one, or else from its file.
 */
#include "engine/scenery/TextureAsset.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Content.h"

Image TextureAsset::Read(int enough) const {
    return live ? live->Read() : ReadPicture(Game::Current()->content.PathOf(File()), File(), enough);
}

Image ReadPicture(const std::string& path, const std::string& name, int enough) {
    std::ostringstream bytes;
    // Inserting no bytes counts as a failure too, so an empty file also ends here.
    if (!(bytes << std::ifstream(path, std::ios::binary).rdbuf()))
        throw std::runtime_error("The picture " + name + " can't be opened. Check its name.");
    return Image::Decode(bytes.view(), name, enough);
}
