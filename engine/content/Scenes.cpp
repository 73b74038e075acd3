/*
 * Keeps the list of open scenes and exchanges them. Load and LoadInBackground differ in when the
 * text is read; both end in Bring, which builds the objects, closes the old scenes when replacing,
 * hands the objects to the new one, raises Opened, lets the lifecycle run hooks and raises Loaded.
 * Hooks may call back into this class, so Bring checks afterwards whether its scene is still open.
 * Closed scenes are kept until FreeClosed, so that references to them hold until then.
 */
#include "engine/content/Scenes.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/content/Content.h"
#include "engine/content/TreeReader.h"
#include "engine/log/Log.h"
#include "engine/objects/Lifecycle.h"
#include "engine/time/Clock.h"

Scenes::Scenes(const Content& content, const ClassList& classes, Templates& templates, Loads& loads,
               Lifecycle& lifecycle, Index& index, Clock& clock)
    : content(content),
      classes(classes),
      templates(templates),
      loads(loads),
      lifecycle(lifecycle),
      index(index),
      clock(clock),
      persistent(std::make_unique<Scene>("", index)) {
    // A scene without a name is active from the start, so that Active has one to return before the
    // first load.
    scenes.push_back(std::make_unique<Scene>("", index));
    active = scenes.front().get();
}

Scenes::~Scenes() = default;

bool Scenes::Exists(const std::string& name) const {
    return content.Scenes().contains(name);
}

std::vector<const Scene*> Scenes::All() const {
    std::vector<const Scene*> all;
    for (const auto& scene : scenes)
        all.push_back(scene.get());
    return all;
}

const std::string* Scenes::FileOf(const std::string& name) const {
    // Only one step is followed: with A set to B and B set to C, A is read from B's file.
    const auto substitute = substitutes.find(name);
    const auto found = content.Scenes().find(substitute == substitutes.end() ? name : substitute->second);
    if (found != content.Scenes().end())
        return &found->second;
    LogError("There is no scene " + name);
    return nullptr;
}

bool Scenes::Load(const std::string& name, SceneMode mode) {
    const std::string* file = FileOf(name);
    if (!file)
        return false;
    try {
        return Bring(name, mode, Content::Read(*file));
    } catch (const std::exception& error) {
        LogError(error.what());
        return false;
    }
}

::Load Scenes::LoadInBackground(const std::string& name, SceneMode mode) {
    const std::string* file = FileOf(name);
    if (!file)
        return {};
    // The file is chosen now, so a later Substitute does not affect this load. The function keeps
    // this, so the Scenes must still exist when Loads::Finish calls it.
    return loads.Begin(*file, [this, name, mode](const Json& json) { return Bring(name, mode, json); });
}

std::vector<std::unique_ptr<SceneObject>> Scenes::Check(const std::string& name) {
    const std::string* file = FileOf(name);
    if (!file)
        return {};
    try {
        return Build(name, Content::Read(*file));
    } catch (const std::exception& error) {
        LogError(error.what());
        return {};
    }
}

std::vector<std::unique_ptr<SceneObject>> Scenes::Build(const std::string& name, const Json& json) {
    TreeReader reader(content, classes, templates);
    const Reader::Inside inside(reader, content.Scenes().find(name)->second);
    TreeReader::Tree tree = reader.ReadScene(json);
    // Mistakes in single fields are only logged, and the rest of the tree is still used.
    for (const std::string& problem : reader.Problems())
        LogError(problem);
    return tree;
}

bool Scenes::Bring(const std::string& name, SceneMode mode, const Json& json) {
    // Comes before any change to the list, so an exception in here leaves the open scenes as they
    // are.
    TreeReader::Tree tree = Build(name, json);
    scenes.push_back(std::make_unique<Scene>(name, index));
    // Refers to the Scene and not to its place in the vector, so it stays valid while hooks open
    // and close others, and even when this one is closed itself.
    Scene& scene = *scenes.back();
    if (mode == SceneMode::Replace) {
        // The active one last, since what disable hooks leave behind goes there. They may load scenes too:
        // those stay, and one that replaces all takes this one's place.
        const Scene* const last = active;
        // All returns a copy, so Close can erase from the list during the loop. One that a hook
        // has closed meanwhile is passed over by Close.
        for (const Scene* open : All())
            if (open != last && open != &scene)
                Close(*open);
        Close(*last);
        // A hook that loads with Replace closes this scene too, as it is in the list already. The
        // inner load has then set active, which must not be overwritten.
        if (!IsOpen(scene)) {
            LogWarning("The scene " + name + " was replaced before it was there");
            return false;
        }
        active = &scene;
        // Only on replacing: a game halted with scale 0 stays so when a scene is added.
        clock.scale = 1;
    }
    std::vector<SceneObject*> tops;
    for (auto& object : tree)
        tops.push_back(&scene.Take(std::move(object)));
    Opened.Raise(scene, mode);
    lifecycle.Refresh(tops);
    // A hook may have closed the scene during Refresh. Loaded is then left out, but the result is
    // still true.
    if (IsOpen(scene))
        Loaded.Raise(scene, mode);
    return true;
}

void Scenes::Unload(const std::string& name) {
    // Closes one scene per call, and passes over the active one even if it has the same name.
    const auto found = std::ranges::find_if(
        scenes, [&](const auto& scene) { return scene->Name() == name && scene.get() != active; });
    if (found != scenes.end())
        Close(**found);
}

bool Scenes::IsOpen(const Scene& scene) const {
    return std::ranges::any_of(scenes, [&](const auto& one) { return one.get() == &scene; });
}

void Scenes::Close(const Scene& scene) {
    const auto place = std::ranges::find_if(scenes, [&](const auto& one) { return one.get() == &scene; });
    if (place == scenes.end())
        return;
    // Leaves the list before its objects are destroyed, so a hook that closes the same scene again
    // finds nothing to do. In closed it stays alive for the calls still inside it.
    closed.push_back(std::move(*place));
    scenes.erase(place);
    // A disable hook may leave something new behind, which has to go too; one that does so for ever may not.
    constexpr int MostRounds = 10;
    for (int round = 0; round < MostRounds; ++round)
        for (const Ref<SceneObject>& object : scene.Roots())
            if (object)
                object->Destroy();
    for (const Ref<SceneObject>& object : scene.Roots()) {
        if (object->IsDying())
            continue;  // its own hook closes the scene
        LogError(object->Path() + " comes back whenever its scene is closed, so it stays");
        object->Persist();
    }
}

void Scenes::Clear() {
    // Counts by index and asks for the size anew, since a hook may add a scene, which would
    // invalidate iterators. The scenes stay in the list; only their objects go.
    for (std::size_t i = 0; i < scenes.size(); ++i)
        for (const Ref<SceneObject>& object : scenes[i]->Roots())
            if (object)
                object->Destroy();
    // Last, since the hooks of all others are used to finding them.
    for (const Ref<SceneObject>& object : persistent->Roots())
        if (object)
            object->Destroy();
}
