/*
 * Keeps the campaign that is fought now and derives from it the player's progress, the planet of
 * the played level and the influence of a win. `OnFirstFrame` reads the content's campaign, pays
 * what is owed and asks the service; later scenes ask again through `Refresh`. `GetGalaxyConfig`
 * then replaces `config` as a whole, so pointers to its planets must not be kept across an answer.
 * `Asked` tells listeners to look again, also after a failure.
 */
#include "game/galaxy/GalaxyGameController.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyReward.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/WebApi.h"
#include "game/world/WorldBuilder.h"

namespace {

// Empty when no world builder exists, as in official levels.
std::string PlayedMapId() {
    return WorldBuilder::instance ? WorldBuilder::instance->currentWorld.UID : "";
}

}  // namespace

void GalaxyGameController::OnCreated() {
    if (!instance)
        instance = *this;
}

void GalaxyGameController::OnFirstFrame() {
    const Json campaign = Content::Read(Game::Current()->content.PathOf("galaxy.json"));
    // A wrong field in the game's own content stops it here, whereas a bad answer from the service
    // merely sets `networkError`.
    if (!ReadJson(TypeOf<GalaxyConfiguration>(), &config, campaign))
        throw std::runtime_error("The content's galaxy.json has a field of a wrong type");
    config.Tame();
    joined.Load();

    Game::Current()->scenes.Loaded.Add(*this, [this](const Scene& scene, SceneMode mode) {
        // Scenes that are added to another one, and the one shown while loading, are no arrival
        // anywhere.
        if (mode == SceneMode::Add || scene.Name() == CoreSceneLoader::LoaderScene)
            return;
        const bool isMenu = scene.Name() == CoreSceneLoader::MenuScene;
        if (isMenu)
            CalculatePercentComplete();
        // Stays set from the first scene that isn't the menu. For menu, match, menu, the first
        // arrival asks nothing here and the other two do.
        hasPlayed |= !isMenu;
        // Who goes from match to match sees what the last one has moved. At the start it is asked below.
        if (hasPlayed)
            Refresh();
    });
    CalculatePercentComplete();
    Start(PayArrears());
    Refresh();
}

Routine GalaxyGameController::PayArrears() {
    std::string words;
    // Has to be read before the loop pays, so that `Tell` knows where the experience started.
    const int experienceBefore = AppSettings::instance->totalExpPoints;
    // The loop never waits, so no answer can replace `config` while it runs. Payment is made at
    // once; only the message waits below until there is a main menu to show it.
    for (const GalaxyPlanet& planet : config.planets)
        if (const PlayerReward got = GalaxyReward::PayFor(planet); got.amount > 0)
            words += (words.empty() ? "" : "\n\n") + LocalizationManager::GetText(planet.name) + " · " +
                     LocalizationManager::GetText("GalaxyPlanetWon") + "\n" + got.Words();
    while (!words.empty() && !MainMenuController::instance)
        co_await NextFrame();
    if (!words.empty())
        GalaxyReward::Tell(words, experienceBefore);
}

void GalaxyGameController::Refresh() {
    // Without a host this is an error at once. With one, the flag stays as it was until the answer
    // comes, so asking alone changes nothing on the map.
    networkError |= WebApi::instance->Host().empty();
    // An earlier answer that comes late would take back what the last match has moved.
    asking.Stop();
    if (!WebApi::instance->Host().empty())
        asking = Start(GetGalaxyConfig());
}

Routine GalaxyGameController::GetGalaxyConfig() {
    const AppSettings& settings = *AppSettings::instance;
    // Kept from before the wait, since the answer belongs to the host that was asked, even if
    // another is set meanwhile.
    const std::string host = WebApi::instance->Host();
    const WebCall call = WebApi::instance->Send(
        {.path = settings.GodMode ? "/Games/Api/galaxyGod.php" : "/Games/Api/galaxy2.php",
         .query = {{"v", settings.CurrentVersion}},
         .isBackground = true});
    co_await call;
    auto fresh = FetchedRecord<GalaxyConfiguration>(call.Reply());
    networkError = !fresh;
    // Another host's campaign is taken whatever its version, and so is the first answer, as
    // `source` is still empty then. From the same host, with version 7 at hand, a 6 is ignored,
    // while another 7 is taken because its numbers may have moved.
    if (fresh && (host != source || fresh->version >= config.version)) {
        config = *fresh;
        config.Tame();
        source = host;
        CalculatePercentComplete();
    }
    Asked.Raise();
}

