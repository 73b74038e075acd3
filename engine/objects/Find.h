#pragma once

#include <string_view>
#include <vector>

#include "engine/Game.h"
#include "engine/objects/Index.h"
#include "engine/objects/SceneObject.h"

// Searches through all scenes of the current game, in an order that is the same for all players.

template <class T>
std::vector<Ref<T>> FindAll(Inactive inactive = Inactive::Skip) {
    return Game::Current()->index.FindAll<T>(inactive);
}

/// The first one, or none.
template <class T>
Ref<T> FindFirst(Inactive inactive = Inactive::Skip) {
    const std::vector<Ref<T>> found = FindAll<T>(inactive);
    return found.empty() ? nullptr : found.front();
}

Ref<SceneObject> FindByName(std::string_view name, Inactive inactive = Inactive::Skip);
Ref<SceneObject> FindByTag(std::string_view tag);
std::vector<Ref<SceneObject>> FindAllByTag(std::string_view tag);
/// "/Base/Gate", in any scene; inactive ones too.
Ref<SceneObject> FindByPath(std::string_view path);
