/*
 * Runs a shown game at a steady pace and measures its frames while a scripted player plays, if
 * wanted beside a friend in a second game. Playing leads to Run, which steps the service, the
 * friend's game and then the shown game, and measures only the last. Arrive comes first: it seats
 * the player and turns measuring on once its script for reaching the main menu is over. A friend
 * has to be added before getting scripts. Report turns the measured frames into counters.
 */
#include "bench/WatchedGame.h"

#include <filament/Engine.h>

#include <cstdio>
#include <stdexcept>

#include "bench/Battlefield.h"
#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/paths/Paths.h"
#include "engine/scenery/GameScreen.h"
#include "engine/time/SideThreads.h"
#include "game/Classes.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/scripted/Script.h"

WatchedGame::WatchedGame() {
    // As when somebody plays.
    shown.game.Do([] {
        Paths::instance->waitsForTiles = false;
        gameScreen->spreadsLoading = true;
    });
}

Ref<ScriptedPlayer> WatchedGame::Enter(Game& game, const std::string& scene, const std::string& name) {
    Ref<ScriptedPlayer> player;
    game.Do([&] {
        // Set before the scene loads, so that whatever the scene dials already reaches this
        // service. The lambda holds this object, which must outlive the dialling.
        network->dial = [this](const ServiceAddress&) { return service.Connect(); };
        player = ScriptedPlayer::Seat(ScriptedPlayer::Gear::Mouse);
        player->print = [=](const std::string& line) { std::printf("%s, %s\n", name.c_str(), line.c_str()); };
        Game::Current()->scenes.Load(scene);
        CoreUser::instance->CurrentUser.UserName = name;
    });
    return player;
}

void WatchedGame::Arrive(Visit visit) {
    if (visit == Visit::Later)
        shown.game.Do(&DefaultSettingsPanel::Skip);
    player = Enter(shown.game, "SceneLoader", "Ann");
    Play("until scene is MainMenu", 60);
    isWatching = true;
}

void WatchedGame::Run(const std::string& part, const std::function<void()>& deed) {
    constexpr int FrameRate = 90;
    if (!MayHurry())
        pace.Await(FrameRate);
    pace.Begin();
    // Drawing left over from earlier frames is finished here, and the service and the friend are
    // stepped, before measuring starts, so that none of it lengthens the frame.
    shown.renderer.Library().flushAndWait();
    service.Step(FrameTime);
    if (companion)
        companion->game.Step(FrameTime);
    const auto frame = [&] {
        if (deed)
            shown.game.Do(deed);
        shown.game.Step(FrameTime);
    };
    // Frames behind a covered screen still run, but they are neither measured nor counted in
    // watched.
    if (!isWatching || Has([] { return gameScreen->isCovered; }))
        return frame();
    frames.Run(frame, part);
    ++watched;
}

bool WatchedGame::MayHurry() {
    // Even when hurried, the pace is kept while the screen is covered or side threads are at work.
    return isHurried && Has([] { return !gameScreen->isCovered && SideThreads::instance->AreIdle(); });
}

void WatchedGame::RunFor(float seconds, const std::string& part) {
    // A remainder takes a full frame: time for 2.5 frames runs three.
    for (float left = seconds; left > 0; left -= FrameTime)
        Run(part);
}

bool WatchedGame::Has(const std::function<bool()>& condition) {
    bool has = false;
    shown.game.Do([&] { has = condition(); });
    return has;
}

void WatchedGame::NeedSuccess(const ScriptedPlayer& player) {
    if (!player.IsBusy() && !player.Failure().empty())
        throw std::runtime_error(player.Failure());
}

void WatchedGame::Play(const std::string& script, std::optional<float> atMost) {
    constexpr float Longest = 600;
    shown.game.Do([&] { player->Perform(Script(script, "Ann").PlayedBy(*player)); });
    // The limit is counted in measured frames. Reaching a limit that was passed in just returns,
    // with the script still going; reaching the default one throws.
    const int last = watched + int(atMost.value_or(Longest) / FrameTime);
    while (player->IsBusy() && watched < last)
        Run(Now());
    NeedSuccess(*player);
    if (player->IsBusy() && !atMost)
        throw std::runtime_error("The player isn't done after ten minutes, in " + Now() + ".");
}

void WatchedGame::PlayOn(const std::string& script) {
    isHurried = true;
    Play(script);
    isHurried = false;
}

// The game needs the path of data, so data has to be declared ahead of game: members are built in
// the order of their declaration.
WatchedGame::Friend::Friend()
    : game({.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}) {}

void WatchedGame::AddFriend() {
    companion = std::make_unique<Friend>();
    companion->game.Do(&DefaultSettingsPanel::Skip);
    companion->player = Enter(companion->game, "MainMenu", "Ben");
}

// Only starts the script and returns. It advances with each Run, so the friend acts while Play
// drives the shown player.
void WatchedGame::BeginFriend(const std::string& script) {
    companion->game.Do([&] {
        ScriptedPlayer& player = *companion->player;
        player.Perform(Script(script, "Ben").PlayedBy(player));
    });
}

void WatchedGame::LetFriendPlay(const std::string& script) {
    BeginFriend(script);
    while (companion->player->IsBusy())
        Run(Now());
    NeedSuccess(*companion->player);
}

void WatchedGame::Report(benchmark::State& state) {
    // A person sits beside the game.
    frames.LeaveOut("/game/scripted/");
    // With a window, no frame waits until the card has drawn it; but photos are waited for.
    frames.LeaveOut("flushAndWait", "SceneView::Present");
    // Game time of the measured frames, not time on the clock, so hurrying doesn't change the
    // rates per minute.
    const double minutes = double(watched) * FrameTime / 60;
    std::printf("%s\n", frames.Told().c_str());
    state.counters["minutes"] = minutes;
    state.counters["median_ms"] = frames.Median();
    state.counters["longest_ms"] = frames.Longest();
    state.counters["over_8_a_minute"] = frames.Over(8) / minutes;
    state.counters["over_11_a_minute"] = frames.Over(11) / minutes;
}

std::string WatchedGame::Now() {
    std::string scene;
    shown.game.Do([&] { scene = Game::Current()->scenes.Active().Name(); });
    return scene;
}
