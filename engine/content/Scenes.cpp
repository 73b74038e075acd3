#include "engine/content/Scenes.h"

#include <algorithm>
#include <chrono>
#include <future>
#include <nlohmann/json.hpp>

#include "engine/content/Content.h"
#include "engine/content/TreeReader.h"
#include "engine/log/Log.h"
#include "engine/objects/Lifecycle.h"
#include "engine/time/Clock.h"

/// A background load between its request and the frame that brings it in.
struct SceneLoadState {
    std::string name;
    SceneMode mode;
    std::future<Json> text;
    bool isDone = false;
    bool hasFailed = false;
};

bool SceneLoad::IsDone() const { return !state || state->isDone; }

bool SceneLoad::HasFailed() const { return IsDone() && (!state || state->hasFailed); }

Scenes::Scenes(const Content& content, const ClassList& classes, Templates& templates, Lifecycle& lifecycle,
               Index& index, Clock& clock)
    : content(content),
      classes(classes),
      templates(templates),
      lifecycle(lifecycle),
      index(index),
      clock(clock),
      persistent(std::make_unique<Scene>("", index)) {
    scenes.push_back(std::make_unique<Scene>("", index));
    active = scenes.front().get();
}

Scenes::~Scenes() = default;

bool Scenes::Exists(const std::string& name) const { return content.Scenes().contains(name); }

std::vector<const Scene*> Scenes::All() const {
    std::vector<const Scene*> all;
    for (const auto& scene : scenes)
        all.push_back(scene.get());
    return all;
}

bool Scenes::Load(const std::string& name, SceneMode mode) {
    const auto file = content.Scenes().find(name);
    if (file == content.Scenes().end()) {
        LogError("There is no scene " + name);
        return false;
    }
    try {
        return Bring(name, mode, Content::Read(file->second));
    } catch (const std::exception& error) {
        LogError(error.what());
        return false;
    }
}

SceneLoad Scenes::LoadInBackground(const std::string& name, SceneMode mode) {
    SceneLoad load;
    load.state = std::make_shared<SceneLoadState>(SceneLoadState{name, mode, {}});
    const auto file = content.Scenes().find(name);
    if (file == content.Scenes().end()) {
        LogError("There is no scene " + name);
        load.state->isDone = load.state->hasFailed = true;
        return load;
    }
    load.state->text = std::async(std::launch::async, &Content::Read, file->second);
    loads.push_back(load.state);
    return load;
}

void Scenes::FinishLoads(bool mayWait) {
    while (!loads.empty()) {
        const std::shared_ptr<SceneLoadState> load = loads.front();
        if (!mayWait && load->text.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return;
        loads.erase(loads.begin());
        try {
            load->hasFailed = !Bring(load->name, load->mode, load->text.get());
        } catch (const std::exception& error) {
            load->hasFailed = true;
            LogError(error.what());
        }
        load->isDone = true;
    }
}

bool Scenes::Bring(const std::string& name, SceneMode mode, const Json& json) {
    TreeReader reader(content, classes, templates);
    TreeReader::Tree tree;
    {
        const Reader::Inside inside(reader, content.Scenes().find(name)->second);
        tree = reader.ReadScene(json);
    }
    for (const std::string& problem : reader.Problems())
        LogError(problem);

    scenes.push_back(std::make_unique<Scene>(name, index));
    Scene& scene = *scenes.back();
    if (mode == SceneMode::Replace) {
        active = &scene;
        clock.scale = 1;
        while (scenes.size() > 1)
            Close(*scenes.front());
    }
    std::vector<SceneObject*> tops;
    for (auto& object : tree)
        tops.push_back(&scene.Take(std::move(object)));
    lifecycle.Refresh(tops);
    Loaded.Raise(scene, mode);
    return true;
}

void Scenes::Unload(const std::string& name) {
    const auto found = std::ranges::find_if(
        scenes, [&](const auto& scene) { return scene->Name() == name && scene.get() != active; });
    if (found != scenes.end())
        Close(**found);
}

void Scenes::Close(Scene& scene) {
    // A disable hook may leave something new behind, which has to go too; one that does so for ever may not.
    constexpr int MostRounds = 10;
    for (int round = 0; round < MostRounds; ++round)
        for (const Ref<SceneObject>& object : scene.Roots())
            if (object)
                object->Destroy();
    for (const Ref<SceneObject>& object : scene.Roots()) {
        LogError(object->Path() + " comes back whenever its scene is closed, so it stays");
        object->Persist();
    }
    std::erase_if(scenes, [&](const auto& one) { return one.get() == &scene; });
}

void Scenes::Clear() {
    loads.clear();
    for (const Ref<SceneObject>& object : persistent->Roots())
        if (object)
            object->Destroy();
    for (const auto& scene : scenes)
        for (const Ref<SceneObject>& object : scene->Roots())
            if (object)
                object->Destroy();
}
