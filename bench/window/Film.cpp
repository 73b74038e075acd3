/*
 * Plays a script in a running game, takes a picture at every third frame of it and hands small
 * copies to a FlashCount. The constructor lowers the quality and sets up the view, Shoot takes the
 * pictures through Take, and Report turns the count into a benchmark's counters, so it has to come
 * last.
 */
#include "bench/window/Film.h"

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "engine/maths/Numbers.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "game/GameView.h"
#include "game/scripted/Senses.h"

namespace {

constexpr int FilmWidth = 160, FilmHeight = 90;

}  // namespace

Film::Film(Story::Player& player, const std::string& name, int sharpness)
    : player(player), sharpness(sharpness) {
    // Names hold slashes, as in AK2/eye/night, so this can make several nested folders. Without
    // the variable the folder stays empty and Take writes nothing.
    if (const char* films = std::getenv("KELTARS_FILMS")) {
        folder = std::string(films) + "/" + name;
        std::filesystem::create_directories(folder);
    }
    player.game.Do([&] {
        // What flashes shows as well without them.
        gameScreen->quality.shadows = Quality::Shadows::None;
        gameScreen->quality.occlusion = false;
        gameScreen->quality.antialiasing = 1;
        renderer = std::make_unique<Renderer>();
        view = ViewGame(*renderer);
    });
}

Film::~Film() {
    // The view goes first, inside the game, while the renderer it was made with still exists.
    player.game.Do([&] { view.reset(); });
}

void Film::Shoot(const std::string& script, const std::function<void()>& work) {
    player.Begins(script);
    int frame = 0;
    const auto goesOn = [&] {
        // At 90 frames a second, 90 / 30 leaves each third frame. The count goes on even while
        // there is no camera, so the rhythm holds.
        if (frame++ % (90 / PicturesASecond) == 0 && Camera::Main()) {
            work();
            Take();
        }
        return !player.scripted->IsBusy();
    };
    if (!player.Sees(goesOn, 60) || !player.scripted->Failure().empty())
        throw std::runtime_error("The film broke off. " + player.scripted->Failure());
}

void Film::Report(benchmark::State& state) {
    state.counters["screen"] = 100 * count.WorstShare(FilmWidth / 3, FilmHeight / 3);
    if (player.scripted->body->gear == Story::Gear::Mouse)
        return;
    float degrees = 0;
    player.game.Do([&] { degrees = Senses::View()->fieldOfView; });
    // Half the picture's height spans tan(degrees / 2). With a view of 90 degrees that gives 90 *
    // 0.0875 / 1, about 8 pixels.
    const int tenDegrees =
        int(std::lround(FilmHeight * std::tan(5 * ToRadians) / std::tan(degrees / 2 * ToRadians)));
    state.counters["headset"] = 100 * count.WorstShare(tenDegrees, tenDegrees);
    state.counters["headset, flashes/s"] = count.MostFlashes(tenDegrees, tenDegrees);
}

void Film::Take() {
    const Image picture = view->Picture(*Senses::View(), sharpness * FilmWidth, sharpness * FilmHeight);
    count.Add(picture.Scaled(FilmWidth, FilmHeight));
    if (!folder.empty())
        std::ofstream(folder + "/" + std::to_string(++pictures) + ".jpg") << picture.ToJpeg();
}

void RegisterFilm(const std::string& name,
                  const std::function<void(benchmark::State&, const std::string&)>& film) {
    benchmark::RegisterBenchmark(("Long/Flashes/" + name).c_str(),
                                 [=](benchmark::State& state) {
                                     for (auto _ : state)
                                         film(state, name);
                                 })
        ->Iterations(1)
        ->Unit(benchmark::kSecond);
}
