#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/data/Image.h"
#include "engine/panels/List.h"
#include "engine/panels/Picture.h"
#include "engine/time/Routine.h"
#include "game/foundation/settings/GameModes.h"
#include "game/online/maps/MapList.h"

/// The maps in the launcher of the editor: one's own, to edit, clone or delete; or those of others that may
/// be imported, which is to copy them. It is the root of the template "Maps to edit", a whole page of the
/// menu. The launcher takes that as its base, and puts its controls for a new map into "Right/New map", which
/// is seen while the tile of that name is chosen:
///
///     {
///         "template": "Maps to edit",
///         "change": { "Right/New map": { "children": [{ "name": "Create", "template": "Menu main action" }]
///         } }
///     }
///
/// "Free maps" is the tab beside it.
class EditCommunityMapsListController : public Component {
public:
    static void Describe(ClassOf<EditCommunityMapsListController>& it);

    // ---- Set by the template

    /// Those of others.
    bool isCommunity = false;
    Ref<List> list;
    Ref<SceneObject> loading;
    /// Below the list: why the web service has added nothing to it.
    Ref<Text> notice;
    /// On the right, one of them at a time.
    Ref<SceneObject> newMap, chosenMap;
    Ref<Picture> picture;
    Ref<Text> title, mode, author, description;
    /// Imports those of others.
    Ref<Button> editBtn;
    Ref<Button> cloneBtn, deleteBtn;

    /// Asks anew.
    void SearchForMaps();
    /// The next time that the list is shown, this map is the chosen one; with an empty id, it is a new one.
    static void Choose(const std::string& uid) { *chosen = uid; }

private:
    void OnCreated() override;
    void OnEnabled() override { SearchForMaps(); }

    Routine Load(MapList wanted);
    void ShowMaps();
    void ShowTile(SceneObject& tile, int record);
    void ShowChosen();
    void ShowPicture();
    void Clone();
    void OpenCopy(std::optional<GameType> mode = {});

    /// In the list, "New map" comes before one's own.
    int FirstMap() const { return isCommunity ? 0 : 1; }
    /// A null pointer for a new one.
    const wsMapInfo* Chosen() const;
    std::shared_ptr<const Image> Thumbnail() const;

    /// Also for who comes back from the editor.
    static inline PerGame<std::string> chosen;

    std::vector<wsMapInfo> maps;
    RoutineHandle asking;
};
