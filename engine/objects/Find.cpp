/*
 * Answers searches from the index of the current game; where one object is wanted, it is the first
 * in the index's order, or none.
 */
#include "engine/objects/Find.h"

#include <algorithm>

#include "engine/content/Scenes.h"

namespace {

Ref<SceneObject> FirstOf(const std::vector<Ref<SceneObject>>& found) {
    return found.empty() ? nullptr : found.front();
}

}  // namespace

Ref<SceneObject> FindByName(std::string_view name, Inactive inactive) {
    return FirstOf(Game::Current()->index.FindByName(name, inactive));
}

Ref<SceneObject> FindByTag(std::string_view tag) { return FirstOf(FindAllByTag(tag)); }

std::vector<Ref<SceneObject>> FindAllByTag(std::string_view tag) {
    return Game::Current()->index.FindByTag(tag, Inactive::Skip);
}

Ref<SceneObject> FindByPath(std::string_view path) {
    if (path.starts_with('/'))
        path.remove_prefix(1);
    const std::string_view top = path.substr(0, path.find('/'));
    // "Base/Gate" gives "Base" and "Gate". For "Base" alone, min keeps the start at 4 instead of
    // 5, where substr would throw, and the rest is empty.
    const std::string_view rest = path.substr(std::min(top.size() + 1, path.size()));
    for (const Ref<SceneObject>& object : Game::Current()->index.FindByName(top, Inactive::Include)) {
        // The index finds the name at any depth, but a path starts at the top.
        if (object->Parent())
            continue;
        if (const Ref<SceneObject> found = rest.empty() ? object : object->FindChild(rest))
            return found;
    }
    return {};
}
