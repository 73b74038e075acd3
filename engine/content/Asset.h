#pragma once

#include <string>

#include "engine/classes/Types.h"

/// The name of a file of the content: a model, a sound, a table. When a scene or template names one that is
/// missing, that is reported as it is read.
template <class Kind>
struct Asset {
    std::string name;

    bool operator==(const Asset&) const = default;
    bool IsNone() const { return name.empty(); }
    /// Below the content's folder.
    std::string File() const { return std::string(Kind::Folder) + "/" + name + Kind::Ending; }
};

struct TextKind {
    static constexpr const char* Folder = "texts";
    static constexpr const char* Ending = "";
};
/// A table or another text, with its ending: "ranks.json". `Content::ReadText` reads it.
using TextAsset = Asset<TextKind>;

template <class Kind>
struct TypeFor<Asset<Kind>> : Type {
    std::string Name() const override { return std::string("name from ") + Kind::Folder; }
    void Read(void* value, const Json& json, Reader& reader) const override {
        Asset<Kind>& asset = *static_cast<Asset<Kind>*>(value);
        TypeOf<std::string>().Read(&asset.name, json, reader);
        if (!asset.IsNone() && !reader.HasFile(asset.File()))
            reader.Report("there is no " + asset.File());
    }
    void Write(const void* value, Json& json, const Writing& writing) const override {
        TypeOf<std::string>().Write(&static_cast<const Asset<Kind>*>(value)->name, json, writing);
    }
    void Copy(void* to, const void* from) const override {
        *static_cast<Asset<Kind>*>(to) = *static_cast<const Asset<Kind>*>(from);
    }
};
