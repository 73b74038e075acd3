/*
 * Turns the JSON of a scene or template into loose objects in two passes. The first walks the
 * text: MakeObject makes each object, ReadObject and ReadKey fill it, children and changes lead
 * back into ReadObject, and each component's fields are only queued in `waiting`. The second,
 * ReadFields, runs when the whole tree stands and hands the fields to their classes, which can
 * resolve references through Find. `tops` holds plain pointers to objects that the caller's result
 * owns, and `waiting` refers into the caller's JSON, so both must outlive the read.
 */
#include "engine/content/TreeReader.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/classes/ClassList.h"
#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"

namespace {

/// "SoundSource#2" is the second of its class on the object.
struct Numbered {
    std::string name;
    std::size_t number = 1;

    // Without a '#', find gives npos, the whole text is the name and the number stays 1. For
    // "SoundSource#2" the name has 11 characters and the digits are read from index 12. If no
    // digits follow the '#', from_chars leaves the 1 alone; "#0" does give 0, which callers have
    // to turn down.
    explicit Numbered(std::string_view text) : name(text.substr(0, text.find('#'))) {
        if (name.size() < text.size())
            std::from_chars(text.data() + name.size() + 1, text.data() + text.size(), number);
    }
};

/// The components that this class name stands for, in their order.
std::vector<Ref<Component>> ComponentsCalled(const SceneObject& object, const std::string& name) {
    std::vector<Ref<Component>> found = object.Components();
    // Works on a copy of the list, so the object keeps its components. Only the exact class name
    // counts.
    std::erase_if(found, [&](const auto& component) { return component->Class().Name() != name; });
    return found;
}

// Only a literal true counts, not 1 or "true". The check for an object comes first because value()
// throws on other kinds of JSON.
bool AsksForRemoval(const Json& json) { return json.is_object() && json.value("remove", Json()) == Json(true); }

}  // namespace

TreeReader::TreeReader(const Content& content, const ClassList& classes, Templates& templates)
    : Reader(Unknown::Report), content(content), classes(classes), templates(templates) {}

TreeReader::Tree TreeReader::ReadScene(const Json& json) {
    Tree tree;
    // contains() must come before the [] on constant JSON, which may not be asked for a missing
    // key.
    if (!json.is_object() || !json.contains("objects") || !json["objects"].is_array()) {
        Report("a scene needs a list of \"objects\"");
        return tree;
    }
    for (const Json& entry : json["objects"]) {
        tree.push_back(MakeObject(entry, ""));
        // The pointer stays good while `tree` grows, since only the unique_ptr moves and not the
        // object.
        tops.push_back(tree.back().get());
        ReadObject(*tops.back(), entry);
    }
    // Only after the loop, so that a field of the first object can refer to the last one.
    ReadFields();
    return tree;
}

std::unique_ptr<SceneObject> TreeReader::ReadTemplate(const Json& json, const std::string& name) {
    std::unique_ptr<SceneObject> object = MakeObject(json, name);
    // Also names an object that MakeObject has copied from another template. A "name" key in the
    // text still wins, since ReadObject applies it afterwards.
    object->SetName(name);
    tops.push_back(object.get());
    ReadObject(*object, json);
    ReadFields();
    return object;
}

// `name` is the fallback for a text without a name. JSON that is no object still gives an empty
// object here, and ReadObject then reports it.
std::unique_ptr<SceneObject> TreeReader::MakeObject(const Json& json, const std::string& name) {
    const Json given = json.is_object() ? json.value("name", Json()) : Json();
    const Json original = json.is_object() ? json.value("template", Json()) : Json();
    std::string known = given.is_string() ? given.get<std::string>() : name;
    if (original.is_string()) {
        // There is no object yet whose path could stand in the message, so the name it is going to
        // have does.
        const Inside inside(*this, known);
        if (const Ref<SceneObject> found = templates.Find(original.get<std::string>()))
            return CopyLoose(*found);
        Report("there is no template " + original.get<std::string>());
    }
    // A missing template ends here too: the object starts out empty, and the rest of its text is
    // still read into it.
    return SceneObject::Loose(known.empty() ? "Object" : std::move(known));
}

void TreeReader::ReadObject(SceneObject& object, const Json& json) {
    if (!json.is_object()) {
        ReportKind("an object", json);
        return;
    }
    for (const auto& [key, value] : json.items()) {
        // Made anew for each key, because a "name" key may change the path that the next messages
        // show.
        const Inside inside(*this, object.Path());
        ReadKey(object, key, value);
    }
    // After the components, which their changes may refer to, and outside of this object's place in messages.
    if (json.contains("children"))
        ReadChildren(object, json["children"]);
    // Comes after the children, so that a path in it can also reach a child that the same text has
    // just added.
    if (json.contains("change"))
        ReadChanges(object, json["change"]);
}

