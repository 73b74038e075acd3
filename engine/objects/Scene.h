#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/classes/Ref.h"

class Index;
class SceneObject;

/// A part of the running world that comes and goes as a whole: a list of objects without parents.
class Scene {
public:
    Scene(std::string name, Index& index) : name(std::move(name)), index(index) {}
    Scene(const Scene&) = delete;

    const std::string& Name() const { return name; }
    std::vector<Ref<SceneObject>> Roots() const;

    /// Takes an object with all below it in, at the top or below a parent. No hook runs yet.
    SceneObject& Take(std::unique_ptr<SceneObject> object, SceneObject* parent = nullptr);

private:
    friend class SceneObject;

    void Register(SceneObject& object);

    std::string name;
    Index& index;
    std::vector<SceneObject*> roots;
};
