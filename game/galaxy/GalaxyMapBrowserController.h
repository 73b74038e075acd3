#pragma once

#include <string>
#include <vector>

#include "engine/panels/Bar.h"
#include "engine/panels/List.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"
#include "game/galaxy/GalaxyProgressAnimatorUI.h"

class AssistantController;
class CreateCoopGalaxyConquest;
class GalaxyBoard;
class GalaxyEndedPanel;
class GalaxyRewardsUIController;
class LocalizationUIText;

/// The page of the galaxy: how the war stands, above the board and beside it. It follows the service while it
/// is seen, and gives way to the page of a planet.
class GalaxyMapBrowserController : public Component {
public:
    static void Describe(ClassOf<GalaxyMapBrowserController>& it);

    // ---- Set by the template

    Ref<GalaxyBoard> board;
    Ref<CreateCoopGalaxyConquest> planetPage;
    /// All that is seen while no planet is chosen.
    Ref<SceneObject> galaxyDashboard;
    /// The share of the galaxy's missions that the player has won.
    Ref<Text> progress;
    Ref<Text> day, keltarPlanets, contestedPlanets, bugPlanets, bugsKilled, keltarsLost;
    /// The player's influence, and what the campaign's reward takes.
    Ref<Text> contributionTotal;
    Ref<Bar> contribution;
    /// The planets that both sides fight for.
    Ref<List> contestedPanelList;
    int limitContestPlanets = 4;
    /// Leads to the attack that ends first, or else to where the player's next win counts most.
    Ref<Button> nextGoal;
    Ref<Text> goalName, attackCounter;
    /// Says what this is about, in the place of the losses, until the player has won something for it. At
    /// first visits it does so in any case, and the assistant says more.
    Ref<LocalizationUIText> introduction;
    Ref<SceneObject> losses;
    Ref<SceneObject> connectionErrorPanel;
    /// In the place of the planets that are fought for, once the campaign is over.
    Ref<GalaxyEndedPanel> galaxyEndedPanel;
    struct RewardImage {
        /// The achievement that a campaign brings.
        int achievementId = 0;
        PictureAsset picture;

        static void Describe(ClassOf<RewardImage>& it);
    };
    std::vector<RewardImage> rewardImages;
    Ref<Picture> reward;
    /// For three won missions.
    Ref<GalaxyRewardsUIController> galaxyRewardCompleted;

    /// The lobby has none.
    Ref<AssistantController> assistant;
    /// What it says to who sees the war for the first time, and to who comes back having freed all planets of
    /// the campaign: here, most of them are lost again.
    Sound welcome, swarmIsBack;

    void SelectPlanet(int planetId);
    void BackToGalaxy();

private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    void OnFrame() override;

    Routine Follow();
    void SetupGalaxy();
    /// With the key of a text, until the player leaves for a match.
    void Greet(const std::string& words, const Sound& voice);
    void ShowDashboard();
    static const GalaxyPlanet* NextGoal();
    void ShowNextGoal();
    int PointedPlanet() const;

    /// Beside the board: the one in which the player fights, also once the board shows the next.
    static const GalaxyConfiguration& PlayersCampaign();
    void ShowReward();
    void ShowContested();

    GalaxyProgressAnimatorUI changes;
    /// What has changed since the last visit is still to be shown.
    bool firstTime = true;
    bool isGreeted = false;
    std::vector<GalaxyPlanet> contested;
    int lit = -1;
};