void TreeReader::ReadKey(SceneObject& object, const std::string& key, const Json& json) {
    // Listed so that they are not reported as unknown. MakeObject reads the template, ReadObject
    // the children and changes, and ReadChanges looks at "remove".
    if (key == "template" || key == "children" || key == "change" || key == "remove" ||
        key == "isBase")
        return;
    // Stands before the Inside below, so messages name the component without a "components" in
    // front.
    if (key == "components") {
        if (!json.is_object())
            ReportKind("components by their classes", json);
        else
            for (const auto& [name, fields] : json.items())
                ReadComponent(object, name, fields);
        return;
    }

    const Inside inside(*this, key);
    std::string text;
    bool isActive = true;
    if (key == "name") {
        TypeOf<std::string>().Read(&text, json, *this);
        // An empty text leaves the object its present name, by which paths find it.
        if (!text.empty())
            object.SetName(text);
    } else if (key == "tag") {
        TypeOf<std::string>().Read(&text, json, *this);
        object.SetTag(text);
    } else if (key == "active") {
        TypeOf<bool>().Read(&isActive, json, *this);
        object.SetActive(isActive);
    } else if (key == "layer") {
        ReadLayer(object, json);
    } else if (key == "position" || key == "rotation" || key == "scale") {
        ReadPlace(object.transform, key, json);
    } else {
        Report("objects have no such key");
    }
}

// Starts from the present place and replaces one part of it, so the other two keep what a template
// or an earlier key has set.
void TreeReader::ReadPlace(Transform& transform, const std::string& key, const Json& json) {
    Vector3 position = transform.LocalPosition(), scale = transform.LocalScale();
    Quaternion rotation = transform.LocalRotation();
    if (key == "position")
        TypeOf<Vector3>().Read(&position, json, *this);
    else if (key == "rotation")
        TypeOf<Quaternion>().Read(&rotation, json, *this);
    else if (json.is_number())
        scale = Vector3::One * json.get<float>();
    else
        TypeOf<Vector3>().Read(&scale, json, *this);
    // The product of the rotation with itself is not finite as soon as one of its parts is not, so
    // one test covers all of them. On failure the transform stays untouched.
    if (position.IsFinite() && scale.IsFinite() && std::isfinite(Dot(rotation, rotation)))
        transform.SetLocalPlace(position, rotation, scale);
    else
        ReportKind("finite numbers", json);
}

void TreeReader::ReadLayer(SceneObject& object, const Json& json) {
    // -1 means no layer was recognised. Other kinds of JSON, even 2.0, which is no integer, keep
    // it and are reported below.
    int layer = -1;
    if (json.is_string())
        layer = content.Layer(json.get<std::string>());
    else if (json.is_number_integer())
        layer = json.get<int>();
    if (layer >= 0 && layer < Content::LayerCount)
        object.layer = layer;
    else
        ReportKind("a layer", json);
}

void TreeReader::ReadComponent(SceneObject& object, const std::string& name, const Json& json) {
    const Inside inside(*this, name);
    const Numbered wanted(name);
    const std::vector<Ref<Component>> present = ComponentsCalled(object, wanted.name);
    // The number may be one past those present, which asks for a new component. With two
    // SoundSources on the object, "SoundSource#3" adds one, while "#4" would leave a gap and is
    // reported, as is "#0".
    if (wanted.number == 0 || wanted.number > present.size() + 1) {
        Report("there are only " + std::to_string(present.size()) + " of these before it");
        return;
    }
    // Numbers count from 1, so "#2" takes present[1]. Null means that the component has yet to be
    // made.
    Ref<Component> component = wanted.number <= present.size() ? present[wanted.number - 1] : nullptr;
    // Decided before anything is made: removing the one past the last is reported and adds
    // nothing.
    if (AsksForRemoval(json)) {
        if (component)
            component->Destroy();
        else
            Report("there is nothing to remove");
        return;
    }
    if (!component) {
        const ClassTable* table = classes.Find(wanted.name);
        if (!table || !table->Make) {
            Report("there is no such component, or no Classes.cpp lists it");
            return;
        }
        // What Add throws becomes a report, so that one component that cannot be added does not
        // stop the rest of the text.
        try {
            component = object.Add(*table);
        } catch (const std::exception& error) {
            Report(error.what());
            return;
        }
    }
    // Components that were there already are queued as well. If a later change names the same
    // component, its fields stand further back in the queue and win.
    waiting.push_back({component, json});
}

void TreeReader::ReadChildren(SceneObject& object, const Json& json) {
    if (!json.is_array()) {
        ReportKind("a list of children", json);
        return;
    }
    // The child joins its parent before its own text is read, so nested children and changes work
    // on an object that is already in the tree. Without a "name" it is called "Object".
    for (const Json& entry : json)
        ReadObject(object.AddLoose(MakeObject(entry, "")), entry);
}

