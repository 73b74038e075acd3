#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/classes/ClassList.h"
#include "engine/log/Log.h"
#include "engine/time/Clock.h"

class Content;
class DataFolder;
class Delays;
class Index;
class Lifecycle;
class Preferences;
class Routines;
class Scenes;
class Slots;
class System;
class Templates;

struct GameSettings {
    /// All components that the content may name.
    ClassList classes;
    /// Where scenes, templates and all else that people see and hear lie.
    std::string contentFolder = "content";
    /// Where the player's choices and progress are kept. Two running games must not share one.
    std::string dataFolder;
    /// Somebody waits for every frame, so loads in the background may take many. Otherwise a step first
    /// finishes those that were begun before it, and so every run is the same.
    bool isPaced = false;
    /// See `Clock::pinnedFrameRate`.
    int pinnedFrameRate = 90;
};

/// One running copy of the game, with its own time, objects, log and data. A process may hold several; each
/// thread works on one at a time, the current one, and code outside of `Step` reaches a game only by `Do`.
class Game {
public:
    explicit Game(const GameSettings& settings);
    ~Game();
    Game(const Game&) = delete;

    /// Lets one frame pass, which is to take this long.
    void Step(float seconds);
    /// Runs something with this game as the current one.
    void Do(const std::function<void()>& work);
    /// None outside of `Step` and `Do`.
    static Game* Current() { return current; }

private:
    static constinit thread_local Game* current;

    struct Parts;
    std::unique_ptr<Parts> parts;

public:
    Log& log;
    Clock& clock;
    const Content& content;
    Scenes& scenes;
    Templates& templates;
    DataFolder& files;
    Preferences& preferences;

    // For the engine itself.
    Index& index;
    Lifecycle& lifecycle;
    Delays& delays;
    Routines& routines;
    Slots& slots;
    std::vector<System*>& systems;

private:
    void StepPhysics();
    void ForSystems(void (System::*phase)());

    const bool isPaced;
    bool isStepping = false;
    /// Time that no physics step has covered yet.
    float gameRest = 0, realRest = 0;
};
