/*
 * Runs the page of one planet in the shared campaign: its state, its missions, the rooms that
 * fight there, and the start of a game. `SelectPlanet` sets the planet and calls `Show`, which
 * rebuilds `infos` and everything drawn from it, then selects a mission again. `chosen` is an
 * index into `infos`, so the two must change together. Extra missions from the community arrive
 * later through a routine and take the place of the planet's own. `StartGame` takes a copy of the
 * chosen mission, fetches its map if need be and hands over to `MultiplayerMenu`.
 */
#include "game/galaxy/CreateCoopGalaxyConquest.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizedTip.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyBoard.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/GalaxyRooms.h"
#include "game/menu/DifficultyChoice.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/sessions/CoreCustomServerButtonController.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/LeaderBoardUIController.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/MapDialogs.h"
#include "game/online/maps/MapPictures.h"
#include "game/world/map/VersionToPlay.h"

namespace {

/// As many as the page has room for.
constexpr std::size_t MostExtraMissions = 6;

std::string Translated(const std::string& key) {
    return LocalizationManager::GetText(key);
}

const GalaxyBattle* BattleFor(const GalaxyMission& mission, int planetId) {
    // An attack aims at one mission of the planet. Official ones are told apart by scene, built
    // ones by map id, so only the matching field is compared.
    const auto* battle = GalaxyBattlesController::instance->AttackOn(planetId);
    const bool isIt = battle && (mission.official ? battle->sceneName == mission.sceneName
                                                  : battle->mapId == mission.mapId);
    return isIt ? battle : nullptr;
}

/// The key of the reason why wins on the planet move nothing, or why nobody can fight there. Empty when they
/// count.
std::string WhyNothingMoves(const GalaxyPlanet& planet) {
    const GalaxyGameController& galaxy = *GalaxyGameController::instance;
    // The order decides which reason is shown when several hold. A closed lane comes first, since
    // it alone also keeps `ShowMission` from enabling the start button.
    if (!galaxy.config.IsOpen(planet))
        return "GalaxyNoLane";
    if (!galaxy.IsLive())
        return "GalaxyNoConnection";
    if (!galaxy.config.winner.empty())
        return "GalaxyOver";
    // A held planet counts even away from the front; others have to be at it.
    return planet.IsHeld() || galaxy.config.IsAtFront(planet) ? "" : "GalaxyBehindFront";
}

}  // namespace

void CreateCoopGalaxyConquest::Describe(ClassOf<CreateCoopGalaxyConquest>& it) {
    it.Field("planetName", &CreateCoopGalaxyConquest::planetName);
    it.Field("controlledBy", &CreateCoopGalaxyConquest::controlledBy);
    it.Field("planetReward", &CreateCoopGalaxyConquest::planetReward);
    it.Field("contestedBar", &CreateCoopGalaxyConquest::contestedBar);
    it.Field("notice", &CreateCoopGalaxyConquest::notice);
    it.Field("missions", &CreateCoopGalaxyConquest::missions);
    it.Field("extraMissionsTab", &CreateCoopGalaxyConquest::extraMissionsTab);
    it.Field("attackIndicator", &CreateCoopGalaxyConquest::attackIndicator);
    it.Field("attackCounter", &CreateCoopGalaxyConquest::attackCounter);
    it.Field("attackReward", &CreateCoopGalaxyConquest::attackReward);
    it.Field("keltarsIndicator", &CreateCoopGalaxyConquest::keltarsIndicator);
    it.Field("onlineGamesPanel", &CreateCoopGalaxyConquest::onlineGamesPanel);
    it.Field("galaxyBoard", &CreateCoopGalaxyConquest::galaxyBoard);
    it.Field("picture", &CreateCoopGalaxyConquest::picture);
    it.Field("mode", &CreateCoopGalaxyConquest::mode);
    it.Field("score", &CreateCoopGalaxyConquest::score);
    it.Field("title", &CreateCoopGalaxyConquest::title);
    it.Field("about", &CreateCoopGalaxyConquest::about);
    it.Field("influence", &CreateCoopGalaxyConquest::influence);
    it.Field("difficulty", &CreateCoopGalaxyConquest::difficulty);
    it.Field("allowOtherPlayers", &CreateCoopGalaxyConquest::allowOtherPlayers);
    it.Field("btnStartLevel", &CreateCoopGalaxyConquest::btnStartLevel);
}

