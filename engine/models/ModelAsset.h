#pragma once

#include <memory>

#include "engine/content/Asset.h"
#include "engine/models/Rig.h"

struct ModelKind {
    static constexpr const char* Folder = "models";
    static constexpr const char* Ending = ".glb";
};
/// A model of the content, such as "tank".
using ModelAsset = Asset<ModelKind>;

/// What can move in a model: read once in a game, and shared by all who use it. Throws when it can't be read.
std::shared_ptr<const Rig> RigOf(const ModelAsset& model);
