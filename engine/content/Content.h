#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/content/Asset.h"

/// The folder of all that people see and hear, by the names under which the game asks for it. Nothing here
/// changes while games run, so several can share it, and loads in the background too.
class Content {
public:
    explicit Content(std::string folder);

    /// Files by name. Scenes are called by their path below "scenes": "gallery/ground". Templates are called
    /// by their file alone, so that they can be moved between folders.
    using Files = std::map<std::string, std::string, std::less<>>;
    const Files& Scenes() const { return scenes; }
    const Files& Templates() const { return templates; }

    /// Where a file of the content lies on this device.
    std::string PathOf(std::string_view file) const { return folder + "/" + std::string(file); }
    /// A table or other text that a field refers to. Throws, naming the file.
    std::string ReadText(const TextAsset& text) const;
    /// The text of a scene or template. Throws, naming the file and what is wrong with it.
    static Json Read(const std::string& file);

    static constexpr int LayerCount = 32;
    /// The number of a layer from "layers.json", or -1 for an unknown name.
    int Layer(std::string_view name) const;

private:
    std::string folder;
    Files scenes;
    Files templates;
    std::map<std::string, int, std::less<>> layers;
};
