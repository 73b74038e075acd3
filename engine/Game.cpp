/*
 * Builds a game from its parts, takes it through its frames and tears it down. Turn makes the game
 * current for the length of Do, Step and the destructor, and systems and PerGame variables find
 * their game through that pointer. Step fixes the order in which component hooks, delays, routines
 * and the phases of systems follow each other.
 */
#include "engine/Game.h"

#include <algorithm>
#include <stdexcept>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/objects/Index.h"
#include "engine/objects/Lifecycle.h"
#include "engine/time/Delays.h"
#include "engine/time/FramePace.h"
#include "engine/time/Routines.h"

constinit thread_local Game* Game::current = nullptr;

/// In the order in which they need each other.
struct Game::Parts {
    Log log;
    Clock clock;
    ClassList classes;
    Content content;
    Index index;
    Delays delays{clock};
    Routines routines{clock};
    Lifecycle lifecycle{index, routines};
    Loads loads;
    Templates templates{content, classes};
    Scenes scenes{content, classes, templates, loads, lifecycle, index, clock};
    std::vector<System*> systems;
    DataFolder files;
    Preferences preferences;
    // The last member and so the first to be destroyed: systems kept in PerGame variables take
    // themselves off the list above when they go, and other values may still need the parts too.
    Slots slots;

    explicit Parts(const GameSettings& settings)
        : classes(settings.classes),
          content(settings.contentFolder),
          files(settings.dataFolder),
          preferences(files, [this](const std::string& problem) { log.Write(LogLevel::Error, problem); }) {}
};

namespace {

/// Makes a game the current one for a while.
class Turn {
public:
    // Remembers the game before it, so turns can be nested, and gives it back even when the work
    // throws.
    Turn(Game*& current, Game* game) : current(current), before(std::exchange(current, game)) {}
    ~Turn() { current = before; }

private:
    Game*& current;
    Game* before;
};

/// Sums of steps are never exact; a physics step must not come a frame late for that.
constexpr float Tolerance = 1e-5f;

}  // namespace

Game::Game(const GameSettings& settings)
    : parts(std::make_unique<Parts>(settings)),
      log(parts->log),
      clock(parts->clock),
      content(parts->content),
      scenes(parts->scenes),
      templates(parts->templates),
      files(parts->files),
      preferences(parts->preferences),
      index(parts->index),
      lifecycle(parts->lifecycle),
      delays(parts->delays),
      routines(parts->routines),
      slots(parts->slots),
      systems(parts->systems),
      isPaced(settings.isPaced) {
    clock.pinnedFrameRate = settings.pinnedFrameRate;
    Do([&] { *hasFramePace = settings.isPaced; });
}

Game::~Game() {
    const Turn turn(current, this);
    scenes.Clear();
    // Destroy hooks may destroy or create more, but not for ever.
    for (int round = 0; round < 10 && lifecycle.HasDestroyed(); ++round) {
        lifecycle.FreeDestroyed();
        scenes.Clear();
    }
    // Done by hand while the turn still lasts. Left to the members' own destruction, it would come
    // after the turn, and System's destructor would find no current game.
    parts.reset();
}

void Game::Do(const std::function<void()>& work) {
    const Turn turn(current, this);
    work();
}

void Game::Step(float seconds) {
    if (isStepping)
        throw std::logic_error("a game can't step inside its own step");
    const Turn turn(current, this);
    isStepping = true;
    clock.Advance(seconds);
    parts->loads.Finish(!isPaced);
    ForSystems(&System::Receive);
    // What loads and messages have created gets its first frame before physics sees it; the second
    // call does the same for what physics has created, before the frame hooks.
    lifecycle.RunFirstFrames();
    StepPhysics();
    lifecycle.RunFirstFrames();
    lifecycle.RunFrame();
    delays.RunDue();
    routines.RunDue();
    // What this frame has brought is complete before it is first drawn.
    lifecycle.RunFirstFrames();
    ForSystems(&System::Animate);
    ForSystems(&System::ReadPoses);
    ForSystems(&System::SolveLimbs);
    lifecycle.RunLateFrame();
    ForSystems(&System::Present);
    routines.RunAtEndOfFrame();
    // Comes after drawing and the routines at the end of the frame, so what was destroyed in this
    // frame is not freed under them.
    lifecycle.FreeDestroyed();
    scenes.FreeClosed();
    ForSystems(&System::Send);
    isStepping = false;
}

void Game::StepPhysics() {
    clock.inPhysics = true;
    // A step of zero would keep the loops below from ending.
    clock.physicsStep = std::max(clock.physicsStep, Clock::ShortestPhysicsStep);
    // Real time has its own account, because it goes on while the game is paused. The cap keeps a
    // long hitch from being caught up with step by step.
    realRest = std::min(realRest + clock.RealFrameTime(), Clock::LongestFrame);
    for (; realRest + Tolerance >= clock.physicsStep; realRest -= clock.physicsStep)
        lifecycle.RunRealPhysicsStep();
    gameRest += clock.frameTime;
    // With a step of 0.02 s and frames of 1/90 s, the first frame leaves 0.0111 and makes no step;
    // the second reaches 0.0222, makes one and leaves 0.0022 for the third.
    for (; gameRest + Tolerance >= clock.physicsStep; gameRest -= clock.physicsStep) {
        lifecycle.RunPhysicsStep();
        ForSystems(&System::StepPhysics);
    }
    clock.inPhysics = false;
}

// A system that throws is logged and the others still get their phase. The loop goes by index,
// since a phase may make a new system and so let the list grow.
void Game::ForSystems(void (System::*phase)()) {
    for (std::size_t i = 0; i < systems.size(); ++i)
        try {
            (systems[i]->*phase)();
        } catch (const std::exception& error) {
            LogError(error.what());
        }
}

// Needs a current game, so systems can be made only within Do or Step.
System::System() {
    Game::Current()->systems.push_back(this);
}

System::~System() {
    std::erase(Game::Current()->systems, this);
}
