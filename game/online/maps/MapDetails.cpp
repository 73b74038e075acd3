/*
 * Shows the page of one map and prepares the match on it. `Show` copies the map that the browser
 * hands over, but runs `PrepareMatch` only if it is another one or nothing is prepared yet; the
 * same map again is just redrawn, and what the player has set for it stays. `isPrepared` says that
 * the settings belong to this map, and `ShowNothing` takes that back along with the difficulty.
 * Mode and difficulty lie in `AppSettings`, which other pages use as well, so they are put right
 * on leaving. `Play` fetches the map first and only then starts the match or creates the room.
 */
#include "game/online/maps/MapDetails.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Tooltip.h"
#include "engine/scenery/GameScreen.h"
#include "engine/text/Utf8.h"
#include "engine/time/SideTask.h"
#include "game/editor/script/MapRule.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/multiplayer/AccessPicker.h"
#include "game/menu/multiplayer/LastGame.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/menu/multiplayer/RulesPicker.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/LeaderBoardUIController.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/MapActions.h"
#include "game/online/maps/MapBrowser.h"
#include "game/online/maps/MapDialogs.h"
#include "game/online/maps/MapTile.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapSearch.h"
#include "game/world/map/MapWords.h"
#include "game/world/map/VersionToPlay.h"

namespace {

/// A map that is made for one of these can be played in all.
std::vector<GameType> ModesOfGates() {
    return ModesThat([](const ModeTraits& mode) { return mode.IsVersus() && !mode.isForBases; });
}

/// The host has chosen it, and its rules, on the way to this lobby. Those are still in the settings; the
/// room's copy of them can be written by any guest.
bool IsMapOfLobby(const std::string& uid) {
    return MainMenuController::IsInLobby() && RoomKeys::MapUID.Read() == uid;
}

/// Room is for a line of them. A map may allow a dozen weapons.
std::string FirstModifiers(const std::string& all) {
    constexpr std::size_t Room = 32;
    // Only a beginning of the text; if it is as long as the whole, nothing was cut off.
    const std::string shown = FirstCharacters(all, Room);
    // It is cut back to the last comma, so that no name is left in pieces: "Low gravity, Rockets,
    // Double speed, Shotguns" is first cut after "Double spe" and becomes "Low gravity, Rockets
    // …". Without a comma `rfind` finds nothing, and all 32 characters stay.
    return shown.size() == all.size() ? all : shown.substr(0, shown.rfind(", ")) + " …";
}

}  // namespace

void MapDetails::Describe(ClassOf<MapDetails>& it) {
    it.Field("browser", &MapDetails::browser);
    it.Field("picture", &MapDetails::picture);
    it.Field("title", &MapDetails::title);
    it.Field("mode", &MapDetails::mode);
    it.Field("award", &MapDetails::award);
    it.Field("description", &MapDetails::description);
    it.Field("modifiers", &MapDetails::modifiers);
    it.Field("rating", &MapDetails::rating);
    it.Field("author", &MapDetails::author);
    it.Field("favourite", &MapDetails::favourite);
    it.Field("edit", &MapDetails::edit);
    it.Field("erase", &MapDetails::erase);
    it.Field("play", &MapDetails::play);
    it.Field("scores", &MapDetails::scores);
    it.Field("allScores", &MapDetails::allScores);
    it.Field("rules", &MapDetails::rules);
    it.Field("versusMode", &MapDetails::versusMode);
    it.Field("forTogether", &MapDetails::forTogether);
    it.Field("crowdWarning", &MapDetails::crowdWarning);
    it.Field("access", &MapDetails::access);
    it.Field("content", &MapDetails::content);
}

void MapDetails::OnCreated() {
    // The handlers read `map` when they are pressed, so they need not be added anew for another
    // map.
    author->Pressed.Add(*this, [this] { browser->OpenAuthor(map.UserName); });
    favourite->Pressed.Add(*this, [this] {
        AppSettings::instance->SetFavourite(map.MapId);
        // The sign is drawn from the settings after the change, not from the press itself.
        ShowFavourite();
    });
    edit->Pressed.Add(*this, [this] { MapActions::instance->Edit(map, Thumbnail()); });
    erase->Pressed.Add(*this,
                       [this] { MapActions::instance->Delete(map, [this] { browser->LeaveChosen(); }); });
    allScores->Pressed.Add(*this, [this] { MapDialogs::instance->ShowScores(map.MapId); });
    // The index counts the titles that `PrepareMatch` made from the same modes in the same order.
    versusMode->Changed.Add(*this, [this](int index) { rules->Choose(ModesOfGates().at(index)); });
    play->Pressed.Add(*this, &MapDetails::Play);
    // Warning and description both depend on the mode, so both follow each choice of it.
    rules->ModeChosen.Add(*this, &MapDetails::ShowCrowdWarning);
    rules->ModeChosen.Add(*this, &MapDetails::ShowDescription);
    // The warning also depends on how many are in the room.
    network->PlayerEntered.Add(*this, &MapDetails::ShowCrowdWarning);
    network->PlayerLeft.Add(*this, &MapDetails::ShowCrowdWarning);
    // The new host may have chosen another map than the last one.
    network->MasterChanged.Add(*this, &MapDetails::TellOthers);
    MainMenuController::instance->SectionOpened.Add(*this, &MapDetails::LeaveToOtherPages);
}

