#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/panels/Picture.h"
#include "engine/panels/Plate.h"
#include "engine/panels/Text.h"
#include "engine/rooms/RoomData.h"
#include "engine/text/Date.h"

struct GalaxyBattle;

/// What one row of a list of sessions stands for, and shows. What pressing it does is up to
/// `CoreCustomServerButtonController`. Pictures of players' maps come from the `MapPictures` of its page.
class SessionRow : public Component {
public:
    static void Describe(ClassOf<SessionRow>& it);

    // Each fills a new row, or one after `ResetButton`.
    void SetInfo(const ListedRoom& room);
    /// Somebody looks for an opponent.
    void SetRequestsInfo(const std::string& user, const std::string& mapName, const std::string& id);
    /// A galaxy battle that nobody plays yet.
    void SetGalaxyBattleInfo(const GalaxyBattle& battle);
    /// Adds what the battle pays, and its countdown, at the end of which the row goes.
    void SetGalaxyBattleStatus(const GalaxyBattle& battle);
    void ResetButton();

    // Set by the template.
    Ref<Text> Title, PlanetName, Description, Players, GameMode, GameState, Difficulty;
    Ref<Text> txtCustomMap, attackCounter, attackReward;
    Ref<Picture> mapImage;
    Ref<SceneObject> padLock, bugAttackIcon;
    Ref<Plate> background;
    /// For battles and for all other rows; none is the theme's.
    Tint bugBackgroundColor, gameBackgroundColor;

    // What it stands for.
    std::optional<ListedRoom> thisRoom;
    bool isRequest = false;
    std::string requestId;
    /// Only where nobody plays it yet.
    std::shared_ptr<const GalaxyBattle> galaxyBattle;
    bool hasCountDown = false;
    Date endTime;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void ShowUnplayed(const std::string& mode, const std::string& difficulty);
    void ShowMap(const std::string& level, const std::string& uid);
    void ShowPictureOf(const std::string& uid);
    void ShowPlace(const std::string& map, const std::string& planet);
    void ShowTimeLeft();

    float clockCounter = 1;
    /// The players' map whose picture it shows, or awaits.
    std::string pictured;
};
