#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/text/Date.h"
#include "engine/time/Routine.h"

/// Holds the attacks on planets that players can fight off for a reward; in the menu it keeps asking for new
/// ones. It sits on the settings' object.
class GalaxyBattlesController : public Component {
public:
    static void Describe(ClassOf<GalaxyBattlesController>&) {}

    static inline Instance<GalaxyBattlesController> instance;

    struct GalaxyBattle {
        std::string id;
        std::string mapId, sceneName, difficulty;
        /// "Tech", "Exp" or "Minerals".
        std::string rewardType;
        int rewardValue = 0;
        /// The key of a text.
        std::string name;
        int planetId = 0;
        /// Its level comes with the game.
        bool official = false;
        std::string mapTitle, gameMode;
        /// As `Date::Read` takes it.
        std::string ends;
        bool active = false;

        static void Describe(ClassOf<GalaxyBattle>& it);
    };
    struct GalaxyBattles {
        std::vector<GalaxyBattle> ActiveBattles;
    };
    GalaxyBattles galaxyBattles;
    /// Off during matches.
    bool autoRefreshBattles = true;

    /// Asks the service for the list.
    void Refresh();

    /// The place in the list of the first battle on this map, or -1.
    int IsGalaxyBattle(const std::string& mapName, const std::string& mapUID) const;
    /// Long ago when the battle's `ends` is no date.
    Date EndOf(int index) const;
    bool IsOver(int index) const { return EndOf(index) < Date::Now(); }

    /// The battle that a match was, or a null pointer. Levels go by their scene, players' maps by their id.
    const GalaxyBattle* FindBattle(const std::string& sceneName, const std::string& difficulty,
                                   const std::string& mapID) const;
    /// To this player.
    static bool IsPaid(const GalaxyBattle& battle);
    /// Pays the player, once, if the match that was won is one of the battles.
    void GetBattleReward(const std::string& sceneName, const std::string& difficulty,
                         const std::string& mapID);

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void RefreshInMenu();
    Routine GetGalaxyBattles();

    RoutineHandle asking;
};
