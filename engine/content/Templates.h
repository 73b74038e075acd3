#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/Json.h"
#include "engine/objects/SceneObject.h"

class ClassList;
class Content;

/// The originals of a game's objects. They are objects themselves, outside of all scenes: their values can be
/// read and changed, and copies made later have them; their hooks never run.
class Templates {
public:
    Templates(const Content& content, const ClassList& classes) : content(content), classes(classes) {}

    /// Read at the first call. None when there is no such template, which is logged.
    Ref<SceneObject> Find(const std::string& name);

    /// Has the key "isBase": others build upon it, and by itself it is nothing that works.
    bool IsBase(const std::string& name) const { return bases.contains(name); }

private:
    /// Logs it when there is none.
    const std::string* FileOf(const std::string& name) const;
    Ref<SceneObject> Build(const std::string& name, const std::string& file, const Json& json);

    const Content& content;
    const ClassList& classes;
    std::map<std::string, std::unique_ptr<SceneObject>, std::less<>> known;
    std::set<std::string> bases;
    /// Those that are being read: each builds upon the next.
    std::vector<std::string> reading;
};

/// The template of this name in the current game.
Ref<SceneObject> Template(const std::string& name);
