#pragma once

#include <memory>

#include "engine/content/Asset.h"
#include "engine/scenery/LiveTexture.h"

struct TextureKind {
    static constexpr const char* Folder = "textures";
    static constexpr const char* Ending = "";
};

/// A picture of the content, with its ending: "sand.jpg". Code may put one of its own in its place.
struct TextureAsset : Asset<TextureKind> {
    TextureAsset() = default;
    TextureAsset(std::string name) : Asset{std::move(name)} {}
    TextureAsset(std::shared_ptr<LiveTexture> live) : live(std::move(live)) {}

    std::shared_ptr<LiveTexture> live;

    bool operator==(const TextureAsset&) const = default;
    bool IsNone() const { return !live && name.empty(); }
    /// Throws when there is none, or it can't be read.
    Image Read(int enough = Image::LongestSide) const;
};

template <>
struct TypeFor<TextureAsset> : TypeFor<Asset<TextureKind>> {
    void Copy(void* to, const void* from) const override {
        *static_cast<TextureAsset*>(to) = *static_cast<const TextureAsset*>(from);
    }
};

/// Reads a PNG or JPEG file, on any thread. Throws a message with that name.
Image ReadPicture(const std::string& path, const std::string& name, int enough = Image::LongestSide);
