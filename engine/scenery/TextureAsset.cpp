#include "engine/scenery/TextureAsset.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Content.h"

Image TextureAsset::Read(int enough) const {
    return live ? live->Read() : ReadPicture(File(), enough);
}

Image ReadPicture(const std::string& file, int enough) {
    std::ostringstream bytes;
    if (!(bytes << std::ifstream(Game::Current()->content.PathOf(file), std::ios::binary).rdbuf()))
        throw std::runtime_error("The picture " + file + " can't be opened. Check its name.");
    return Image::Decode(bytes.view(), file, enough);
}