void CreateCoopGalaxyConquest::OnFirstFrame() {
    missions->Pressed.Add(*this, &CreateCoopGalaxyConquest::SelectMission);
    extraMissionsTab->Pressed.Add(*this, [this] { ShowExtraMissions(!showsExtraMissions); });
    // Selecting the same planet again leaves the extra missions and the list of rooms, and
    // `SelectPlanet` then prefers the attacked mission.
    attackIndicator->Pressed.Add(*this, [this] { SelectPlanet(planetId); });
    keltarsIndicator->Pressed.Add(*this,
                                  [this] { ShowPlanetGames(!onlineGamesPanel->object.IsActiveSelf()); });
    btnStartLevel->Pressed.Add(*this, &CreateCoopGalaxyConquest::StartGame);
    // Whichever picture has come, the whole page is drawn again; `chosen` survives that, so the
    // player's choice stays.
    object.Get<MapPictures>()->Arrived.Add(*this, [this](const std::string&) { Show(); });
}

void CreateCoopGalaxyConquest::OnFrame() {
    // Only the planet's own missions bring any.
    influence->object.SetActive(!showsExtraMissions && GalaxyGameController::instance->CountsInfluence());
    // Nobody knows yet how many will come.
    const bool isForEach = !MainMenuController::IsInLobby() && allowOtherPlayers->IsOn();
    // Set in each frame, because the difficulty and the switch for other players can change
    // without a call to this class. In a lobby the multiplier is left out.
    influence->SetText("+" + std::to_string(GalaxyGameController::InfluenceAt(difficulty->Chosen())) +
                       (isForEach ? " × <icon=player>" : ""));
}

// ---- The planet

void CreateCoopGalaxyConquest::SelectPlanet(int id) {
    planetId = id;
    chosen = 0;
    // Both go back before `Show`, which reads `showsExtraMissions` to decide which list it fills
    // in.
    ShowPlanetGames(false);
    showsExtraMissions = false;
    Show();
    // What is attacked, or else what is still to be won.
    const auto wanted = [&](const GalaxyMissionInfo& info) {
        // Ranks a mission: 2 when attacked, 1 when not yet won, 0 when won. Of three ranked 0, 1
        // and 1 the second is chosen, since the first of equals wins.
        return BattleFor(info.mission, planetId)                           ? 2
               : AppSettings::CompletedDifficulty(info.mission.MarkedAs()) ? 0
                                                                           : 1;
    };
    if (const auto first = std::ranges::max_element(infos, {}, wanted); first != infos.end())
        SelectMission(static_cast<int>(first - infos.begin()));
}

// Draws the whole page anew from the present state; false, with nothing changed, when the planet
// is unknown. Safe to repeat, as it keeps the choice as far as the list allows.
bool CreateCoopGalaxyConquest::Show() {
    const GalaxyPlanet* planet = GalaxyGameController::instance->GetPlanetNameById(planetId);
    if (!planet)
        return false;
    infos.clear();
    int missing = 0;
    for (const GalaxyMission& mission : planet->missions) {
        // The planet's own missions are gathered even while extra ones are shown, because the tab
        // below depends on how many are still to be won.
        infos.push_back(GalaxyMissionInfo::Of(mission));
        missing += !AppSettings::CompletedDifficulty(mission.MarkedAs());
    }
    // Open once at most one mission is left: with four of five won `missing` is 1 and the tab
    // appears, with three won it is 2 and it doesn't.
    extraMissionsTab->object.SetActive(missing <= 1 && GalaxyGameController::instance->IsLive());
    extraMissionsTab->SetSelected(showsExtraMissions);
    if (showsExtraMissions)
        infos = extraMissions;
    ShowPlanet(*planet);
    ShowOnlineGames();
    // The board gets the list before `SelectMission` tells it an index into that list.
    galaxyBoard->ShowPlanetMissions(infos);
    missions->Fill(infos, [this](SceneObject& card, const GalaxyMissionInfo& info) { ShowCard(card, info); });
    // Keeps the choice within the list: 4 becomes 2 when only three are left. An empty list gives
    // -1, which `SelectMission` takes as no choice.
    SelectMission(std::min(chosen, static_cast<int>(infos.size()) - 1));
    return true;
}

