/*
 * Turns the service's rooms, galaxy battles and requests into one list and shows a page of it.
 * List gathers entries, each a function that fills a row, and SetGamesPage runs those of the
 * current page on rows that it uses again and again. List draws nothing, so SetGamesPage has to
 * follow it. Each frame repeats both when the lobby is entered or left, or when the list is
 * outdated and no row is waiting; turning a page only draws.
 */
#include "game/multiplayer/sessions/RoomBrowser.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/multiplayer/sessions/CoreCustomServerButtonController.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/ListedSession.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/opponents/RequestListManager.h"

namespace {

// Used to sort the list: rooms that are full or have begun go behind those that can still be
// joined before the start.
bool IsWaitingForPlayers(const ListedRoom& room) {
    const ListedSession session(room);
    return !session.isFull && session.state == NameOf(GameState::WaitingToStart);
}

void Show(const Ref<SceneObject>& part, bool isShown) {
    if (part)
        part->SetActive(isShown);
}

}  // namespace

void RoomBrowser::Describe(ClassOf<RoomBrowser>& it) {
    it.Field("RoomsContainer", &RoomBrowser::RoomsContainer);
    it.Field("PVPRoomsContainer", &RoomBrowser::PVPRoomsContainer);
    it.Field("EditorRoomsContainer", &RoomBrowser::EditorRoomsContainer);
    it.Field("PrefabRoomRow", &RoomBrowser::PrefabRoomRow);
    it.Field("PrefabNoRoom", &RoomBrowser::PrefabNoRoom);
    it.Field("usePaginationSystem", &RoomBrowser::usePaginationSystem);
    it.Field("gamesPerPage", &RoomBrowser::gamesPerPage);
    it.Field("dummyRows", &RoomBrowser::dummyRows);
    it.Field("cloneRowIndex", &RoomBrowser::cloneRowIndex);
    it.Field("pageNumber", &RoomBrowser::pageNumber);
    it.Field("pageButtons", &RoomBrowser::pageButtons);
    it.Field("LoadingMultiplayer", &RoomBrowser::LoadingMultiplayer);
    it.Field("NoConnectionMultiplayer", &RoomBrowser::NoConnectionMultiplayer);
    it.Field("noAddress", &RoomBrowser::noAddress);
    it.Field("otherVersion", &RoomBrowser::otherVersion);
    it.Field("otherRooms", &RoomBrowser::otherRooms);
    it.Method("ChangeCurrentPage", &RoomBrowser::ChangeCurrentPage);
}

void RoomBrowser::OnFrame() {
    const bool isReached = network->Client().IsConnecting() || network->Client().IsOnline();
    const bool isListed = CorePhotonLauncher::instance->isInLobby;
    Show(LoadingMultiplayer, isReached && !isListed);
    // A notice that the template lacks counts as not needed, so NoConnectionMultiplayer stands in
    // for it. Of the three notices for a service that isn't reached, at most one applies: a
    // missing address goes before another version, and that before a missing connection.
    const bool lacksAddress = noAddress && !ServerChoice::Address();
    Show(noAddress, !isReached && lacksAddress);
    const bool isRefused = otherVersion && !lacksAddress && *CorePhotonLauncher::isOtherVersion;
    Show(otherVersion, !isReached && isRefused);
    Show(NoConnectionMultiplayer, !isReached && !lacksAddress && !isRefused);
    Show(otherRooms, isListed && network->Client().RoomsElsewhere() > 0);
    // Filling the rows anew would reset the one that waits and could give it another room, so an
    // outdated list stays for that long. Entering or leaving the lobby doesn't wait for it.
    const bool isHeld =
        std::ranges::any_of(gamesRows, [](const auto& row) { return row && row->IsWaiting(); });
    if (isListed == hasList && (!isOutdated || isHeld))
        return;
    List();
    SetGamesPage();
}

void RoomBrowser::ShowGames() {
    // Goes back to the first page, while a renewal in OnFrame stays on the current one.
    currentPage = 0;
    List();
    SetGamesPage();
}

void RoomBrowser::ChangeCurrentPage(int increase) {
    if (currentPage + increase < 0 || currentPage + increase >= PageCount())
        return;
    currentPage += increase;
    SetGamesPage();
}

int RoomBrowser::PageCount() const {
    if (!usePaginationSystem || entries.empty())
        return 1;
    // Rounds up: with 10 a page, 20 entries give 19 / 10 + 1 = 2 pages and 21 give 3. An empty
    // list has one page too, so currentPage always has a valid value.
    return (static_cast<int>(entries.size()) - 1) / std::max(gamesPerPage, 1) + 1;
}

// Null when the launcher is in none of the three modes. List then leaves entries empty, so no row
// is ever created without a parent.
Ref<SceneObject> RoomBrowser::Container() const {
    const CorePhotonLauncher& launcher = *CorePhotonLauncher::instance;
    if (launcher.isCoop)
        return RoomsContainer;
    if (launcher.isPVP)
        return PVPRoomsContainer;
    return launcher.isEditor ? EditorRoomsContainer : nullptr;
}

std::vector<ListedRoom> RoomBrowser::Rooms() const {
    std::vector<ListedRoom> rooms = network->Client().Rooms();
    // Repeats one room to fill the list: 2 rooms with dummyRows = 3 and cloneRowIndex = 0 make 5
    // rows. An index beyond the list adds nothing.
    if (dummyRows > 0 && cloneRowIndex >= 0 && cloneRowIndex < std::ssize(rooms))
        rooms.insert(rooms.end(), dummyRows, ListedRoom(rooms[cloneRowIndex]));
    return rooms;
}

