/*
 * Reads a material's file when it is first asked for and keeps the result by name, so that later
 * calls get the same instance.
 */
#include "engine/scenery/Materials.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/content/Content.h"

Material& Materials::Edit(const MaterialAsset& asset) {
    // Goes up on the mere request, as what the caller does with the reference can't be seen here.
    ++version;
    return Find(asset);
}

Material Materials::ReadFile(const MaterialAsset& asset, Reader& reader) {
    const Reader::Inside inside(reader, asset.File());
    Material material;
    try {
        TypeOf<Material>().Read(&material, Content::Read(Game::Current()->content.PathOf(asset.File())),
                                reader);
    } catch (const std::exception& error) {
        reader.Report(error.what());
    }
    return material;
}

Material& Materials::Find(const MaterialAsset& asset) {
    if (const auto found = known.find(asset.name); found != known.end())
        return found->second;
    Reader reader(Reader::Unknown::Report);
    const Material material = ReadFile(asset, reader);
    // Throwing before anything is stored lets the next request read the file again.
    if (!reader.Problems().empty())
        throw std::runtime_error(reader.Problems().front());
    return known[asset.name] = material;
}