void MapDetails::LeaveToOtherPages() {
    // Read before `ShowNothing` clears it.
    const bool hasChosen = isPrepared;
    if (object.IsActive())
        return;
    // They know nothing of this map, and choose another mode.
    ShowNothing();
    // In a lobby, or once the player has set off to a match, the choice is still needed. If
    // nothing was prepared, there is nothing to take back.
    if (!hasChosen || MainMenuController::IsInLobby() || MultiplayerMenu::HasSetOff())
        return;
    // First the last game is chosen again, then the open pickers are told the mode that the
    // settings have after that.
    LastGame::ChooseAgain();
    for (const Ref<RulesPicker>& open : FindAll<RulesPicker>())
        open->Choose(AppSettings::instance->gameType);
}

// ---- What is told

void MapDetails::Show(const wsMapInfo& to) {
    // Compared before `map` is replaced. After `ShowNothing` even the same map counts as another,
    // as its match has to be prepared again.
    const bool isOther = to.MapId != map.MapId || !isPrepared;
    map = to;
    content->SetActive(true);
    title->SetPlainText(TitleOnPage(map));
    mode->SetIcon(SignOfMode(map));
    mode->SetText(ModeOnPage(map));
    ShowDescription();
    ShowModifiers(map.Modifiers);
    // A search for the map before could end late and put its modifiers on this page.
    readingRules.Stop();
    // The record in the list has none, so they are looked for in the map's own.
    if (map.Modifiers.empty() && IsFixed(map.MapId))
        readingRules = Start(ReadModifiers(map.MapId));
    award->object.SetActive(!SignOfAward(map).empty());
    award->SetIcon(SignOfAward(map));
    author->object.SetActive(!map.UserName.empty());
    author->object.Get<Text>()->SetPlainText(map.UserName);
    const bool isOwn = browser->ShowsOwnMaps();
    erase->object.SetActive(isOwn);
    // The editor would lead out of the lobby.
    edit->object.SetActive(isOwn && !MainMenuController::IsInLobby());
    rating->object.SetActive(isOwn && map.NumRatings > 0);
    // The rating is cut and not rounded: "4.27" from 12 players becomes "4.2 (12)".
    rating->SetPlainText(map.Rating.substr(0, 3) + " (" + std::to_string(map.NumRatings) + ")");
    ShowPicture();
    ShowFavourite();
    // A refreshed list shows the same map again. Mode, difficulty and scores then stay as they
    // are.
    if (!isOther)
        return;
    PrepareMatch();
    scores->ShowLevelRanking(map.MapId, WithoutTags(DescriptionOnPage(map)));
}

void MapDetails::ShowDescription() {
    // The mode in the settings may be another than that of the map, once the player has picked one
    // of `ModesOfGates`. The page then describes the mode that will be played.
    const GameType played = AppSettings::instance->gameType;
    // Its own words tell of the mode that it was made for.
    const bool isForOther = isPrepared && versusMode->object.IsActive() && NameOf(played) != map.MapType;
    description->SetText(isForOther ? LocalizationManager::GetText(TraitsOf(played).Description())
                                    : WithoutTags(DescriptionOnPage(map)));
}

void MapDetails::ShowModifiers(const std::string& all) {
    modifiers->object.SetActive(!all.empty());
    const std::string words = ModifiersOnPage(all), shown = FirstModifiers(words);
    modifiers->SetPlainText(shown);
    // The tooltip has the whole list, but only if the line had to be cut; otherwise its text is
    // empty.
    modifiers->object.Get<Tooltip>()->SetText(shown == words ? "" : WithoutTags(words));
}

// The id is taken by value, as it is needed beyond the call.
Routine MapDetails::ReadModifiers(std::string uid) {
    // Shared, so that the condition of the wait below can hold on to the task as well.
    const auto record = std::make_shared<SideTask<std::optional<MapRecords::World>>>(SearchForMap(uid));
    if (gameScreen->spreadsLoading)
        co_await Until([record] { return record->IsDone(); });
    // If no record is found, the page stays without modifiers.
    if (const std::optional<MapRecords::World> here = record->Take())
        ShowModifiers(ModifiersOf(*here));
}

void MapDetails::ShowNothing() {
    content->SetActive(false);
    // `exchange` makes this happen once per prepared map. A further call leaves alone a difficulty
    // that was chosen elsewhere since.
    if (std::exchange(isPrepared, false))
        AppSettings::instance->difficulty = AppSettings::instance->defaultDifficulty;
}