void RoomBrowser::List() {
    const CorePhotonLauncher& launcher = *CorePhotonLauncher::instance;
    // Both flags are set before the early return, or OnFrame would list again in every frame
    // without a lobby or container.
    isOutdated = false;
    hasList = launcher.isInLobby;
    entries.clear();
    if (!hasList || !Container())
        return;

    // Container has returned something by now, so neither of the two modes means the editor.
    const bool wantsEditors = !launcher.isCoop && !launcher.isPVP;
    const Ref<GalaxyBattlesController> feed = GalaxyBattlesController::instance;
    std::vector<Entry> battleRooms, others;
    std::vector<GalaxyBattle> played;
    // A friend's has just been opened, and waits. The service lists the oldest first.
    std::vector<ListedRoom> rooms = Rooms();
    std::ranges::reverse(rooms);
    // Stable, so that the newest stay first in both groups. If A and C wait and B has begun, A, B,
    // C is first reversed to C, B, A and then becomes C, A, B.
    std::ranges::stable_partition(rooms, IsWaitingForPlayers);
    for (const ListedRoom& room : rooms) {
        const ListedSession session(room);
        const GalaxyBattle* battle =
            feed ? feed->FindBattle(session.level, session.difficulty, session.mapUID) : nullptr;
        // The editor lists only rooms on its own level. A room for a battle that is not under way
        // is left out in every mode.
        if ((wantsEditors && session.level != EditorLevel) || (battle && !battle->IsUnderWay()))
            continue;
        if (!battle) {
            // The entries hold copies, since they run again when a page is turned, long after
            // rooms is gone and perhaps after the feed has changed.
            others.push_back([room](auto& row) { row.SetInfo(room); });
            continue;
        }
        played.push_back(*battle);
        battleRooms.push_back([room, battle = *battle](auto& row) {
            row.SetInfo(room);
            row.SetGalaxyBattleStatus(battle);
        });
    }

    // A battle with a listed room is already shown by that room, so it gets no row of its own.
    if (feed && !wantsEditors)
        for (const GalaxyBattle& battle : feed->galaxyBattles.ActiveBattles)
            if (battle.IsUnderWay() && !Contains(played, battle))
                entries.push_back([battle](auto& row) { row.SetGalaxyBattleInfo(battle); });
    // Battles that nobody plays yet come behind the rooms that have players.
    entries.insert(entries.begin(), others.begin(), others.end());
    // Each group goes in at the front, so the last one added comes first: requests, rooms with a
    // battle, other rooms, then battles without a room. The requests themselves end up in reverse
    // order.
    entries.insert(entries.begin(), battleRooms.begin(), battleRooms.end());
    if (RequestListManager::instance)
        for (const auto& request : RequestListManager::instance->requestsData)
            entries.insert(entries.begin(), [request](auto& row) {
                row.SetRequestsInfo(request.username, request.mapname, request.id);
            });
}

void RoomBrowser::SetGamesPage() {
    const int pages = PageCount();
    // The list may have become shorter: with 10 a page, whoever is on the third page when 15
    // entries remain goes to the second. It also keeps first within entries, or the unsigned
    // subtraction below would wrap around.
    currentPage = std::min(currentPage, pages - 1);
    if (pageNumber)
        pageNumber->SetText(pages > 1 ? std::to_string(currentPage + 1) + "/" + std::to_string(pages) : "");
    Show(pageButtons, pages > 1);

    const std::size_t perPage = usePaginationSystem ? std::max(gamesPerPage, 1) : entries.size();
    const std::size_t first = perPage * currentPage;
    // The last page may be partly filled: of 23 entries, the third page starts at 20 and shows 3.
    const std::size_t count = std::min(perPage, entries.size() - first);
    // Rows that were destroyed with their scene must go before RowAt counts on the places.
    std::erase_if(gamesRows, [](const auto& row) { return !row; });
    for (std::size_t place = 0; place < count; ++place) {
        CoreCustomServerButtonController& row = RowAt(place);
        // The row may still show another entry, and a filler sets only what belongs to its own
        // kind.
        row.ResetButton();
        entries[first + place](row);
    }
    // Spare rows are hidden and kept for a fuller page.
    for (std::size_t place = count; place < gamesRows.size(); ++place)
        gamesRows[place]->object.SetActive(false);
    // Rooms that List has left out keep the placeholder away too, since the service's own list
    // must be empty as well.
    ShowPlaceholder(hasList && Container() && network->Client().Rooms().empty() && count == 0);
}

CoreCustomServerButtonController& RoomBrowser::RowAt(std::size_t place) {
    // Creates at most one row, so places must be asked for in order from 0, as SetGamesPage does.
    if (place == gamesRows.size())
        gamesRows.push_back(
            Create(*PrefabRoomRow, {.parent = Container()})->Get<CoreCustomServerButtonController>());
    SceneObject& row = gamesRows[place]->object;
    // The row may have been made for another mode, whose container is a different one.
    if (row.Parent() != Container())
        row.SetParent(Container(), SceneObject::Keep::Local);
    row.SetActive(true);
    return *gamesRows[place];
}

void RoomBrowser::ShowPlaceholder(bool isShown) {
    // The old one goes even if one is still wanted, since the container may have changed; so there
    // are never two.
    if (placeholder)
        placeholder->Destroy();
    if (isShown && PrefabNoRoom)
        placeholder = Create(*PrefabNoRoom, {.parent = Container()});
}