void TreeReader::ReadChanges(SceneObject& object, const Json& json) {
    if (!json.is_object()) {
        ReportKind("changes by the paths of the children", json);
        return;
    }
    for (const auto& [path, changes] : json.items()) {
        const Ref<SceneObject> child = object.FindChild(path);
        // ReadObject has already left the place that named this object, so the message carries the
        // path itself.
        if (!child)
            Report(object.Path() + " has no child " + path + " to change");
        else if (AsksForRemoval(changes))
            child->Destroy();
        else
            ReadObject(*child, changes);
    }
}

void TreeReader::ReadFields() {
    for (const auto& [component, fields] : waiting) {
        // A "remove" that was read later may have destroyed the component after it was queued.
        if (!component)
            continue;
        const Inside inside(*this, component->Path());
        if (!fields.is_object()) {
            ReportKind("fields by their names", fields);
            continue;
        }
        // Find starts relative paths here, so this has to be set before the first field of each
        // component is read.
        holder = &component->object;
        for (const auto& [key, value] : fields.items()) {
            // Belongs to the component itself and not to the fields of its class, so ReadField
            // does not get it.
            if (key != "enabled") {
                component->Class().ReadField(component->Whole(), key, value, *this);
                continue;
            }
            bool isEnabled = component->IsEnabled();
            TypeOf<bool>().Read(&isEnabled, value, *this);
            component->SetEnabled(isEnabled);
        }
    }
}

// Resolves what a field refers to: "../Lamp", "/Room/Lamp:SoundSource#2" or {"template": "Torch"}.
// Null is a valid way to refer to nothing and is not reported; other failures are reported and
// give an empty Ref.
Ref<Referable> TreeReader::Find(const Json& reference, const Wanted& wanted) {
    if (reference.is_null())
        return {};
    const bool isTemplate = reference.is_object() && reference.contains("template");
    const Json& name = isTemplate ? reference["template"] : reference;
    if (!name.is_string()) {
        ReportKind("the path of an object", reference);
        return {};
    }
    const std::string text = name.get<std::string>();
    // A view into `text`, which must live as long. Comparing the two sizes below tells whether a
    // ':' followed.
    const std::string_view path = std::string_view(text).substr(0, text.find(':'));
    const Ref<SceneObject> object = isTemplate ? templates.Find(std::string(path)) : FindObject(path);
    if (!object) {
        Report("there is no " + std::string(isTemplate ? "template " : "object at ") + std::string(path));
        return {};
    }
    // Without a ':' the object itself comes first, then the first of its components that suits.
    if (path.size() == text.size() && wanted.suits(*object))
        return object;
    for (const Ref<Component>& component : object->Components())
        if (path.size() == text.size() && wanted.suits(*component))
            return component;
    if (path.size() < text.size()) {
        const Numbered numbered(std::string_view(text).substr(path.size() + 1));
        const auto called = ComponentsCalled(*object, numbered.name);
        // "Lamp:SoundSource#2" gives called[1]. A number of 0, one past the end or an unsuitable
        // class falls through to the report.
        if (numbered.number > 0 && numbered.number <= called.size() && wanted.suits(*called[numbered.number - 1]))
            return called[numbered.number - 1];
    }
    Report(text + " is no " + std::string(wanted.name));
    return {};
}

bool TreeReader::HasFile(const std::string& file) { return std::filesystem::exists(content.PathOf(file)); }

// Walks the path one step at a time. From a holder /Room/Lamp, "../Door" goes up to Room and then
// down to its child Door. An empty path is the holder itself, so ":SoundSource" means a component
// beside the one being read.
Ref<SceneObject> TreeReader::FindObject(std::string_view path) const {
    // Null stands for the place above the topmost objects.
    SceneObject* at = path.starts_with('/') ? nullptr : holder;
    if (path.starts_with('/'))
        path.remove_prefix(1);
    while (!path.empty()) {
        const std::string_view step = path.substr(0, path.find('/'));
        // The last step has no '/' behind it, so without the min this would remove one character
        // too many.
        path.remove_prefix(std::min(step.size() + 1, path.size()));
        if (step == ".")
            continue;
        if (step == "..") {
            // Above a topmost object there is null, and the next name is then looked up among
            // `tops`. Further ".." stay there.
            at = at ? at->Parent().Get() : nullptr;
        } else if (at) {
            at = at->FindChild(step).Get();
            if (!at)
                return {};
        } else {
            // If several topmost objects share a name, the first one is found.
            const auto top = std::ranges::find(tops, step, &SceneObject::Name);
            if (top == tops.end())
                return {};
            at = *top;
        }
    }
    // Null if the path ends above the topmost objects, as "/" does; Find reports that like a
    // missing object.
    return at;
}