// The pictures belong to the object of the browser, so list and details share them.
std::shared_ptr<const Image> MapDetails::Thumbnail() const {
    return browser->object.Get<MapPictures>()->Find(map.MapId);
}

void MapDetails::ShowPicture() {
    ShowMapPicture(*picture, browser->object.Get<MapPictures>()->FindLargest(map.MapId));
}

void MapDetails::ShowFavourite() {
    const bool isOne = Contains(AppSettings::instance->favouriteMaps, map.MapId);
    favourite->SetSelected(isOne);
    favourite->object.Get<Text>()->SetIcon(isOne ? "favourite-on" : "favourite");
}

// ---- The match

void MapDetails::ShowCrowdWarning() {
    // In a lobby four players bring no warning, the fifth does.
    constexpr std::size_t ManyPlayers = 5;
    const AppSettings& settings = *AppSettings::instance;
    // Before the lobby nobody knows how many will come.
    const bool isCrowded =
        !MainMenuController::IsInLobby() || network->Room().Players().size() >= ManyPlayers;
    // It is shown only in a versus mode that allows aliens.
    crowdWarning->SetActive(settings.IsPlayingInVersusMode() && settings.allowPvPAliens && isCrowded);
}

void MapDetails::PrepareMatch() {
    isPrepared = true;
    AppSettings& settings = *AppSettings::instance;
    const GameType made = ValueOf<GameType>(map.MapType);
    const std::vector<GameType> gates = ModesOfGates();
    // Only a map made for one of these modes lets the player pick among them.
    const bool hasGates = Contains(gates, made);
    // `isFirst` is used up by the first map shown, whichever it is, because the exchange stands
    // before the `&&`. So the choice made on the way to the lobby is taken over at most once.
    const bool isAsChosen = std::exchange(isFirst, false) && IsMapOfLobby(map.MapId);
    // If the lobby's map was made for one gate mode and the settings have another, the one in the
    // settings is played. In all other cases it is the mode that the map was made for.
    const GameType played =
        isAsChosen && hasGates && Contains(gates, settings.gameType) ? settings.gameType : made;
    versusMode->object.SetActive(hasGates);
    // It says the same, and may change.
    mode->object.SetActive(!hasGates);
    if (hasGates) {
        std::vector<std::string> titles;
        for (const GameType each : gates)
            titles.push_back(LocalizationManager::GetText(TraitsOf(each).Name()));
        versusMode->SetTitles(titles);
        // `played` is surely among `gates` here: it is either the mode of the settings, checked
        // above, or that of the map, which `hasGates` vouches for.
        versusMode->ShowIndex(static_cast<int>(std::ranges::find(gates, played) - gates.begin()));
    }
    // On the map that the lobby came with, the difficulty stays as it was set. Another map brings
    // its own, or the default if it supports several.
    if (!isAsChosen)
        settings.difficulty = map.SupportsMultipleDifficulties == 1 ? settings.defaultDifficulty
                                                                    : DifficultyOfMap(map.Difficulty);
    rules->difficulty->SetUsable(map.SupportsMultipleDifficulties == 1);
    // The lines below ask the settings for the mode, so it has to be chosen before them.
    rules->Choose(played);
    description->object.SetActive(settings.IsPlayingInVersusMode());
    allScores->object.SetActive(!settings.IsPlayingInVersusMode());
    forTogether->SetActive(!settings.IsPlayingInVersusMode());
    TellOthers();
}

void MapDetails::TellOthers() {
    // The host can change while no map is shown, and then there is nothing to tell.
    if (isPrepared)
        MultiplayerMenu::TellChoice({BuiltLevel, map.MapId, map.MapName});
}

void MapDetails::Play() {
    // Outside a lobby the room is still to be created, so the choice of access has to be ready. In
    // a lobby the room is there already.
    if (!MainMenuController::IsInLobby() && !access->IsReady())
        return;
    // `wanted` is a copy, as the page may show another map by the time the download is done.
    MapActions::instance->GetToPlay(map, Thumbnail(), [this, wanted = map] {
        // This runs only after the map has arrived, so `thisWorld` is the one just fetched.
        const MapRecords::World& here = CommunityMapsUIController::instance->thisWorld;
        // The version is settled before the map is selected and anything is loaded.
        ChooseVersionToPlay(wanted.MapId, MapVersion(here));
        // The number of players comes from the fetched record and not from the list.
        MultiplayerMenu::instance->SelectMap(
            {BuiltLevel, wanted.MapId, wanted.MapName, here.gameplayParameters.maxPlayers});
        // A room that exists loads the level; otherwise one is created with the chosen access.
        if (MainMenuController::IsInLobby())
            MultiplayerMenu::instance->LoadLevelFromRoom();
        else
            access->Create();
    });
}
