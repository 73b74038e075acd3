#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/Scene.h"

class ClassList;
class Clock;
class Content;
class Lifecycle;
class Templates;

/// Whether a new scene takes the place of those that are there, or comes beside them.
enum class SceneMode { Replace, Add };

/// A scene that is being loaded in the background. The handle may be dropped; the load goes on.
class SceneLoad {
public:
    bool IsDone() const;
    /// Done, and the scene is not there; the log says why.
    bool HasFailed() const;

private:
    friend class Scenes;

    std::shared_ptr<struct SceneLoadState> state;
};

/// The scenes of a running game. One is the active one: new objects go there, and its name is the game's
/// place. Another one holds what persists while scenes come and go.
class Scenes {
public:
    Scenes(const Content& content, const ClassList& classes, Templates& templates, Lifecycle& lifecycle,
           Index& index, Clock& clock);
    ~Scenes();

    /// Raised when a scene is there and its `OnCreated` hooks have run.
    Event<const Scene&, SceneMode> Loaded;

    /// At once: when this returns, the old objects are gone and the new ones created. False when there is no
    /// such scene or its text is malformed; then everything stays as it was.
    bool Load(const std::string& name, SceneMode mode = SceneMode::Replace);
    /// Reads the scene while the game goes on, and brings it in at the start of a later frame.
    SceneLoad LoadInBackground(const std::string& name, SceneMode mode = SceneMode::Replace);
    /// Nothing happens when it is gone already. The active scene can only be replaced.
    void Unload(const std::string& name);

    bool Exists(const std::string& name) const;
    Scene& Active() const { return *active; }
    Scene& Persistent() const { return *persistent; }
    std::vector<const Scene*> All() const;

    // For `Game`.
    void FinishLoads(bool mayWait);
    void Clear();

private:
    bool Bring(const std::string& name, SceneMode mode, const Json& json);
    void Close(Scene& scene);

    const Content& content;
    const ClassList& classes;
    Templates& templates;
    Lifecycle& lifecycle;
    Index& index;
    Clock& clock;

    std::unique_ptr<Scene> persistent;
    std::vector<std::unique_ptr<Scene>> scenes;
    Scene* active;
    std::vector<std::shared_ptr<SceneLoadState>> loads;
};