void CreateCoopGalaxyConquest::ShowPlanet(const GalaxyPlanet& planet) {
    planetName->SetText(WithoutTags(Translated(planet.name)));
    controlledBy->SetText(Translated(planet.controlledBy));
    // The first case that fits wins, so a contested planet shows as contested even if it has
    // aliens.
    const auto [sign, colour] = planet.IsHeld() ? std::pair("planet", Tint("own"))
                                : planet.controlledBy == GalaxyPlanet::Contested
                                    ? std::pair("contested", Tint("warning"))
                                : planet.HasAliens() ? std::pair("alien", Tint("alien"))
                                                     : std::pair("", Tint());
    controlledBy->SetIcon(sign);
    controlledBy->SetColour(colour);
    ShowReward(planet);

    const std::string reason = WhyNothingMoves(planet);
    // Bar and notice exclude each other: without a reason the bar shows, with one the notice takes
    // its place.
    contestedBar->object.SetActive(reason.empty());
    contestedBar->SetValue(planet.Share());
    contestedBar->SetRest(planet.HasAliens() ? "alien" : "well");
    notice->object.SetActive(!reason.empty());
    notice->SetText(Translated(reason));
    notice->SetIcon(reason == "GalaxyNoLane" ? "lock" : reason == "GalaxyNoConnection" ? "warning" : "");
}

void CreateCoopGalaxyConquest::ShowReward(const GalaxyPlanet& planet) {
    const AppSettings& settings = *AppSettings::instance;
    // An avatar may ask for more than any win.
    const auto* avatar =
        planet.rewardType == "Avatar" ? settings.achievementsConfig.FindById(planet.achievementId) : nullptr;
    // An avatar counts as earned when its achievement is among the acquired ones. For other
    // rewards, and for an avatar whose id isn't in the table, all missions have to be completed.
    const bool isEarned =
        avatar ? Contains(settings.acquiredAchievements, avatar->id) : planet.CheckAllMissionsCompleted();
    planetReward->object.SetActive(!planet.rewardType.empty());
    planetReward->object.Get<LocalizedTip>()->Explain(avatar ? avatar->description : "GalaxyPlanetReward");
    planetReward->SetIcon(planet.Reward().Sign());
    planetReward->SetText(planet.Reward().Promise());
    planetReward->SetColour(isEarned ? Tint("own") : Tint());
}

void CreateCoopGalaxyConquest::ShowExtraMissions(bool areShown) {
    showsExtraMissions = areShown;
    extraMissions.clear();
    // An earlier request has to end first, or its maps would be added to the list that was just
    // cleared.
    asking.Stop();
    if (areShown)
        asking = Start(GetExtraMissions(MapList::OfPlanet(planetId)));
    chosen = 0;
    // Drawn at once, with a list that may still be empty; the routine calls `Show` again when the
    // maps are there.
    Show();
}

Routine CreateCoopGalaxyConquest::GetExtraMissions(MapList wanted) {
    co_await wanted;
    const auto maps = wanted.Maps();
    if (!maps) {
        // Failure and an empty answer both tell the player why and then switch back to the
        // planet's own missions.
        MainMenuController::instance->ShowMessage(Translated("ERROR"), maps.Problem().TextForMenu());
        co_return ShowExtraMissions(false);
    }
    // The first six in the order in which they came; the rest are dropped.
    for (const wsMapInfo& map : *maps)
        if (extraMissions.size() < MostExtraMissions)
            extraMissions.push_back(GalaxyMissionInfo::Of(map));
    if (extraMissions.empty()) {
        MainMenuController::instance->ShowMessage(Translated("More missions"), Translated("NoMapsHere"));
        co_return ShowExtraMissions(false);
    }
    // While the list was empty, `Show` had set the choice to -1. Without this the start button
    // would stay off although missions are there.
    chosen = 0;
    Show();
}

