#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/time/Routine.h"
#include "game/galaxy/GalaxyBattle.h"

/// Holds the attacks on planets that players can fight off for a reward; in the menu and in the lobby it
/// keeps asking for new ones. It sits on the settings' object.
class GalaxyBattlesController : public Component {
public:
    static void Describe(ClassOf<GalaxyBattlesController>&) {}

    static inline Instance<GalaxyBattlesController> instance;

    struct GalaxyBattles {
        std::vector<GalaxyBattle> ActiveBattles;
    };
    GalaxyBattles galaxyBattles;
    /// Off during matches.
    bool autoRefreshBattles = true;

    /// Asks the service for the list.
    void Refresh();

    /// The one that is under way on a planet, or a null pointer.
    const GalaxyBattle* AttackOn(int planetId) const;
    const GalaxyBattle* FirstToEnd() const;

    /// The battle that a match was, or a null pointer. Levels go by their scene, players' maps by their id.
    const GalaxyBattle* FindBattle(const std::string& sceneName, const std::string& difficulty,
                                   const std::string& mapID) const;
    /// What the player gets for repelling it: nothing the second time.
    static PlayerReward RewardOf(const GalaxyBattle& battle);
    /// Pays the player, once, if the match that was won is one of the battles. The result is what the player
    /// has got.
    PlayerReward GetBattleReward(const std::string& sceneName, const std::string& difficulty,
                                 const std::string& mapID);

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void RefreshInMenu();
    Routine GetGalaxyBattles();

    RoutineHandle asking;
};
