/*
 * Maps the content folder once, when a Content is constructed, and reads texts only on request.
 * The constructor walks the scene and template folders into maps from name to path and loads the
 * layer table. Later lookups use those maps alone, so a file added afterwards is not found by
 * name. Texts go through ReadFile and, for JSON, on through ParseJson.
 */
#include "engine/content/Content.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/data/ParseJson.h"

namespace {

/// All JSON files below a folder, by their paths without the ending.
Content::Files FindFiles(const std::filesystem::path& folder) {
    Content::Files found;
    if (!std::filesystem::is_directory(folder))
        return found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".json")
            continue;
        std::filesystem::path name = entry.path().lexically_relative(folder);
        // "gallery/ground.json" gets the key "gallery/ground". generic_string writes forward
        // slashes on every platform, which the constructor needs when it cuts template names at
        // the last one.
        found.emplace(name.replace_extension().generic_string(), entry.path().string());
    }
    return found;
}

std::string ReadFile(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(stream), {});
    // A file that cannot be opened leaves the stream failed. An empty file does not, and gives an
    // empty text.
    if (!stream)
        throw std::runtime_error("Cannot read " + file);
    return text;
}

}  // namespace

Content::Content(std::string folder) : folder(std::move(folder)) {
    if (!std::filesystem::is_directory(this->folder))
        throw std::runtime_error("There is no content in " + this->folder);
    scenes = FindFiles(this->folder + "/scenes");
    for (const auto& [path, file] : FindFiles(this->folder + "/templates")) {
        // "street/Post" becomes "Post". Without a slash, rfind gives npos and adding 1 wraps to 0,
        // so the whole name stays. emplace keeps the first entry, which the message needs.
        const auto [known, isNew] = templates.emplace(path.substr(path.rfind('/') + 1), file);
        if (!isNew)
            throw std::runtime_error("Two templates have one name: " + known->second + " and " + file);
    }
    const std::string layerFile = this->folder + "/layers.json";
    if (!std::filesystem::exists(layerFile))
        return;
    const Json table = Read(layerFile);
    for (const auto& [name, number] : table.items()) {
        // The type is tested first, so 1.5 or a text is refused before any comparison, and
        // get<int> sees only 0 to 31.
        if (!number.is_number_integer() || number < 0 || number >= LayerCount)
            throw std::runtime_error(layerFile + ": " + name + " needs a number from 0 to 31");
        layers.emplace(name, number.get<int>());
    }
}

std::string Content::ReadText(const TextAsset& text) const { return ReadFile(PathOf(text.File())); }

Json Content::Read(const std::string& file) { return ParseJson(ReadFile(file), file); }

int Content::Layer(std::string_view name) const {
    const auto found = layers.find(name);
    return found == layers.end() ? -1 : found->second;
}
