#pragma once

#include <benchmark/benchmark.h>

#include <functional>
#include <memory>
#include <string>

#include "bench/flashes/FlashCount.h"
#include "engine/look/Renderer.h"
#include "engine/look/SceneView.h"
#include "game/testing/Story.h"

/// What a player sees, filmed with the game's own clock, and how much of it flashes.
class Film {
public:
    static constexpr int PicturesASecond = 30;

    /// Each counted pixel is the mean of so many times so many. Where the view moves, few would make fine
    /// things flicker that an eye sees at rest.
    Film(Story::Player& player, const std::string& name, int sharpness = 2);
    ~Film();

    /// Until the script is over. The work is done before each picture.
    void Shoot(const std::string& script, const std::function<void()>& work);
    void Report(benchmark::State& state);

private:
    void Take();

    Story::Player& player;
    int sharpness;
    FlashCount count{PicturesASecond};
    int pictures = 0;
    std::string folder;
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<SceneView> view;
};

/// As one of the benches "Flashes", which gets its own name.
void RegisterFilm(const std::string& name,
                  const std::function<void(benchmark::State&, const std::string&)>& film);
