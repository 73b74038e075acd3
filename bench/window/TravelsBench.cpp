/*
 * Films players who move by teleport, dash or flight, and reports how much of the passing view
 * flashes. Each Travel holds the settings, the steps that lead up to the film and those that are
 * filmed; FilmTravel plays them in a match of its own. Registration happens while globals are
 * initialized, and the matches start only when the benchmarks run.
 */
#include "bench/window/Film.h"
#include "game/match/modes/TestModes.h"

// Films as in FlashesBench.cpp, of players who teleport and fly over snow by day.

namespace {

using Choice = std::function<void(AppSettings&)>;

// An empty choice, as the landings have, leaves the settings to the match.
struct Travel {
    const char* name;
    Story::Gear gear;
    Choice choose;
    std::string before, during;
};

void FilmTravel(benchmark::State& state, const std::string& name, const Travel& travel) {
    Story story;
    Story::Player& player = AloneIn(story, "SnowHill", GameType::Domination, travel.choose, travel.gear);
    // Waves are held back, so that no fight adds its flashes.
    player.game.Do(HoldBackWaves);
    story.peers.SetFrameRate(player.game, 90);
    if (!player.Plays("press Start \n wait 1 \n" + travel.before))
        throw std::runtime_error(player.scripted->Failure());
    // Six, as the whole view moves here.
    Film film(player, name, 6);
    film.Shoot(travel.during, [] {});
    film.Report(state);
}

/// There and back, twice a second.
std::string Leaps() {
    // Four leaps of 0.1 + 0.25 + 0.15 = 0.5 seconds, facing ahead and back in turn, make two
    // seconds.
    std::string steps;
    for (const char* heading : {"0", "180", "0", "180"})
        steps += "hand right 0.2,-0.4,0.3 15," + std::string(heading) +
                 ",0 0.1 \n hold RightUpper \n wait 0.25 \n release RightUpper \n wait 0.15 \n";
    return steps;
}

void RegisterTravels() {
    using enum Story::Gear;
    // Both arguments are copied into the choice, which is called only when a film runs.
    const auto teleports = [](AppSettings::TeleportType type, bool narrowsView) -> Choice {
        return [=](AppSettings& settings) {
            settings.locomotionType = AppSettings::LocomotionType::Teleport;
            settings.teleportType = type;
            settings.TunnelVision = narrowsView;
        };
    };
    // What passes below in flight isn't what these films are about.
    constexpr const char *UpByHand = "hand right 0.1,-0.3,0.3 -60,0,0 \n tap RightUpper 0.9 \n wait 2",
                         *UpByMouse = "look ~0,17,10 \n tap MouseRight 0.9 \n wait 2";
    using enum AppSettings::TeleportType;
    // The list is gone after the loop, so each film keeps a copy of its travel.
    for (const Travel& travel :
         std::vector<Travel>{{"Teleports", Headset, teleports(Instantaneous, false), "", Leaps()},
                             {"Dashes", Headset, teleports(Dash, false), "", Leaps()},
                             {"Dashes in a narrowed view", Headset, teleports(Dash, true), "", Leaps()},
                             {"Landing/headset", Headset, {}, UpByHand, "wait 2.5"},
                             {"Landing/screen", Mouse, {}, UpByMouse, "wait 2.5"}})
        RegisterFilm(travel.name, [=](benchmark::State& state, const std::string& name) {
            FilmTravel(state, name, travel);
        });
}

// The comma gives the constant a value, as the call itself returns none.
const bool areTravelsRegistered = (RegisterTravels(), true);

}  // namespace
