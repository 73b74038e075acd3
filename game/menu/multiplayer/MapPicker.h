#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/panels/Button.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/online/LeaderBoardUIController.h"

/// Chooses the menu's level among those that support the chosen mode. In the lobby all players see what the
/// master chooses.
class MapPicker : public Component {
public:
    static void Describe(ClassOf<MapPicker>& it);

    Ref<Picture> picture;
    Ref<Text> title, about, players;
    /// The best that anybody has made of it.
    Ref<LeaderBoardUIController> score;
    /// A copy of the template for each level goes below `cards`.
    Ref<SceneObject> cardTemplate, cards;

    Event<> LevelChosen;

    /// After a change of mode: the level stays if it supports that, otherwise it is the first that does.
    void FilterMultiplayerMaps();

private:
    void OnFirstFrame() override;
    void OnEnabled() override;

    void SetMapSelected(const std::string& level);
    void Follow();
    void Show();
    /// The master has chosen a players' map, on another page.
    void ShowMap(const std::string& uid);

    std::string chosen;
    /// Its id, what its maker calls it, and the mode in which it will be played.
    std::array<std::string, 3> shownMap;
    /// Each is named after its level's scene.
    std::vector<Ref<Button>> mpLevelList;
};
