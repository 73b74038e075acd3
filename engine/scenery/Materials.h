#pragma once

#include <map>
#include <string>

#include "engine/PerGame.h"
#include "engine/scenery/Material.h"

/// The materials of a game, each shared by all that name it. They throw when a file is missing or wrong.
class Materials {
public:
    const Material& Get(const MaterialAsset& asset) { return Find(asset); }
    /// Changes it for all its users, until the game ends. The reference is good until the next frame.
    Material& Edit(const MaterialAsset& asset);

    /// Another number whenever one may have changed.
    int Version() const { return version; }
    /// Reports what is wrong with the file.
    static Material ReadFile(const MaterialAsset& asset, Reader& reader);

private:
    Material& Find(const MaterialAsset& asset);

    std::map<std::string, Material> known;
    int version = 0;
};

inline PerGame<Materials> materials;
