/*
 * Offers the levels of the chosen mode as cards and shows the chosen one. The scene name in chosen
 * passes through SetMapSelected, which tells the menu and its listeners. In a lobby, guests take
 * level and map from the room's properties by way of Follow and Show. Show draws either a level of
 * the game or, through ShowMap, a map known by its uid. The latter is remembered in shownMap, so
 * that further events of the room do not draw it again.
 */
#include "game/menu/multiplayer/MapPicker.h"

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/multiplayer/LastGame.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/MapPictures.h"
#include "game/online/maps/MapTile.h"
#include "game/world/map/MapSearch.h"

namespace {

std::vector<std::string> LevelsOfChosenMode() {
    return MultiplayerMenu::instance->LevelsFor(AppSettings::instance->gameType);
}

}  // namespace

void MapPicker::Describe(ClassOf<MapPicker>& it) {
    it.Field("picture", &MapPicker::picture);
    it.Field("title", &MapPicker::title);
    it.Field("about", &MapPicker::about);
    it.Field("players", &MapPicker::players);
    it.Field("score", &MapPicker::score);
    it.Field("cardTemplate", &MapPicker::cardTemplate);
    it.Field("cards", &MapPicker::cards);
    it.Event("LevelChosen", &MapPicker::LevelChosen);
    it.Method("FilterMultiplayerMaps", &MapPicker::FilterMultiplayerMaps);
}

void MapPicker::OnFirstFrame() {
    // Each level gets a card, whatever its mode, and Show hides those that do not fit. The card's
    // name is the scene name, by which Show finds it again.
    for (const MultiplayerMenu::LevelAssets& level : MultiplayerMenu::instance->levelAssets) {
        SceneObject& card = *Create(*cardTemplate, {.parent = cards});
        card.SetName(level.sceneName);
        card.Get<Picture>()->SetPicture(level.image.name);
        card.Get<Button>()->Pressed.Add(*this, [this, scene = level.sceneName] { SetMapSelected(scene); });
        mpLevelList.push_back(card.Get<Button>());
    }
    LocalizationManager::OnLanguageChanged->Add(*this, &MapPicker::Show);
    object.Get<MapPictures>()->Arrived.Add(*this, [this](const std::string&) {
        // Uid, title and mode are the same as before, so ShowMap would return early and leave the
        // new picture out.
        shownMap = {};
        Show();
    });

    const bool isInLobby = MainMenuController::IsInLobby();
    // What the host chose on the way here, or what the room has just played.
    if (!isInLobby)
        chosen = lastGame->level;
    else if (AppSettings::instance->currentLevel)
        chosen = AppSettings::instance->currentLevel->sceneName;
    FilterMultiplayerMaps();
    if (isInLobby) {
        network->PropertiesChanged.Add(*this, &MapPicker::Follow);
        network->MasterChanged.Add(*this, [this] {
            // A page that is not active needs nothing now, because OnEnabled runs when it is
            // opened.
            if (object.IsActive())
                OnEnabled();
        });
        Follow();
    }
}

// While chosen is empty, OnFirstFrame has not picked a level yet, and only shownMap is reset.
void MapPicker::OnEnabled() {
    shownMap = {};
    // Other pages set level and mode too. A guest sees what the host has chosen.
    if (!chosen.empty() && MainMenuController::IsInLobby() && !network->Room().IsMaster())
        SetMapSelected(chosen);
    else if (!chosen.empty())
        FilterMultiplayerMaps();
}

void MapPicker::FilterMultiplayerMaps() {
    std::vector<std::string> levels = LevelsOfChosenMode();
    // A mode without levels of its own borrows those of Defense, which must have at least one.
    if (levels.empty())
        levels = MultiplayerMenu::instance->LevelsFor(GameType::Defense);
    // The present choice stays if the mode has it. Otherwise the level of the last game is taken,
    // and failing that the first: with levels A and B, C chosen and B played last, it becomes B.
    if (!Contains(levels, chosen))
        chosen = Contains(levels, lastGame->level) ? lastGame->level : levels.at(0);
    SetMapSelected(chosen);
}

// The event comes last, so listeners find the menu and the page already changed.
void MapPicker::SetMapSelected(const std::string& level) {
    chosen = level;
    MultiplayerMenu::TellChoice({.level = chosen});
    MultiplayerMenu::instance->SelectLevel(chosen);
    Show();
    LevelChosen.Raise();
}

void MapPicker::Follow() {
    // Any guest could write into the room.
    if (network->Room().IsMaster())
        return;
    const std::string level = RoomKeys::NextLevel.Read().value_or("");
    // An unknown level is not taken over, and one already chosen is not selected again. The page
    // is still drawn, since the map or its title may have changed.
    if (AppSettings::instance->GetLevel(level) && level != chosen)
        SetMapSelected(level);
    else
        Show();
}

void MapPicker::ShowMap(const std::string& uid) {
    const std::string told = RoomKeys::NextTitle.Read().value_or(""),
                      mode = RoomKeys::Mode.Read().value_or("");
    // It is asked after each change in the room.
    if (shownMap == std::array{uid, told, mode})
        return;
    wsMapInfo map{.MapId = uid, .MapName = told};
    // Until the map is found, shownMap is left alone, so the next call tries again. Meanwhile the
    // page shows the title that the room has told.
    if (const std::optional<MapRecords::World> here = FindMap(uid)) {
        shownMap = {uid, told, mode};
        // It tells of the mode that the map was made for.
        if (here->mainGameMode == mode)
            map.Description = here->description;
        // They are named in each player's language.
        if (IsOfGame(uid))
            map.MapName = here->title;
    }
    ShowMapPicture(*picture, object.Get<MapPictures>()->FindLargest(uid));
    title->SetPlainText(TitleOnPage(map));
    const std::string description = DescriptionOnPage(map);
    about->SetPlainText(description);
    score->Follow(uid);
    // The picture takes the room that is left.
    about->object.SetActive(!description.empty());
}

void MapPicker::Show() {
    const bool isGuest = MainMenuController::IsInLobby() && !network->Room().IsMaster();
    // Only guests read the map from the room. For the host, and outside a lobby, it stays empty
    // and the cards are shown.
    const std::string map = isGuest ? RoomKeys::NextMap.Read().value_or("") : "";
    players->object.SetActive(map.empty());
    cards->SetActive(map.empty());
    if (!map.empty())
        return ShowMap(map);
    // Without this, returning to the same map later would be taken for no change, and the level's
    // picture and texts would stay.
    shownMap = {};
    about->object.SetActive(true);
    const std::vector<std::string> levels = LevelsOfChosenMode();
    for (const Ref<Button>& card : mpLevelList) {
        card->object.SetActive(Contains(levels, card->object.Name()));
        card->SetSelected(card->object.Name() == chosen);
    }
    // The result is used without a check, so chosen must name a level that the settings know.
    const AppSettings::LevelsData& level = *AppSettings::instance->GetLevel(chosen);
    // The map before may have had none.
    picture->object.FindChild("No picture")->SetActive(false);
    picture->SetEnabled(true);
    picture->SetPicture(MultiplayerMenu::instance->GetMapImage(chosen));
    title->SetText(LocalizationManager::GetText(level.Title()));
    about->SetText(LocalizationManager::GetText(level.missionLong));
    // A maximum of 8 players gives "1–8".
    players->SetText("1–" + std::to_string(level.maxPlayers));
    // Levels have an id for their leaderboard, while ShowMap follows the score by the map's uid.
    score->Follow(level.leaderboardID);
}
