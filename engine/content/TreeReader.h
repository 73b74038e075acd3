#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/Reader.h"
#include "engine/objects/SceneObject.h"

class ClassList;
class Content;
class Templates;

/// Builds the objects that the text of a scene or template describes, outside of all scenes. What is wrong is
/// reported with file, object and field, and the rest is built. `engine/content/README.md` describes the text.
class TreeReader : public Reader {
public:
    using Tree = std::vector<std::unique_ptr<SceneObject>>;

    TreeReader(const Content& content, const ClassList& classes, Templates& templates);

    Tree ReadScene(const Json& json);
    std::unique_ptr<SceneObject> ReadTemplate(const Json& json, const std::string& name);

    Ref<Referable> Find(const Json& reference, const Wanted& wanted) override;
    bool HasFile(const std::string& file) override;

private:
    /// Fields wait until all objects are there, since they may refer to any of them.
    struct Waiting {
        Ref<Component> component;
        const Json& fields;
    };

    /// With the template that it names, or empty.
    std::unique_ptr<SceneObject> MakeObject(const Json& json, const std::string& name);
    void ReadObject(SceneObject& object, const Json& json);
    void ReadKey(SceneObject& object, const std::string& key, const Json& json);
    void ReadPlace(Transform& transform, const std::string& key, const Json& json);
    void ReadLayer(SceneObject& object, const Json& json);
    void ReadComponent(SceneObject& object, const std::string& name, const Json& json);
    void ReadChildren(SceneObject& object, const Json& json);
    void ReadChanges(SceneObject& object, const Json& json);
    void ReadFields();

    Ref<SceneObject> FindObject(std::string_view path) const;
    Ref<Referable> FindComponent(const SceneObject& object, std::string_view name) const;

    const Content& content;
    const ClassList& classes;
    Templates& templates;

    std::vector<SceneObject*> tops;
    std::vector<Waiting> waiting;
    /// Whose fields are being read: paths start here.
    SceneObject* holder = nullptr;
};
