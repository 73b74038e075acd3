#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class Preload;

/// Finds the models that a `Preload` has loaded: of its templates and of its scene, hidden ones too, and of
/// all templates that their components' fields refer to. Templates may have to be read for that, so it can be
/// spread over several frames.
class ModelSearch {
public:
    explicit ModelSearch(const Preload& preload);

    bool IsDone() const { return open.empty() && templates.empty(); }
    /// Looks into the scene at first, and then into one template at a time; returns what is new.
    std::set<std::string> Next();

private:
    void Look(SceneObject& object, std::set<std::string>& fresh);

    std::vector<Ref<SceneObject>> open;
    std::vector<std::string> templates;
    std::set<const SceneObject*> seenTemplates;
    std::set<std::string> models;
};
