/*
 * Builds a template at its first request and keeps it, so later requests get the same object. Find
 * reads the text, and Build hands it to a TreeReader along with this store, so a template that
 * builds upon another leads back here before the outer one is done. The list reading holds that
 * chain.
 */
#include "engine/content/Templates.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/TreeReader.h"

Ref<SceneObject> Templates::Find(const std::string& name) {
    if (const auto found = known.find(name); found != known.end())
        return found->second.get();
    const std::string* file = FileOf(name);
    if (!file)
        return {};
    try {
        return Build(name, *file, Content::Read(*file));
    } catch (const std::exception& error) {
        LogError(error.what());
        return {};
    }
}

const std::string* Templates::FileOf(const std::string& name) const {
    const auto found = content.Templates().find(name);
    if (found != content.Templates().end())
        return &found->second;
    LogError("There is no template " + name);
    return nullptr;
}

Ref<SceneObject> Templates::Build(const std::string& name, const std::string& file, const Json& json) {
    // With Egg and Hen being read, a request for Egg gives "Egg builds upon Hen builds upon Egg".
    // Without this test the two would call each other without end.
    if (std::ranges::find(reading, name) != reading.end()) {
        std::string circle;
        for (const std::string& one : reading)
            circle += one + " builds upon ";
        LogError(file + ": " + circle + name + ", which is a circle");
        return {};
    }
    struct Entry {
        std::vector<std::string>& reading;
        // Runs on every way out. If a name stayed after an exception, the next request for it
        // would look like a circle.
        ~Entry() { reading.pop_back(); }
    };
    reading.push_back(name);
    const Entry entry{reading};
    TreeReader reader(content, classes, *this);
    const Reader::Inside inside(reader, file);
    std::unique_ptr<SceneObject> object = reader.ReadTemplate(json, name);
    for (const std::string& problem : reader.Problems())
        LogError(problem);
    // value throws on anything but an object, hence the first test. Only a plain true counts, not
    // 1 or "true".
    if (json.is_object() && json.value("isBase", Json()) == Json(true))
        bases.insert(name);
    return known.emplace(name, std::move(object)).first->second.get();
}

Ref<SceneObject> Template(const std::string& name) { return Game::Current()->templates.Find(name); }
