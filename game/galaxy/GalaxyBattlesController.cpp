/*
 * Keeps the current list of attacks on planets and pays for one that was repelled. A repeating
 * timer leads through `Refresh` to a web request, and a usable reply replaces the whole list. The
 * lookups search that list and return pointers into it, so a caller must not keep one beyond the
 * next reply. What has been paid is remembered in the preferences and not in the list, so it
 * outlasts every refresh.
 */
#include "game/galaxy/GalaxyBattlesController.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/data/Preferences.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/WebApi.h"

namespace {

constexpr float SecondsBetweenLists = 5;
constexpr std::size_t MostBattles = 50;
/// One planet is attacked at a time.
constexpr const char* PaidBattlePrefKey = "PaidBattle";

}  // namespace

void GalaxyBattle::Describe(ClassOf<GalaxyBattle>& it) {
    it.Field("id", &GalaxyBattle::id);
    it.Field("mapId", &GalaxyBattle::mapId);
    it.Field("sceneName", &GalaxyBattle::sceneName);
    it.Field("difficulty", &GalaxyBattle::difficulty);
    it.Field("rewardType", &GalaxyBattle::rewardType);
    it.Field("rewardValue", &GalaxyBattle::rewardValue);
    it.Field("name", &GalaxyBattle::name);
    it.Field("planetId", &GalaxyBattle::planetId);
    it.Field("official", &GalaxyBattle::official);
    it.Field("mapTitle", &GalaxyBattle::mapTitle);
    it.Field("gameMode", &GalaxyBattle::gameMode);
    it.Field("ends", &GalaxyBattle::ends);
}

void GalaxyBattlesController::OnCreated() {
    if (!instance)
        instance = *this;
}

void GalaxyBattlesController::OnFirstFrame() {
    // A scene that is added to another leaves the flag as it was; one loaded in any other mode
    // decides it anew.
    Game::Current()->scenes.Loaded.Add(*this, [this](const Scene& scene, SceneMode mode) {
        if (mode != SceneMode::Add)
            autoRefreshBattles = scene.Name() == CoreSceneLoader::MenuScene || scene.Name() == LobbyLevel;
    });
    // The timer runs on during matches, where `RefreshInMenu` lets its ticks pass.
    Repeat(0, SecondsBetweenLists, &GalaxyBattlesController::RefreshInMenu);
}

void GalaxyBattlesController::RefreshInMenu() {
    if (autoRefreshBattles)
        Refresh();
}

void GalaxyBattlesController::Refresh() {
    // A reply slower than the timer is waited for, so two requests never overlap. Without a host
    // nothing is asked.
    if (asking.IsDone() && !WebApi::instance->Host().empty())
        asking = Start(GetGalaxyBattles());
}

Routine GalaxyBattlesController::GetGalaxyBattles() {
    const WebCall call = WebApi::instance->Send(
        {.path = "/Games/Api/galaxyBattles.php", .query = {{"t", "getBugAttacks"}}, .isBackground = true});
    co_await call;
    const auto battles = FetchedList<GalaxyBattle>(call.Reply());
    // Without a readable list the previous battles stay.
    if (!battles)
        co_return;
    galaxyBattles.ActiveBattles = *battles;
    // Done before the cut below, so that battles that can't be played take none of the fifty
    // places.
    std::erase_if(galaxyBattles.ActiveBattles,
                  [](const GalaxyBattle& battle) { return !battle.Mission().CanBe(); });
    if (galaxyBattles.ActiveBattles.size() > MostBattles)
        galaxyBattles.ActiveBattles.resize(MostBattles);
    // The tamed amount is written back into the battle, so what is shown and what is paid start
    // from the same number.
    for (GalaxyBattle& battle : galaxyBattles.ActiveBattles)
        battle.rewardValue = battle.Reward().Tamed().amount;
}

const GalaxyBattle* GalaxyBattlesController::AttackOn(int planetId) const {
    const std::vector<GalaxyBattle>& battles = galaxyBattles.ActiveBattles;
    // The end is checked at each call, because a battle can run out while it is still in the list.
    const auto found = std::ranges::find_if(
        battles, [&](const GalaxyBattle& one) { return one.planetId == planetId && one.IsUnderWay(); });
    return found == battles.end() ? nullptr : &*found;
}

const GalaxyBattle* GalaxyBattlesController::FirstToEnd() const {
    const GalaxyBattle* first = nullptr;
    // When two end at the same moment, the earlier in the list stays.
    for (const GalaxyBattle& battle : galaxyBattles.ActiveBattles)
        if (battle.IsUnderWay() && (!first || battle.End() < first->End()))
            first = &battle;
    return first;
}

const GalaxyBattle* GalaxyBattlesController::FindBattle(const std::string& sceneName,
                                                        const std::string& difficulty,
                                                        const std::string& mapID) const {
    // The time left plays no part here: a battle that ended during the match is still found while
    // it is listed.
    const bool isMap = sceneName.empty() || sceneName == "WorldBuilder";
    const auto battle = std::ranges::find_if(galaxyBattles.ActiveBattles, [&](const GalaxyBattle& one) {
        return one.difficulty == difficulty && (isMap ? one.mapId == mapID : one.sceneName == sceneName);
    });
    return battle == galaxyBattles.ActiveBattles.end() ? nullptr : &*battle;
}

PlayerReward GalaxyBattlesController::RewardOf(const GalaxyBattle& battle) {
    const bool isPaid =
        Saved::Has(PaidBattlePrefKey) && Game::Current()->preferences.GetText(PaidBattlePrefKey) == battle.id;
    return isPaid ? PlayerReward() : battle.Reward();
}

PlayerReward GalaxyBattlesController::GetBattleReward(const std::string& sceneName,
                                                      const std::string& difficulty,
                                                      const std::string& mapID) {
    const GalaxyBattle* battle = FindBattle(sceneName, difficulty, mapID);
    if (!battle)
        return {};
    // Must be read before the id is written: afterwards `RewardOf` would take this battle for paid
    // and give an empty reward.
    const PlayerReward reward = RewardOf(*battle);
    Saved::Write(PaidBattlePrefKey, battle->id);
    return reward.Pay();
}
