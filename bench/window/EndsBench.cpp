/*
 * Registers a film for each way a match can end, once with the mouse and once with the headset.
 * Each starts a level alone, waits until the fight has really begun, puts the player before the
 * thing that decides the match, and only then starts filming. The end is brought about a second
 * into the film, so that it shows the moment before as well. A script that fails on the way there
 * throws, so no film is made of the wrong scene.
 */
#include "bench/window/Film.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "game/actors/StartCountdown.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/TestModes.h"
#include "game/match/modes/objects/BaseActivator.h"

// Films as in FlashesBench.cpp, of how matches end that can be lost or are played against others.

namespace {

// The functions are kept here and called only once the match runs, as the objects they look up
// belong to it.
struct EndOfMatch {
    const char* name;
    const char* level;
    GameType mode;
    /// In the match that runs: what decides it, which the player looks at from so many metres. None where
    /// only the clock does.
    std::function<Ref<SceneObject>()> prize;
    float metres;
    /// A second after the film has begun.
    std::function<void()> end;
    /// What the player does before.
    std::string before;
};

// One blow of a million, dealt in the name of an empty object made for it, instead of a fight that
// would take its time.
void Fell(Ref<SceneObject> victim) {
    ZelvorActor::Of(victim)->TakeDamage(1000000, {}, 0, CreateEmpty("Attacker"), {});
}

// Side 0 makes the film of a win, side 1 that of a defeat. The timer is set to 2 after the gates
// have changed hands, which fits into the five seconds that the film has left.
void GiveAllGatesTo(int side) {
    for (const Ref<StageConfig>& stage : MatchMode::played->stages)
        stage->mainBase->GetBelow<BaseActivator>()->BotActivate(side);
    TheMode<BasesMode>().allBasesOnTimer = 2;
}

void LetTimeRunOut() {
    TheDirector().gameCountDown = 0.1f;
}

void FilmEndOfMatch(benchmark::State& state, const std::string& name, const EndOfMatch& end,
                    Story::Gear gear) {
    Story story;
    Story::Player& player = AloneIn(
        story, end.level, end.mode,
        [](AppSettings& settings) {
            if (settings.IsPlayingInVersusMode())
                settings.durationType = DurationType::FixedTime;
        },
        gear);
    // Without rivals, the waves are held back, so that they don't disturb the scene before its end
    // is brought about.
    player.game.Do([] {
        if (!AppSettings::instance->IsPlayingInVersusMode())
            HoldBackWaves();
    });
    story.peers.SetFrameRate(player.game, 90);
    // The state alone is not enough: the countdown to the start has to be over too. It is only
    // asked about when the script has come to its end.
    if (!player.Plays("press Start \n until state is GameInProgress \n wait 1") ||
        !player.Sees([] { return !AreCountedDownToStart(); }))
        throw std::runtime_error("The match has not begun. " + player.scripted->Failure());
    if (end.prize) {
        // Kept outside of the call because the script below needs it later. The player is set down
        // so many metres along the flattened front of the prize, thus at its height, and looks at
        // a point 1.5 m above its position.
        Vector3 sight;
        player.game.Do([&] {
            const Transform& prize = end.prize()->transform;
            ZelvorPlayerController::instance->MovePlayerToPosition(prize.Position() +
                                                                   prize.Forward().Flat() * end.metres);
            sight = prize.Position() + Vector3::Up * 1.5f;
        });
        if (!player.Plays("wait 0.5 \n look " + AsThing(sight) + "\n wait 0.5 \n" + end.before))
            throw std::runtime_error(player.scripted->Failure());
    }
    Film film(player, name);
    // The count belongs to the lambda, hence `mutable`. It is compared for equality, so the end
    // comes about just once.
    film.Shoot("wait 6", [&, pictures = 0]() mutable {
        if (++pictures == Film::PicturesASecond)
            end.end();
    });
    film.Report(state);
}

void RegisterEndsOfMatches() {
    using enum GameType;
    // The inner function copies the number and looks for the gate when it is called, since no
    // match is there while the films are registered. A level without that stage makes `at` throw.
    const auto gate = [](int stage) { return [=] { return MatchMode::played->stages.at(stage)->mainBase; }; };
    const auto gateOf = [](int side) {
        return [=] { return TheHub().object.Get<GameControllerCTF>()->GateOf(side); };
    };
    const auto ward = [] { return TheMode<GameControllerProtect>().actorToProtect; };
    // It would drive out of the picture.
    const auto collector = [=] {
        ward()->Get<Agent>()->SetEnabled(false);
        return ward();
    };
    // One script serves both films, with lines of their own for mouse and headset. The expected
    // text makes it fail if the payload didn't get into the hand.
    const std::string carries = R"(
        mouse: look Payload
        mouse: tap G
        headset: reach Payload right
        headset: tap RightGrip
        headset: hand right 0.2,-0.5,0.35
        wait 0.5
        expect shown "Carry the payload"
        look ~0,1.5,6
        wait 0.5)";
    // Ten ends with two kinds of gear make twenty films.
    for (const EndOfMatch& end : std::vector<EndOfMatch>{
             {"Supremacy won", "Icefield", Supremacy, gate(0), 7, [] { GiveAllGatesTo(0); }},
             {"Supremacy lost", "Icefield", Supremacy, gate(0), 7, [] { GiveAllGatesTo(1); }},
             {"Rival gate falls", "Quarry", CaptureTheFlag, gateOf(1), 7, [=] { Fell(gateOf(1)()); }},
             {"Own gate falls", "Icefield", CaptureTheFlag, gateOf(0), 7, [=] { Fell(gateOf(0)()); }},
             {"Deathmatch", "Quarry", DeathMatch, {}, 0, LetTimeRunOut},
             {"Team deathmatch", "Icefield", TeamDeathMatch, {}, 0, LetTimeRunOut},
             {"Base lost", "SnowRescue", Protect, gate(0), 7, [=] { Fell(gate(0)()); }},
             {"Collector lost", "DesertProtect", Protect, collector, 4, [=] { Fell(ward()); }},
             {"Payload lost", "DesertProtectVuxo", Protect, ward, 2, [=] { Fell(ward()); }},
             {"Payload lost in the hand", "DesertProtectVuxo", Protect, ward, 1, [=] { Fell(ward()); },
              carries}})
        for (const auto& [place, gear] :
             {std::pair("/screen", Story::Gear::Mouse), {"/headset", Story::Gear::Headset}})
            RegisterFilm(end.name + std::string(place),
                         [=](benchmark::State& state, const std::string& name) {
                             // All is captured by value, as the film is shot long after the loop
                             // and its list are gone.
                             FilmEndOfMatch(state, name, end, gear);
                         });
}

// The function returns nothing, so the comma supplies the value, and the films are registered
// before main begins.
const bool areEndsRegistered = (RegisterEndsOfMatches(), true);

}  // namespace
