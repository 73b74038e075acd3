/*
 * Turns a plan into a played match. PlayAll gives the plans to PlayInOwnProcesses, with
 * PlayThrough to play one and TellOf to print its result. PlayThrough brings one player, or a host
 * and a friend, into the level, presses Start, lets the hesitation pass and leaves the match
 * itself to PlayedMatch::Of. Script steps go through Need, so a step that fails ends the match
 * with an exception instead of a false result.
 */
#include "bench/PlannedMatch.h"

#include <algorithm>
#include <cstdio>

#include "bench/OneCore.h"
#include "bench/OwnProcesses.h"
#include "engine/content/Content.h"
#include "game/editor/beginning/NewMap.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/waves/CustomWaves.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/world/TestMap.h"
#include "game/world/map/MapFolder.h"

namespace {

bool IsLevel(const std::string& name) {
    return std::ranges::count(PlannedMatch::Levels(), name) > 0;
}

/// That of a player who has won all before. The maps of the galaxy open after the first planet.
int ExperienceBefore(const std::string& level) {
    constexpr int OfAWin = 2900, WinsBeforeMaps = 4;
    const std::vector<std::string>& levels = PlannedMatch::Levels();
    // A campaign level's place in the list is the number of wins before it: "DesertIntro" gives 0
    // and "Desert", at index 2, gives 5800. A map or NewLand is not in the list and gets 4 * 2900
    // = 11600.
    return OfAWin *
           (IsLevel(level) ? int(std::ranges::find(levels, level) - levels.begin()) : WinsBeforeMaps);
}

Story::Player& Add(Story& story, const PlannedMatch& plan, const std::string& name, int seed,
                   const std::string& scene) {
    const OneCore only;
    Story::Player& player = story.Add(name, Story::Gear::Mouse, scene);
    story.peers.SetFrameRate(player.game, 30);
    // Both the game's dice and the script's own luck start from the plan's seed, so that another
    // seed gives another match.
    player.game.Do([&] {
        *dice = Random(seed);
        player.scripted->luck = Random(seed);
        player.scripted->marksmanship = plan.aim;
        AppSettings::instance->totalExpPoints = ExperienceBefore(plan.level);
    });
    return player;
}

Story::Player& AddOnMap(Story& story, const PlannedMatch& plan) {
    Story::Player& player = Add(story, plan, "Ann", plan.seed, "MainMenu");
    Need(player.Plays("until master"));
    // Runs only once the script has seen "until master". The difficulty is written twice, to the
    // properties of the room and to the settings.
    player.game.Do([&] {
        GoToWorld("WorldBuilder", ValueOf<GameType>(ReadMap(plan.level).mainGameMode), plan.level, plan.seed);
        network->Client().SetRoomProperties({RoomKeys::Difficulty.Is(plan.difficulty)});
        AppSettings::instance->difficulty = plan.difficulty;
    });
    Need(player.Plays("patience 60 \n until scene is WorldBuilder"));
    return player;
}

WaveManagerConfig ReadTemplate(const std::string& name) {
    // Reads through Game::Current(), so both callers call this inside game.Do.
    const TextAsset file{"waves/template-" + name + ".json"};
    return WaveManagerConfig::LoadFromJSON(Game::Current()->content.ReadText(file)).value();
}

/// On a map as the editor makes it.
Story::Player& AddOnNewMap(Story& story, PlannedMatch plan) {
    Story::Player& player = Add(story, plan, "Ann", plan.seed, "MainMenu");
    Need(player.Plays("until master"));
    player.game.Do([&] {
        MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        // Replaces the waves of the first stage only. The template is read in any case here, so a
        // plan for NewLand has to name one.
        map.stages.front().Waves = ReadTemplate(plan.waves);
        // The map must be stored under its UID before GoToWorld asks for it by that UID.
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        GoToWorld("WorldBuilder", GameType::Defense, map.UID, plan.seed);
    });
    Need(player.Plays("patience 60 \n until scene is WorldBuilder"));
    return player;
}

Story::Player& AddAlone(Story& story, const PlannedMatch& plan) {
    // Has to come before the next check: NewLand is not among the levels either, and AddOnMap
    // would try to read a map of that name.
    if (plan.level == PlannedMatch::NewLand)
        return AddOnNewMap(story, plan);
    if (!IsLevel(plan.level))
        return AddOnMap(story, plan);
    Story::Player& player = Add(story, plan, "Ann", plan.seed, plan.level);
    player.game.Do([&] {
        AppSettings::instance->PrepareSoloMatch(plan.level);
        AppSettings::instance->difficulty = plan.difficulty;
        // Without a template no waves are written for the level.
        if (!plan.waves.empty())
            WriteCustomWaves(plan.level, ReadTemplate(plan.waves));
    });
    return player;
}

Routine PlayWhenItBegins(ScriptedPlayer& player, Character character) {
    // The friend gets this routine before the host has pressed Start, so it waits here for the
    // match to run.
    co_await Until(GameControllerBase::IsRunning);
    co_await PlayMatch(player, character);
}

/// The host. The friend stands beside it, and needs no more orders.
Story::Player& AddPair(Story& story, const PlannedMatch& plan) {
    Story::Player& host = Add(story, plan, "Ann", plan.seed, "MainMenu");
    Need(host.Plays("until scene is MainMenu \n wait 2"));
    host.game.Do([&] {
        AppSettings::instance->defaultDifficulty = plan.difficulty;
        MultiplayerMenu::instance->SelectLevel(plan.level);
        MultiplayerMenu::instance->StartSinglePlayerGame(plan.difficulty, true);
    });
    const std::string arrival = "until scene is " + plan.level + " \n until health > 0";
    // The host has to be in the level before the friend is added, since the friend joins by
    // pressing the host's name, "Ann".
    Need(host.Plays("patience 60 \n" + arrival));
    // The offset gives the two players different luck: with seed 1 the host has 1 and the friend
    // 101.
    Story::Player& guest = Add(story, plan, "Ben", plan.seed + 100, "MainMenu");
    Need(guest.Plays("patience 60 \n press \"Join a game\" \n press Ann \n" + arrival));
    guest.game.Do([&] { guest.scripted->Perform(PlayWhenItBegins(*guest.scripted, plan.character)); });
    return host;
}

PlayedMatch PlayThrough(const PlannedMatch& plan) {
    Story story;
    story.desert = "Desert";
    Story::Player& player = plan.isWithFriend ? AddPair(story, plan) : AddAlone(story, plan);
    Need(player.Plays(
        "until health > 0 \n wait 5 \n patience 60 \n press Start \n until state is GameInProgress"));
    // The match is already running, but the player gets its PlayMatch routine only in Of, so it
    // stands idle for this time. A friend has its routine already and does not wait.
    story.peers.Run(plan.hesitation);
    return PlayedMatch::Of(story, player, plan.character);
}

void TellOf(const PlannedMatch& plan, const PlayedMatch& match) {
    std::printf("%s, %s, %s, seed %d: %s\n", plan.level.c_str(), NameOf(plan.difficulty).data(),
                plan.Player().c_str(), plan.seed, match.Told().c_str());
    std::fflush(stdout);
}

}  // namespace

