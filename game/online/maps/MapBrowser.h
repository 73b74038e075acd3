#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/panels/List.h"
#include "game/foundation/settings/GameModes.h"
#include "game/online/maps/MapList.h"
#include "game/online/maps/MapPictures.h"

class MapDetails;

/// Shows the lists of players' maps, one tab at a time, and which map is chosen.
class MapBrowser : public Component {
public:
    static void Describe(ClassOf<MapBrowser>& it);

    // ---- Set by the template

    struct Sign {
        MapList::Tab tab{};
        Ref<Button> button;

        static void Describe(ClassOf<Sign>& it);
    };
    std::vector<Sign> signs;
    /// Which modes are listed: those in which players stand together, or the others. The lit one of them
    /// opens and closes the filters.
    Ref<Button> together, versus;
    /// A button for each of those modes. Its maps are listed while it is lit.
    Ref<List> filters;
    /// Whose or which maps are listed. It stands beside the signs, which thus keep their places.
    Ref<Text> title;
    /// Its rows are buttons with a picture and a name; the signs of mode and award are their texts below.
    Ref<List> list;
    Ref<SceneObject> loading;
    /// In place of an empty list.
    Ref<Text> nothing;
    /// Above the list: why it has only what is on this device.
    Ref<Text> notice;
    /// In place of the list: why there is none.
    Ref<SceneObject> trouble;
    Ref<Text> troubleText;
    Ref<MapDetails> details;

    // ---- What its controls do

    void Open(MapList::Tab to);
    void OpenFavourites() { Open(MapList::Tab::Favourites); }
    void OpenAuthor(const std::string& name);
    /// The same list again.
    void Refresh();
    /// The chosen map is gone.
    void LeaveChosen();

    /// The next time that the page is opened, it begins with the newest maps, one of which is of this mode.
    static void BeginWithNewest(GameType mode);

    /// Of all that this player has made. Those of an author may be anybody's.
    bool ShowsOwnMaps() const { return authorName.empty() && *tab == MapList::Tab::Mine; }

private:
    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

    void SetKind(const MapList::Kind& to);
    void AskAnew();
    void SwitchFilter(GameType mode);
    Routine Load(MapList wanted);
    void ShowMaps();
    void ShowSigns();
    void ShowFilters();
    void Choose(int record);

    // Also for who comes back from a match.
    static inline PerGame<MapList::Tab> tab{MapList::Tab::Picks};
    static inline PerGame<MapList::Kind> kind{MapList::Coop};
    static inline PerGame<wsMapInfo> chosen;

    std::string authorName;
    /// As `filters` has them.
    std::vector<GameType> modes;
    std::set<GameType> hidden;
    /// All that the service has listed, and those of them that are shown.
    std::vector<wsMapInfo> found, shown;
    RoutineHandle asking;
};
