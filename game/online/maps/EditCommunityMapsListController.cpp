/*
 * Fills one page with a list of maps and shows the chosen one beside it, either the player's own
 * maps or those of others, as `isCommunity` says. A search starts a routine that replaces `maps`;
 * list and page are then drawn from `maps` and from the static id `chosen`. As only the id is
 * kept, `Chosen` looks the map up again at each use. In one's own list the first record is "New
 * map", so `FirstMap` has to be added or taken off wherever a record and an index into `maps`
 * meet. Copying and deleting run in `MapActions` and call back when they are done.
 */
#include "game/online/maps/EditCommunityMapsListController.h"

#include <algorithm>

#include "game/editor/beginning/CloneDialog.h"
#include "game/editor/beginning/MapConversion.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/MainMenuController.h"
#include "game/online/maps/MapActions.h"
#include "game/online/maps/MapTile.h"
#include "game/world/map/MapFolder.h"

namespace {

/// Those that were made last come first.
void SortByAge(std::vector<wsMapInfo>& maps) {
    // Read once here, as the sorting below looks into it for each map.
    const std::vector<std::string> own = OwnMaps();
    // A map gets its place in `own`, or -1 if it is not there, and higher places come first. With
    // `own` = a, b, c, the maps x, a, c get -1, 0, 2 and become c, a, x. Those with -1 keep their
    // order among themselves.
    std::ranges::stable_sort(maps, std::greater(), [&](const wsMapInfo& map) {
        const auto place = std::ranges::find(own, map.MapId);
        return place == own.end() ? -1 : place - own.begin();
    });
}

}  // namespace

void EditCommunityMapsListController::Describe(ClassOf<EditCommunityMapsListController>& it) {
    using Me = EditCommunityMapsListController;
    it.Field("isCommunity", &Me::isCommunity);
    it.Field("list", &Me::list);
    it.Field("loading", &Me::loading);
    it.Field("notice", &Me::notice);
    it.Field("newMap", &Me::newMap);
    it.Field("chosenMap", &Me::chosenMap);
    it.Field("picture", &Me::picture);
    it.Field("title", &Me::title);
    it.Field("mode", &Me::mode);
    it.Field("author", &Me::author);
    it.Field("description", &Me::description);
    it.Field("editBtn", &Me::editBtn);
    it.Field("cloneBtn", &Me::cloneBtn);
    it.Field("deleteBtn", &Me::deleteBtn);
    it.Method("SearchForMaps", &Me::SearchForMaps);
}

void EditCommunityMapsListController::OnCreated() {
    for (const Ref<Button>& button : {cloneBtn, deleteBtn})
        button->object.SetActive(!isCommunity);
    list->Pressed.Add(*this, [this](int record) {
        // In one's own list record 0 gives the empty id, and record 3 gives `maps[2]`. In the
        // other list `FirstMap` is 0, so no record stands for a new map.
        Choose(record < FirstMap() ? "" : maps.at(std::size_t(record - FirstMap())).MapId);
        ShowChosen();
    });
    editBtn->Pressed.Add(*this, [this] {
        // The same button has two tasks: it imports a map of others by copying it, and opens one's
        // own in the editor.
        if (isCommunity)
            OpenCopy();
        else
            MapActions::instance->Edit(*Chosen(), Thumbnail());
    });
    cloneBtn->Pressed.Add(*this, &EditCommunityMapsListController::Clone);
    deleteBtn->Pressed.Add(*this,
                           [this] { MapActions::instance->Delete(*Chosen(), [this] { SearchForMaps(); }); });
    object.Get<MapPictures>()->Arrived.Add(*this, [this](const std::string& uid) {
        // A picture may arrive after the list was replaced, and then there is no tile for it.
        const auto map = std::ranges::find(maps, uid, &wsMapInfo::MapId);
        if (map == maps.end())
            return;
        list->Refresh(static_cast<int>(map - maps.begin()) + FirstMap());
        if (Chosen() && Chosen()->MapId == uid)
            ShowPicture();
    });
    LocalizationManager::OnLanguageChanged->Add(*this, &EditCommunityMapsListController::ShowMaps);
}

void EditCommunityMapsListController::SearchForMaps() {
    notice->object.SetActive(false);
    // Only an empty list gives way to the sign of loading. One that is filled stays in view until
    // the answer comes.
    loading->SetActive(list->Count() == 0);
    object.Get<MapPictures>()->Forget();
    // An earlier search has to end first, or its late answer could replace that of the new one.
    asking.Stop();
    asking = Start(Load(isCommunity ? MapList::Free() : MapList::Of(MapList::Tab::Mine, "")));
}

// `wanted` is taken by value because the routine still needs it after the wait.
Routine EditCommunityMapsListController::Load(MapList wanted) {
    co_await wanted;
    loading->SetActive(false);
    const auto answer = wanted.Maps();
    // Without an answer the list is emptied, which leaves one's own page with just the tile "New
    // map".
    maps = answer ? *answer : std::vector<wsMapInfo>();
    if (!isCommunity)
        SortByAge(maps);
    // A problem may come together with maps, so this is asked whether or not there was an answer.
    if (const std::optional<ServiceProblem> problem = wanted.MissingAnswer()) {
        // One's own lie on this computer, and can be edited without it.
        notice->SetText(isCommunity ? problem->TextForMenu() : problem->Text());
        notice->object.SetActive(true);
    }
    ShowMaps();
}

