/*
 * Finds the models of the scene and of the named templates in a single call. ObjectsInFields
 * supplies the references that components hold, and FindModels follows these and the children
 * until its stack is empty.
 */
#include "engine/scenery/Preload.h"

#include "engine/content/Templates.h"
#include "engine/objects/Scene.h"
#include "engine/scenery/Model.h"

namespace {

/// Only those in fields and lists of its own, not in records.
std::vector<Ref<SceneObject>> ObjectsInFields(const Component& component) {
    using List = std::vector<Ref<SceneObject>>;
    // Fields are reached from the start of the most derived object, which can differ from the
    // address of its Component base.
    const void* whole = dynamic_cast<const void*>(&component);
    List found;
    for (const Field& field : component.Class().Fields())
        if (field.type == &TypeOf<Ref<SceneObject>>()) {
            found.push_back(*static_cast<const Ref<SceneObject>*>(field.In(whole)));
        } else if (field.type == &TypeOf<List>()) {
            const List& list = *static_cast<const List*>(field.In(whole));
            found.insert(found.end(), list.begin(), list.end());
        }
    return found;
}

}  // namespace

std::set<std::string> Preload::FindModels() const {
    // Needs an object that is in a scene.
    std::vector<Ref<SceneObject>> open = object.GetScene()->Roots();
    for (const std::string& name : templates)
        open.push_back(Template(name));

    std::set<const SceneObject*> seen;
    std::set<std::string> models;
    while (!open.empty()) {
        const Ref<SceneObject> next = open.back();
        open.pop_back();
        // Empty fields give null references. Dropping what was met before also ends circles, such
        // as two objects that refer to each other.
        if (!next || !seen.insert(next.Get()).second)
            continue;
        for (const Ref<SceneObject>& child : next->Children())
            open.push_back(child);
        for (const Ref<Component>& component : next->Components()) {
            if (const Ref<Model> model = Cast<Model>(*component); model && !model->name.IsNone())
                models.insert(model->name.name);
            for (const Ref<SceneObject>& other : ObjectsInFields(*component))
                open.push_back(other);
        }
    }
    return models;
}