// ---- Who fights here

void CreateCoopGalaxyConquest::ShowPlanetGames(bool areShown) {
    // Rooms and missions share the place: one is on exactly when the other is off.
    onlineGamesPanel->object.SetActive(areShown);
    missions->object.SetActive(!areShown);
    keltarsIndicator->SetSelected(areShown);
}

// The part of the page that changes while others play. It looks up the planet itself and does
// nothing if there is none.
void CreateCoopGalaxyConquest::ShowOnlineGames() {
    const GalaxyPlanet* planet = GalaxyGameController::instance->GetPlanetNameById(planetId);
    if (!planet)
        return;
    const GalaxyBattle* battle = GalaxyBattlesController::instance->AttackOn(planetId);
    attackIndicator->object.SetActive(battle != nullptr);
    // Without an attack the indicator is hidden, so its old texts can stay.
    if (battle) {
        const PlayerReward reward = GalaxyBattlesController::RewardOf(*battle);
        attackCounter->SetText(battle->TimeLeft());
        attackReward->SetIcon(reward.Sign());
        attackReward->SetText(reward.Promise());
    }

    const std::vector<ListedRoom> rooms = GalaxyRooms::On(*planet);
    keltarsIndicator->object.SetActive(!rooms.empty());
    keltarsIndicator->object.Get<Text>()->SetText(Translated("FightingHere") + " " +
                                                  std::to_string(GalaxyRooms::CountPlayers(*planet)));
    // The indicator that switches between rooms and missions has just been hidden, so the missions
    // must come back here, or the player would be stuck on an empty panel.
    if (rooms.empty())
        return ShowPlanetGames(false);
    const auto rows = onlineGamesPanel->object.GetAllBelow<CoreCustomServerButtonController>();
    // It has to stay what it is until the player has answered.
    if (std::ranges::any_of(rows, [](const auto& row) { return row->IsWaiting(); }))
        return;
    onlineGamesPanel->Fill(rooms, [](SceneObject& object, const ListedRoom& room) {
        CoreCustomServerButtonController& row = *object.Get<CoreCustomServerButtonController>();
        row.ResetButton();
        row.SetInfo(room);
    });
}

// ---- The missions

void CreateCoopGalaxyConquest::ShowCard(SceneObject& card, const GalaxyMissionInfo& info) const {
    // The card needs children named "Mode", "Won" and "Attack"; they are used without a check.
    card.SetName(info.title);
    card.Get<Text>()->SetText(info.title);
    ShowPicture(*card.Get<Picture>(), info.mission, false);
    // The same sign marks it on the planet.
    const Ref<Text> about = card.FindChild("Mode")->Get<Text>();
    about->SetText(Translated(info.mode));
    about->SetIcon(info.SignOfMode());
    // Holds the difficulty of the win, which becomes the text of the mark; none when the mission
    // wasn't won.
    const std::optional<std::string> won = AppSettings::CompletedDifficulty(info.mission.MarkedAs());
    card.FindChild("Won")->SetActive(won.has_value());
    card.FindChild("Won")->Get<Text>()->SetText(Translated(won.value_or("")));
    card.FindChild("Attack")->SetActive(BattleFor(info.mission, planetId) != nullptr);
}

void CreateCoopGalaxyConquest::ShowPicture(Picture& on, const GalaxyMission& mission, bool isLarge) const {
    if (mission.official)
        return on.SetPicture(MultiplayerMenu::instance->GetMapImage(mission.sceneName));
    MapPictures& pictures = *object.Get<MapPictures>();
    // A picture that isn't there yet is replaced by a general one. Its arrival leads back to
    // `Show`, which asks again.
    if (const auto image = isLarge ? pictures.FindLargest(mission.mapId) : pictures.Find(mission.mapId))
        on.SetImage(image);
    else
        on.SetPicture(MultiplayerMenu::instance->GetMapImage(""));
}

