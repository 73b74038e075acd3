/*
 * Links an object and all below it into a scene and enters them in the index, without running a
 * hook.
 */
#include "engine/objects/Scene.h"

#include "engine/objects/Index.h"
#include "engine/objects/SceneObject.h"

std::vector<Ref<SceneObject>> Scene::Roots() const { return {roots.begin(), roots.end()}; }

SceneObject& Scene::Take(std::unique_ptr<SceneObject> object, SceneObject* parent) {
    SceneObject& taken = *object.release();
    taken.parent = parent;
    (parent ? parent->children : roots).push_back(&taken);
    taken.transform.Changed();
    // Comes last, so that an object enters the index only with its parent and its place among the
    // siblings set.
    Register(taken);
    return taken;
}

void Scene::Register(SceneObject& object) {
    object.scene = this;
    index.Add(object);
    for (Component* component : object.components)
        index.Add(*component);
    for (SceneObject* child : object.children)
        Register(*child);
}
