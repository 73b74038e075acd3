#pragma once

#include <functional>
#include <vector>

#include "engine/PerGame.h"
#include "engine/panels/Text.h"
#include "engine/rooms/RoomData.h"

class CoreCustomServerButtonController;

/// The list of sessions in the menu. Players who wait for an opponent come first, then rooms: those that play
/// a galaxy battle, then those that wait for players, the newest on top. Battles that nobody plays yet
/// follow. It follows the service as long as it is shown.
class RoomBrowser : public Component {
public:
    static void Describe(ClassOf<RoomBrowser>& it);

    static inline Instance<RoomBrowser> instance;

    /// Lists anew, from the first page on.
    void ShowGames();
    /// Lists anew in the next frame, and stays on its page. While a row waits for the player's answer or for
    /// a map, the list stands still.
    void Refresh() { isOutdated = true; }
    /// Nothing happens beyond the first and the last.
    void ChangeCurrentPage(int increase);
    int PageCount() const;

    // Set by the template.
    /// The rows go into one of them, by what the launcher looks for.
    Ref<SceneObject> RoomsContainer, PVPRoomsContainer, EditorRoomsContainer;
    Ref<SceneObject> PrefabRoomRow;
    /// Stands below the rows while no room is listed.
    Ref<SceneObject> PrefabNoRoom;
    /// Otherwise all rows are shown at once.
    bool usePaginationSystem = true;
    int gamesPerPage = 4;
    /// To try a layout: so many more copies of the room at `cloneRowIndex`.
    int dummyRows = 0;
    int cloneRowIndex = 0;
    // These may be missing.
    Ref<Text> pageNumber;
    /// Shown while there are several pages.
    Ref<SceneObject> pageButtons;
    /// Shown in place of the rows.
    Ref<SceneObject> LoadingMultiplayer, NoConnectionMultiplayer;
    /// Instead of the last, while the player has yet to type where the server is.
    Ref<SceneObject> noAddress;
    /// The same, while the server has another version of the game.
    Ref<SceneObject> otherVersion;
    /// Shown below the rows while there are rooms of other versions.
    Ref<SceneObject> otherRooms;

    int currentPage = 0;

private:
    /// Writes a room, a galaxy battle, a room that plays one, or a player who waits for an opponent into a
    /// row.
    using Entry = std::function<void(CoreCustomServerButtonController& row)>;

    void OnCreated() override { instance = *this; }
    void OnEnabled() override { Refresh(); }
    void OnFrame() override;

    Ref<SceneObject> Container() const;
    std::vector<ListedRoom> Rooms() const;
    void List();
    void SetGamesPage();
    CoreCustomServerButtonController& RowAt(std::size_t place);
    void ShowPlaceholder(bool isShown);

    std::vector<Entry> entries;
    /// Made when a page needs more, and used again.
    std::vector<Ref<CoreCustomServerButtonController>> gamesRows;
    Ref<SceneObject> placeholder;
    bool isOutdated = true;
    bool hasList = false;
};
