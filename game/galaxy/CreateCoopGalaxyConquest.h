#pragma once

#include <string>
#include <vector>

#include "engine/panels/Bar.h"
#include "engine/panels/List.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Switch.h"
#include "engine/time/Routine.h"
#include "game/galaxy/GalaxyMissionInfo.h"

class DifficultyChoice;
class GalaxyBoard;
class LeaderBoardUIController;
class MapPictures;

/// The page of a planet: its missions, what they pay, how much of it is ours, and who fights there now. The
/// chosen mission begins alone or open to others, and in the lobby for all who are there.
class CreateCoopGalaxyConquest : public Component {
public:
    static void Describe(ClassOf<CreateCoopGalaxyConquest>& it);

    // ---- Set by the template: the planet

    Ref<Text> planetName, controlledBy;
    /// What it pays for all its missions.
    Ref<Text> planetReward;
    Ref<Bar> contestedBar;
    /// Stands in the place of the bar where wins don't move it, or says why nobody can fight there yet.
    Ref<Text> notice;
    Ref<List> missions;
    /// Shows players' maps in the place of the missions. It is there for who has won all but one of these.
    Ref<Button> extraMissionsTab;
    /// Leads to the mission that is attacked, and tells until when and what repelling it pays.
    Ref<Button> attackIndicator;
    Ref<Text> attackCounter, attackReward;
    /// Counts who fights here, and shows their games in the place of the missions.
    Ref<Button> keltarsIndicator;
    Ref<List> onlineGamesPanel;

    /// Marks the missions on the planet itself.
    Ref<GalaxyBoard> galaxyBoard;

    // ---- The mission

    Ref<Picture> picture;
    Ref<Text> mode, title, about;
    /// The best that anybody has made of it.
    Ref<LeaderBoardUIController> score;
    /// What a win adds to the player's influence. Hidden when that is nothing.
    Ref<Text> influence;
    Ref<DifficultyChoice> difficulty;
    /// None in the lobby, where others are already.
    Ref<Switch> allowOtherPlayers;
    Ref<Button> btnStartLevel;

    void SelectPlanet(int planetId);
    /// As the campaign and the battles are now. False when the planet is no longer there.
    bool Show();
    /// Only who fights here, and the time that is left to an attack.
    void ShowOnlineGames();
    void StartGame();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void ShowPlanetGames(bool areShown);
    void ShowExtraMissions(bool areShown);
    Routine GetExtraMissions(MapList wanted);
    void ShowPlanet(const GalaxyPlanet& planet);
    void ShowReward(const GalaxyPlanet& planet);
    void ShowCard(SceneObject& card, const GalaxyMissionInfo& info) const;
    void ShowMission();
    void ShowPicture(Picture& on, const GalaxyMission& mission, bool isLarge) const;
    void SelectMission(int index);
    Routine GetAndPlay(GalaxyMissionInfo wanted);

    int planetId = -1;
    std::vector<GalaxyMissionInfo> infos;
    int chosen = 0;
    /// In the place of the planet's own.
    bool showsExtraMissions = false;
    std::vector<GalaxyMissionInfo> extraMissions;
    RoutineHandle starting, asking;
};
