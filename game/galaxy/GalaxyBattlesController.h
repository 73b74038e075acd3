#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// Holds the attacks on planets that players can fight off for a reward. It sits on the settings' object.
class GalaxyBattlesController : public Component {
public:
    static void Describe(ClassOf<GalaxyBattlesController>&) {}

    static inline Instance<GalaxyBattlesController> instance;

    struct GalaxyBattle {
        std::string mapId, sceneName, difficulty;
        /// "Tech", "Exp" or "Minerals".
        std::string rewardType;
        int rewardValue = 0;
    };
    struct GalaxyBattles {
        std::vector<GalaxyBattle> ActiveBattles;
    };
    GalaxyBattles galaxyBattles;

    /// Pays the player if the match that was won is one of the battles.
    void GetBattleReward(const std::string& sceneName, const std::string& difficulty,
                         const std::string& mapID);

private:
    void OnCreated() override;
};