// ---- What is seen

void EditCommunityMapsListController::ShowMaps() {
    // Three maps of one's own make four tiles; three maps of others make three.
    list->Fill(static_cast<int>(maps.size()) + FirstMap(),
               [this](SceneObject& tile, int record) { ShowTile(tile, record); });
    ShowChosen();
}

void EditCommunityMapsListController::ShowTile(SceneObject& tile, int record) {
    const bool isNew = record < FirstMap();
    tile.FindChild("Plus")->SetActive(isNew);
    tile.FindChild("Mode")->SetActive(!isNew);
    const Ref<SceneObject> isPublic = tile.FindChild("Public");
    isPublic->SetActive(false);
    if (isNew) {
        tile.SetName("New map");
        tile.Get<Text>()->SetText(LocalizationManager::GetText("New map"));
        tile.Get<Picture>()->SetEnabled(false);
        for (const char* part : {"No picture", "Award"})
            tile.FindChild(part)->SetActive(false);
        return;
    }
    const wsMapInfo& map = maps.at(std::size_t(record - FirstMap()));
    ShowMapTile(tile, map, *object.Get<MapPictures>());
    isPublic->SetActive(!isCommunity && map.isPublic);
    // A tile that shows the sign "Public" gives up its award for it.
    if (isPublic->IsActive())
        tile.FindChild("Award")->SetActive(false);
    // This overrides what was set above: a damaged map shows no mode.
    tile.FindChild("Mode")->SetActive(!map.isDamaged);
}

void EditCommunityMapsListController::ShowChosen() {
    const wsMapInfo* map = Chosen();
    // `Chosen` points into `maps`, so the difference of the pointers is its index. With no map,
    // one's own list gets 0, the tile "New map", and the other gets -1, no tile at all.
    list->Choose(map ? static_cast<int>(map - maps.data()) + FirstMap() : FirstMap() - 1);
    newMap->SetActive(!map && !isCommunity);
    chosenMap->SetActive(bool(map));
    if (!map)
        return;
    title->SetPlainText(TitleOnPage(*map));
    // A damaged map can be neither opened nor cloned. The button for deleting is left as it is, so
    // one can still get rid of it.
    for (const Ref<Button>& button : {editBtn, cloneBtn})
        button->SetUsable(!map->isDamaged);
    mode->object.SetActive(!map->isDamaged);
    mode->SetIcon(SignOfMode(*map));
    mode->SetText(ModeOnPage(*map));
    author->object.SetActive(isCommunity && !map->UserName.empty());
    author->SetPlainText(map->UserName);
    description->SetPlainText(DescriptionOnPage(*map));
    ShowPicture();
}

void EditCommunityMapsListController::ShowPicture() {
    ShowMapPicture(*picture, Thumbnail());
}

// The pointer leads into `maps` and holds until the next answer replaces them. The id is shared by
// both kinds of page, so it may belong to a map that is not here: the list of others then falls
// back to its first map, one's own to "New map".
const wsMapInfo* EditCommunityMapsListController::Chosen() const {
    const auto map = std::ranges::find(maps, *chosen, &wsMapInfo::MapId);
    if (map != maps.end())
        return &*map;
    return isCommunity && !maps.empty() ? &maps.front() : nullptr;
}

// There has to be a chosen map, as `Chosen` is not checked here.
std::shared_ptr<const Image> EditCommunityMapsListController::Thumbnail() const {
    return object.Get<MapPictures>()->Find(Chosen()->MapId);
}

void EditCommunityMapsListController::Clone() {
    // The dialog begins with the mode that the map has now. The copy is made only when the player
    // has answered.
    CloneDialog::Ask(TitleOnPage(*Chosen()), ValueOf<GameType>(Chosen()->MapType),
                     [this](GameType mode) { OpenCopy(mode); });
}

void EditCommunityMapsListController::OpenCopy(std::optional<GameType> mode) {
    // It was deleted while the player chose a mode.
    if (!Chosen())
        return;
    // `mode` is set only when cloning; an import keeps the mode of the map. If `MapActions` is
    // still busy, it drops the request and nothing below happens.
    MapActions::instance->Copy(*Chosen(), Thumbnail(), [this, mode](const std::string& uid) {
        // By now the copy exists. If its conversion fails, the player is told so, and the copy is
        // still chosen and listed.
        try {
            if (mode)
                ConvertOwnMap(uid, *mode);
        } catch (const std::exception&) {
            MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"),
                                                      LocalizationManager::GetText("MapNotSaved"));
        }
        // This has to come before the list is shown again, here or in the other tab, since that is
        // when the id is looked up.
        Choose(uid);
        if (isCommunity)
            MainMenuController::instance->OpenTab(MainMenuController::Section::Editor, "My maps");
        else
            SearchForMaps();
    });
}
