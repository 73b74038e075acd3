#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/Loads.h"
#include "engine/objects/Event.h"
#include "engine/objects/Scene.h"

class ClassList;
class Clock;
class Content;
class Lifecycle;
class Templates;

/// Whether a new scene takes the place of those that are there, or comes beside them.
enum class SceneMode { Replace, Add };

/// The scenes of a running game. One is the active one: new objects go there, and its name is the game's
/// place. Another one holds what persists while scenes come and go.
class Scenes {
public:
    Scenes(const Content& content, const ClassList& classes, Templates& templates, Loads& loads,
           Lifecycle& lifecycle, Index& index, Clock& clock);
    ~Scenes();

    /// Raised when the objects of a new scene are in the game, before any of their hooks.
    Event<const Scene&, SceneMode> Opened;
    /// Raised when a scene is there and its `OnCreated` hooks have run.
    Event<const Scene&, SceneMode> Loaded;

    /// At once: when this returns, the old objects are gone and the new ones created. False when there is no
    /// such scene or its text is malformed; then everything stays as it was.
    bool Load(const std::string& name, SceneMode mode = SceneMode::Replace);
    /// Reads the scene while the game goes on, and brings it in at the start of a later frame.
    ::Load LoadInBackground(const std::string& name, SceneMode mode = SceneMode::Replace);
    /// Nothing happens when it is gone already. The active scene can only be replaced.
    void Unload(const std::string& name);

    /// From now on the scene of that name is built from the other's file.
    void Substitute(const std::string& name, const std::string& other) { substitutes[name] = other; }

    bool Exists(const std::string& name) const;
    Scene& Active() const { return *active; }
    Scene& Persistent() const { return *persistent; }
    std::vector<const Scene*> All() const;

    /// Builds the scene apart from the game, to log what is wrong with it and to look at its objects.
    std::vector<std::unique_ptr<SceneObject>> Check(const std::string& name);

    /// Ends all scenes, the persistent one too.
    void Clear();
    /// At the end of a frame, when no call can be inside a closed scene any more.
    void FreeClosed() { closed.clear(); }

private:
    /// Logs it when there is none.
    const std::string* FileOf(const std::string& name) const;
    std::vector<std::unique_ptr<SceneObject>> Build(const std::string& name, const Json& json);
    bool Bring(const std::string& name, SceneMode mode, const Json& json);
    bool IsOpen(const Scene& scene) const;
    void Close(const Scene& scene);

    const Content& content;
    const ClassList& classes;
    Templates& templates;
    Loads& loads;
    Lifecycle& lifecycle;
    Index& index;
    Clock& clock;

    std::map<std::string, std::string> substitutes;
    std::unique_ptr<Scene> persistent;
    std::vector<std::unique_ptr<Scene>> scenes;
    std::vector<std::unique_ptr<Scene>> closed;
    Scene* active;
};