void CreateCoopGalaxyConquest::SelectMission(int index) {
    // Stored first, because `ShowMission` reads it. A negative index clears the choice in list and
    // board and turns the start button off.
    chosen = index;
    missions->Choose(index);
    galaxyBoard->MissionSelected(index);
    if (index >= 0)
        ShowMission();
    else
        btnStartLevel->SetUsable(false);
}

void CreateCoopGalaxyConquest::ShowMission() {
    // Needs a valid choice: `at` throws for an index outside the list.
    const GalaxyMissionInfo& info = infos.at(static_cast<std::size_t>(chosen));
    const GalaxyConfiguration& campaign = GalaxyGameController::instance->config;
    ShowPicture(*picture, info.mission, true);
    title->SetText(info.title);
    mode->SetText(Translated(info.mode));
    mode->SetIcon(info.SignOfMode());
    about->SetText(info.about);
    score->Follow(info.mission.LeaderBoard());
    const auto* battle = BattleFor(info.mission, planetId);
    // An attack is fought at its own difficulty, which goes before the limit of the mission.
    difficulty->only = battle ? ValueOf<MatchSettings::Difficulty>(battle->difficulty) : info.only;
    // Official missions are named by their scene; built ones share the level `BuiltLevel` and
    // differ by map id and title.
    MultiplayerMenu::TellChoice(info.mission.official
                                    ? SessionMap{.level = info.mission.sceneName}
                                    : SessionMap{BuiltLevel, info.mission.mapId, info.title});
    // Only a closed lane forbids the fight. Without a connection, behind the front or after the
    // end it can still be started, though `WhyNothingMoves` says that wins won't count. The planet
    // must be known here, as the result is used without a check.
    btnStartLevel->SetUsable(campaign.IsOpen(*GalaxyGameController::instance->GetPlanetNameById(planetId)));
}

void CreateCoopGalaxyConquest::StartGame() {
    // A second press during a download does nothing, as the first start is still running.
    if (starting.IsDone() && chosen >= 0)
        starting = Start(GetAndPlay(infos.at(static_cast<std::size_t>(chosen))));
}

// Takes the mission by value: while the download runs, `Show` may rebuild `infos`, and a reference
// into it would dangle.
Routine CreateCoopGalaxyConquest::GetAndPlay(GalaxyMissionInfo wanted) {
    MultiplayerMenu& menu = *MultiplayerMenu::instance;
    if (!wanted.mission.official) {
        const MapDownload download = CommunityMapsUIController::instance->LoadMapForAll(wanted.mission.mapId);
        MapDialogs::instance->ShowDownload(download, wanted.title,
                                           object.Get<MapPictures>()->Find(wanted.mission.mapId));
        co_await download;
        if (download.HasFailed())
            MainMenuController::instance->ShowMessage(Translated("ERROR"), WithoutTags(download.Problem()));
        // Ends the start after a failure, which was reported above, and also when the map didn't
        // arrive for another reason; that passes without a message.
        if (!download.HasArrived())
            co_return;
        // Read anew, now that the map itself is here; the mode used further down comes from this.
        wanted = GalaxyMissionInfo::Of(wanted.mission);
        ChooseVersionToPlay(wanted.mission.mapId, MapVersion(CommunityMapsUIController::instance->thisWorld));
    }
    menu.SelectMap(wanted.SessionFor(planetId));
    // Outside a lobby the difficulty and whether others may join go along as arguments. In a lobby
    // the mode and difficulty are set first, and then the level is loaded for the room.
    if (!MainMenuController::IsInLobby())
        co_return menu.StartSinglePlayerGame(difficulty->Chosen(), allowOtherPlayers->IsOn());
    ChooseMode(wanted.mode);
    AppSettings::instance->difficulty = difficulty->Chosen();
    menu.LoadLevelFromRoom();
}
