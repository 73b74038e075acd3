/*
 * Fills one row of a session list from a listed room, a request for an opponent or a galaxy
 * battle, and keeps the row's countdown and map picture up to date. The three entry points share
 * the helpers at the end, which write the place, the map and the texts of a session nobody plays
 * yet. Two pieces of state outlive the filling: `pictured` ties a picture that arrives later to
 * the map the row now shows, and `hasCountDown` with `endTime` drives `OnFrame`. A row that is
 * used again has to go through `ResetButton` first, because the fillers set only what concerns
 * their own kind.
 */
#include "game/multiplayer/sessions/SessionRow.h"

#include <cctype>

#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/Anonymous.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/GalaxyMissionInfo.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/ListedSession.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/MapPictures.h"
#include "game/world/map/MapWords.h"

namespace {

std::string Localized(const std::string& key) {
    return LocalizationManager::GetText(key);
}

bool Has(const std::string& text, const char* part) {
    return text.find(part) != std::string::npos;
}

// Any mode with "Flag" in its name is shown under the key "DestroyTheGate"; the others are their
// own key.
std::string ModeText(const std::string& mode) {
    return Localized(Has(mode, "Flag") ? "DestroyTheGate" : mode);
}

/// "Waiting To Start" for "WaitingToStart".
std::string WordsOf(const std::string& name) {
    std::string words;
    for (const char letter : name) {
        // Each capital gets a space before it, so "WaitingToStart" becomes " Waiting To Start" and
        // the trim below drops the leading one. The cast is needed because `isupper` is undefined
        // for negative values, which a plain `char` can hold.
        if (std::isupper(static_cast<unsigned char>(letter)))
            words += ' ';
        words += letter;
    }
    return std::string(Trimmed(words));
}

/// Empty when there is none.
std::string NameOfPlanet(std::optional<int> id) {
    const Ref<GalaxyGameController> galaxy = GalaxyGameController::instance;
    const auto* planet = galaxy && id ? galaxy->GetPlanetNameById(*id) : nullptr;
    return planet ? planet->name : "";
}

// The planet that the map belongs to comes first; the id that the session itself gives is the
// fallback when the map has none or its planet has no name. The editor level skips the search by
// map, so there only the id counts.
std::string PlanetOf(const ListedSession& session) {
    const Ref<GalaxyGameController> galaxy = GalaxyGameController::instance;
    const int index = galaxy && session.level != EditorLevel
                          ? galaxy->GetPlanetIndexFromMap(session.level, session.mapUID)
                          : -1;
    const std::string name = index >= 0 ? galaxy->config.planets.at(index).name : "";
    return name.empty() ? NameOfPlanet(session.planetId) : name;
}

}  // namespace

void SessionRow::Describe(ClassOf<SessionRow>& it) {
    it.Field("Title", &SessionRow::Title);
    it.Field("PlanetName", &SessionRow::PlanetName);
    it.Field("Description", &SessionRow::Description);
    it.Field("Players", &SessionRow::Players);
    it.Field("GameMode", &SessionRow::GameMode);
    it.Field("GameState", &SessionRow::GameState);
    it.Field("Difficulty", &SessionRow::Difficulty);
    it.Field("txtCustomMap", &SessionRow::txtCustomMap);
    it.Field("attackCounter", &SessionRow::attackCounter);
    it.Field("attackReward", &SessionRow::attackReward);
    it.Field("mapImage", &SessionRow::mapImage);
    it.Field("padLock", &SessionRow::padLock);
    it.Field("bugAttackIcon", &SessionRow::bugAttackIcon);
    it.Field("background", &SessionRow::background);
    it.Field("bugBackgroundColor", &SessionRow::bugBackgroundColor);
    it.Field("gameBackgroundColor", &SessionRow::gameBackgroundColor);
}

void SessionRow::OnFirstFrame() {
    // Pictures can arrive long after the row was filled, and by then it may show another map.
    // Comparing with `pictured` drops those that are no longer wanted.
    if (const Ref<MapPictures> pictures = object.GetAbove<MapPictures>())
        pictures->Arrived.Add(*this, [this](const std::string& uid) {
            if (uid == pictured)
                ShowPictureOf(uid);
        });
}

void SessionRow::SetInfo(const ListedRoom& room) {
    const ListedSession session(room);
    thisRoom = room;

    const std::string name = AppSettings::instance->GetMapName(session.level);
    const AppSettings::LevelsData* level = AppSettings::instance->GetLevel(session.level);
    // Only a level with a proper name of its own counts as official. An empty name, the two levels
    // for built maps and a name as long as a map id all lead to the title that the session sends.
    const bool isOfficial =
        !name.empty() && name != BuiltLevel && name != EditorLevel && !IsNamedByMapId(name);
    Title->SetPlainText(name == "PublicLobby" ? Localized("Public Lobby") : ShownName(session.creator));
    ShowPlace(
        isOfficial ? Localized(level ? level->Title() : name) : WordsOfMap(session.mapUID, session.mapTitle),
        PlanetOf(session));
    ShowMap(session.level, session.mapUID);
    Players->SetText("(" + std::to_string(room.players) + "/" + std::to_string(room.maximum) + ")");
    GameMode->SetPlainText(ModeText(session.mode) +
                           (session.hasCoopMods ? " (" + Localized("Squad") + ")" : ""));
    // "Sup" is tested at the start of the name only, as in "Supremacy", while "Flag" and "Death"
    // may stand anywhere. For these modes the row shows "PvP" in place of a difficulty.
    const bool isVersus =
        Has(session.mode, "Flag") || Has(session.mode, "Death") || session.mode.starts_with("Sup");
    // Where a map is made, nobody plays.
    const bool isEdited = session.level == EditorLevel;
    Difficulty->SetPlainText(isEdited ? "" : isVersus ? Localized("PvP") : Localized(session.difficulty));
    GameState->SetPlainText(Localized(isEdited ? "Editor" : WordsOf(session.state)));
    padLock->SetActive(session.hasPassword);
}

