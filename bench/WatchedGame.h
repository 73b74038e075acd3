#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include <benchmark/benchmark.h>

#include "bench/LongFrames.h"
#include "bench/ShownGame.h"
#include "engine/rooms/LocalService.h"
#include "game/Pace.h"
#include "game/scripted/ScriptedPlayer.h"

/// A game that is played as fast as a person does, with its picture, and whose long frames are told. What a
/// loading screen hides doesn't count.
///
///     WatchedGame game;
///     game.Arrive(WatchedGame::Visit::Later);
///     game.Play("press Campaign \n wait 2");
///     game.Report(state);
class WatchedGame {
public:
    WatchedGame();

    /// The first one begins with terms and settings, which lead into the first battle.
    enum class Visit { First, Later };
    /// In the hangar, on the way that every start of the game takes. From there on it is watched.
    void Arrive(Visit visit);

    /// One frame. `part` says in the report what was done then.
    void Run(const std::string& part, const std::function<void()>& deed = {});
    void RunFor(float seconds, const std::string& part);
    bool Has(const std::function<bool()>& condition);
    /// Until the script ends, or so many seconds of it have been watched. Without those it throws when it
    /// doesn't come to its end.
    void Play(const std::string& script, std::optional<float> atMost = {});
    /// The same without waiting for the time of a frame, while nothing is done beside the game that a person
    /// would have waited for. A match of eight minutes then takes one.
    void PlayOn(const std::string& script);

    /// Another player comes into the hangar, and can join this one's room. What that game takes doesn't
    /// count.
    void AddFriend();
    /// Both go on while the friend does so, to the end of that script.
    void LetFriendPlay(const std::string& script);
    /// The same while this game plays other scripts.
    void BeginFriend(const std::string& script);

    void Report(benchmark::State& state);
    /// Of the frames of that part, in milliseconds.
    double Median(const std::string& part) const { return frames.Median(part); }

    LocalService service;
    ShownGame shown{nullptr, true};

private:
    struct Friend {
        Friend();

        TemporaryFolder data;
        Game game;
        Ref<ScriptedPlayer> player;
    };

    /// Takes a seat in the game, and a name.
    Ref<ScriptedPlayer> Enter(Game& game, const std::string& scene, const std::string& name);
    static void NeedSuccess(const ScriptedPlayer& player);
    std::string Now();
    bool MayHurry();

    Pace pace;
    Ref<ScriptedPlayer> player;
    LongFrames frames;
    int watched = 0;
    bool isWatching = false, isHurried = false;
    std::unique_ptr<Friend> companion;
};