const std::vector<std::string>& PlannedMatch::Levels() {
    // The order counts: ExperienceBefore takes the index as the number of wins, and the first
    // MissionsOfCampaign names are taken as the campaign. A level put in between shifts both.
    static const std::vector<std::string> levels = {
        "DesertIntro",  "DesertProtect", "Desert",     "DesertProtectVuxo", "SnowCaves",
        "SnowHill",     "SnowProtect",   "SnowRescue", "ZephyrShield",      "PerovskiteMountains",
        "ZephyrTemple", "ZephyrCore",    "Frontier",   "Derelict",
    };
    return levels;
}

std::string PlannedMatch::Player() const {
    // Only PerfectAim is named, by exact comparison with the constant; a plan with GoodAim reads
    // like one with UsualAim.
    return std::string(NameOf(character)) + (isWithFriend ? " with a friend" : "") +
           (aim == PerfectAim ? ", perfect aim" : "") + (hesitation > 0 ? ", late" : "");
}

std::vector<PlayedMatch> PlannedMatch::PlayAll(const std::vector<PlannedMatch>& plans) {
    // The table of the campaign cuts the results into runs of one mission by position, so it
    // relies on getting them in the order of the plans.
    return PlayInOwnProcesses<PlayedMatch, PlannedMatch>(plans, PlayThrough, TellOf);
}
