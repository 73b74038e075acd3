#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/rooms/RoomData.h"

class ZelvorCharacter;

/// Who takes part in a match, on which side, and where the sides start. The records are properties of the
/// players and, for bots, of the room. A part of `GameControllerBase`.
class MatchRoster : public Component {
public:
    static void Describe(ClassOf<MatchRoster>& it);

    /// Set by the scene, or by the stage.
    std::vector<Ref<SceneObject>> playerSpawnLocationsA, playerSpawnLocationsB;
    const std::vector<Ref<SceneObject>>& SpawnPointsOf(int team) const {
        return team == 0 ? playerSpawnLocationsA : playerSpawnLocationsB;
    }

    // ---- For the master, when an avatar has come

    /// Gives the player a team, a colour and empty scores.
    void SetNewPlayerConfig(const RoomPlayer& player) const;
    /// The same, and a name and looks. `botIndex` counts players and bots together, from 1.
    void SetNewBotConfig(int botIndex, const ZelvorCharacter& botCharacter);

    /// On all peers the characters take the teams of their players.
    void RefreshPlayersTeamsBase();

    /// The number of the newest bot; 0 without any.
    static int BotCount();

private:
    void RefreshPlayersTeams();
    void SetBotZelvorCharacterNetworked(const std::string& name, int team, int viewId, int botId);

    static std::string DrawBotName();
};
