#include "engine/content/Templates.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/TreeReader.h"

Ref<SceneObject> Templates::Find(const std::string& name) {
    if (const auto found = known.find(name); found != known.end())
        return found->second.get();
    const auto file = content.Templates().find(name);
    if (file == content.Templates().end()) {
        LogError("There is no template " + name);
        return {};
    }
    if (std::ranges::find(reading, name) != reading.end()) {
        std::string circle;
        for (const std::string& one : reading)
            circle += one + " builds upon ";
        LogError(file->second + ": " + circle + name + ", which is a circle");
        return {};
    }

    reading.push_back(name);
    TreeReader reader(content, classes, *this);
    std::unique_ptr<SceneObject> object;
    try {
        const Reader::Inside inside(reader, file->second);
        object = reader.ReadTemplate(Content::Read(file->second), name);
    } catch (const std::exception& error) {
        LogError(error.what());
    }
    reading.pop_back();
    for (const std::string& problem : reader.Problems())
        LogError(problem);
    return known.emplace(name, std::move(object)).first->second.get();
}

Ref<SceneObject> Template(const std::string& name) { return Game::Current()->templates.Find(name); }