// Does not call `ShowMap`, so the picture and the custom map label stay as `ResetButton` or the
// template left them. The empty planet makes `ShowPlace` write the map name alone.
void SessionRow::SetRequestsInfo(const std::string& user, const std::string& mapName, const std::string& id) {
    isRequest = true;
    requestId = id;
    Title->SetPlainText(CleanName(user));
    ShowPlace(CleanName(mapName), "");
    ShowUnplayed(Localized("PvP"), "");
}

void SessionRow::SetGalaxyBattleInfo(const GalaxyBattle& battle) {
    // A copy of its own, so the row does not depend on how long the caller keeps the battle.
    galaxyBattle = std::make_shared<GalaxyBattle>(battle);
    Title->SetPlainText(Localized(battle.name));
    const std::string planet = NameOfPlanet(battle.planetId);
    const GalaxyMissionInfo mission = GalaxyMissionInfo::Of(battle);
    // Passing "Unknown" instead of an empty name makes the description read "title (Unknown)",
    // where other rows without a planet show just the map.
    ShowPlace(mission.title, planet.empty() ? "Unknown" : planet);
    ShowMap(battle.sceneName, battle.mapId);
    ShowUnplayed(ModeText(mission.mode), Localized(battle.difficulty));
    // Has to come after `ShowMap`, which writes "CUSTOM MAP" into the same label and may hide it.
    // Here the label becomes "BugAttack" and is shown.
    SetGalaxyBattleStatus(battle);
}

void SessionRow::SetGalaxyBattleStatus(const GalaxyBattle& battle) {
    endTime = battle.End();
    hasCountDown = true;
    background->SetColour(bugBackgroundColor);
    bugAttackIcon->SetActive(true);
    txtCustomMap->SetText(Localized("BugAttack"));
    txtCustomMap->object.SetActive(true);
    attackCounter->object.SetActive(true);
    const PlayerReward reward = GalaxyBattlesController::RewardOf(battle);
    attackReward->SetIcon(reward.Sign());
    attackReward->SetText(reward.Promise());
    attackReward->object.SetActive(reward.amount > 0);
    ShowTimeLeft();
}

// Clears what the row stands for and hides the parts that only some kinds of row use. The texts
// stay until the next filler overwrites them, and `requestId` keeps its old value, so `isRequest`
// has to be asked first.
void SessionRow::ResetButton() {
    thisRoom.reset();
    galaxyBattle.reset();
    isRequest = hasCountDown = false;
    // With `pictured` empty, a picture still on its way for the former map no longer matches and
    // cannot replace the default image set below.
    pictured.clear();
    mapImage->SetPicture(MultiplayerMenu::instance->GetMapImage(""));
    background->SetColour(gameBackgroundColor);
    bugAttackIcon->SetActive(false);
    txtCustomMap->object.SetActive(false);
    attackCounter->object.SetActive(false);
    attackReward->object.SetActive(false);
}

void SessionRow::OnFrame() {
    if (!hasCountDown)
        return;
    // The clock is rewritten only when the counter runs out, not in each frame; `ShowTimeLeft`
    // sets it back to 1.
    clockCounter -= FrameTime();
    if (clockCounter > 0)
        return;
    if (Date::Now() <= endTime)
        return ShowTimeLeft();
    // The battle is over: the flag is raised for the controller, then the row removes its own
    // object, so nothing may touch the row after this.
    GalaxyBattlesController::instance->autoRefreshBattles = true;
    object.Destroy();
}

void SessionRow::ShowUnplayed(const std::string& mode, const std::string& difficulty) {
    Players->SetText("0/4");
    GameMode->SetPlainText(mode);
    Difficulty->SetPlainText(difficulty);
    GameState->SetPlainText(Localized("Waiting for players"));
    padLock->SetActive(false);
}

void SessionRow::ShowMap(const std::string& level, const std::string& uid) {
    const bool isCustom = level == BuiltLevel || level == EditorLevel;
    txtCustomMap->SetText(Localized("CUSTOM MAP"));
    txtCustomMap->object.SetActive(isCustom);
    // A level named by an id is itself the key of the picture, while the two levels for built maps
    // need the separate `uid`. All others take their image from the menu.
    if (!isCustom && !IsNamedByMapId(level))
        mapImage->SetPicture(MultiplayerMenu::instance->GetMapImage(level));
    else
        ShowPictureOf(isCustom ? uid : level);
}

// Notes the map before looking for its picture. If there is none yet, the row keeps its present
// image, and the listener from `OnFirstFrame` calls this again once the picture arrives.
void SessionRow::ShowPictureOf(const std::string& uid) {
    pictured = uid;
    const Ref<MapPictures> pictures = object.GetAbove<MapPictures>();
    if (const auto image = pictures ? pictures->Find(uid) : nullptr)
        mapImage->SetImage(image);
}

void SessionRow::ShowPlace(const std::string& map, const std::string& planet) {
    PlanetName->SetPlainText(Localized(planet.empty() ? "Unknown" : planet));
    Description->SetPlainText(planet.empty() ? map : map + " (" + Localized(planet) + ")");
}

void SessionRow::ShowTimeLeft() {
    // Never below zero, so a battle whose end has just passed shows an empty clock rather than a
    // negative one.
    const TimeSpan left = std::max(endTime - Date::Now(), TimeSpan());
    attackCounter->SetText(ClockText({left.Hours(), left.Minutes(), left.Seconds()}));
    clockCounter = 1;
}
