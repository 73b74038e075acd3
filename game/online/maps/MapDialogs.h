#pragma once

#include <functional>
#include <string>

#include "engine/PerGame.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Picture.h"
#include "game/online/maps/CommunityMapsUIController.h"

class LeaderBoardUIController;

/// What menus show over everything else about maps and their scores.
class MapDialogs : public Component {
public:
    static void Describe(ClassOf<MapDialogs>& it);

    static inline Instance<MapDialogs> instance;

    // ---- Set by the template

    Ref<Dialog> download, deletion, scores;
    Ref<Picture> picture;
    Ref<Text> share;
    Ref<Bar> progress;
    Ref<Button> confirm;
    Ref<LeaderBoardUIController> board;

    /// How far it has come, with a way to give up. A map that is here at once shows nothing.
    void ShowDownload(const MapDownload& map, const std::string& name,
                      const std::shared_ptr<const Image>& thumbnail);
    void AskToDelete(const std::string& name, bool isShared, std::function<void()> whenSure);
    void ShowScores(const std::string& leaderBoardId);

private:
    void OnCreated() override;
    Routine Follow(MapDownload map);

    std::function<void()> confirmed;
    RoutineHandle following;
};
