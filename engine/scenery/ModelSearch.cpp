/*
 * Collects model names by walking objects from a stack. The constructor fills it with the scene's
 * roots, and a call of Next works it empty, children and referred templates included; later calls
 * go on with the next template. Names found before are held back, so callers get each just once.
 */
#include "engine/scenery/ModelSearch.h"

#include "engine/content/Templates.h"
#include "engine/objects/Scene.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/Preload.h"

namespace {

/// Only those in fields and lists of its own, not in records.
std::vector<Ref<SceneObject>> ObjectsInFields(const Component& component) {
    using List = std::vector<Ref<SceneObject>>;
    // Gives the start of the whole object, as its Component part may lie further in.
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

ModelSearch::ModelSearch(const Preload& preload)
    : open(preload.object.GetScene()->Roots()), templates(preload.templates) {}

std::set<std::string> ModelSearch::Next() {
    if (open.empty() && !templates.empty()) {
        open.push_back(Template(templates.back()));
        templates.pop_back();
    }
    std::set<std::string> fresh;
    while (!open.empty()) {
        const Ref<SceneObject> next = open.back();
        open.pop_back();
        if (next)
            Look(*next, fresh);
    }
    return fresh;
}

void ModelSearch::Look(SceneObject& object, std::set<std::string>& fresh) {
    // What is in the scene is met once anyway, and may go while the search lasts.
    if (!object.GetScene() && !seenTemplates.insert(&object).second)
        return;
    const std::vector<Ref<SceneObject>> children = object.Children();
    open.insert(open.end(), children.begin(), children.end());
    for (const Ref<Component>& component : object.Components()) {
        if (const Ref<Model> model = Cast<Model>(*component);
            model && !model->name.IsNone() && models.insert(model->name.name).second)
            fresh.insert(model->name.name);
        // Objects in a scene are left to the walk through roots and children. They aren't
        // remembered as seen, so two that refer to each other would keep the loop going for ever.
        for (const Ref<SceneObject>& other : ObjectsInFields(*component))
            if (other && !other->GetScene())
                open.push_back(other);
    }
}