// Each comparison adds 0 or 1. Neutral planets are in none of the three counts, so these need not
// add up to all planets.
GalaxyGameController::GalaxyStatus GalaxyGameController::StatusOf(const GalaxyConfiguration& campaign) {
    GalaxyStatus status{.DayNumber = campaign.day,
                        .KilledBugs = campaign.bugsKilled,
                        .KilledKeltars = campaign.keltarsKilled};
    for (const GalaxyPlanet& planet : campaign.planets) {
        status.KeltarPlanets += planet.controlledBy == GalaxyPlanet::Keltars;
        status.BugPlanets += planet.controlledBy == GalaxyPlanet::Bugs;
        status.ContestedPlanets += planet.controlledBy == GalaxyPlanet::Contested;
    }
    return status;
}

// Counts missions, not planets, and takes a win at any difficulty: 3 won of 12 give 0.25. A
// campaign without missions gives 0 instead of a division by zero. It has to be called again when
// marks or `config` change.
void GalaxyGameController::CalculatePercentComplete() {
    float won = 0, all = 0;
    for (const GalaxyPlanet& planet : config.planets)
        for (const GalaxyMission& mission : planet.missions) {
            ++all;
            won += AppSettings::CompletedDifficulty(mission.MarkedAs()).has_value();
        }
    progress = all > 0 ? won / all : 0;
}

int GalaxyGameController::GetPlanetIndexFromMap(const std::string& sceneName,
                                                const std::string& MapUID) const {
    // An official mission is known by its scene alone, whatever `MapUID` says. For a players' map
    // the scene is always "WorldBuilder", so the id decides. If several planets have the mission,
    // the first one counts.
    for (std::size_t i = 0; i < config.planets.size(); ++i)
        for (const GalaxyMission& mission : config.planets[i].missions)
            if (mission.official ? mission.sceneName == sceneName
                                 : sceneName == "WorldBuilder" && mission.mapId == MapUID)
                return static_cast<int>(i);
    return -1;
}

const GalaxyPlanet* GalaxyGameController::GetPlanetNameById(int id) const {
    return FindIn(config.planets, &GalaxyPlanet::planetId, id);
}

// The pointer leads into `config` and is good until the next answer replaces it.
const GalaxyPlanet* GalaxyGameController::PlayedPlanet() {
    if (!instance)
        return nullptr;
    const int index = instance->GetPlanetIndexFromMap(Game::Current()->scenes.Active().Name(), PlayedMapId());
    return index < 0 ? nullptr : &instance->config.planets[index];
}

// Alone, the planet is kept in the settings, where a negative number means none. With others, it
// is a text among the room's properties, and both a missing and an empty one mean none.
bool GalaxyGameController::IsFoughtForPlanet() {
    const AppSettings& settings = *AppSettings::instance;
    return settings.isSinglePlayer ? settings.currentPlanetID >= 0
                                   : !RoomKeys::PlanetId.Read().value_or("").empty();
}

// The difficulty is part of the question: the same level at another one is no battle.
bool GalaxyGameController::SceneIsBugAttack() {
    return GalaxyBattlesController::instance &&
           GalaxyBattlesController::instance->FindBattle(
               Game::Current()->scenes.Active().Name(),
               std::string(NameOf(AppSettings::instance->difficulty)), PlayedMapId());
}

int GalaxyGameController::CalculateGainedInfluence() {
    return InfluenceAt(AppSettings::instance->difficulty);
}

// A custom match has no place among the steps of difficulty and brings nothing.
int GalaxyGameController::InfluenceAt(MatchSettings::Difficulty difficulty) {
    if (difficulty == MatchSettings::Difficulty::Custom)
        return 0;
    // In the hangar, there may be no room yet.
    const int players = std::max(1, static_cast<int>(network->Room().Players().size()));
    // Each step doubles the number, so the order of the enum's values matters: 3 players at the
    // value 2 get 3 << 2 = 12.
    return players << static_cast<int>(difficulty);
}
