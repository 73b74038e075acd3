#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/rooms/RoomData.h"

class ZelvorCharacter;

/// Who takes part in a match, and on which side. The records are properties of the players and, for bots, of
/// the room. A part of `GameControllerBase`.
class MatchRoster : public Component {
public:
    static void Describe(ClassOf<MatchRoster>& it);

    /// Of players and bots. Those who have left read as none until the list is made anew.
    std::vector<Ref<ZelvorCharacter>> players;
    Event<> PlayersListUpdated;
    void UpdatePlayerList();
    void UpdatePlayerListDelayed(int seconds);

    /// Set by the menu: others may come into this mission, and until one does it is played alone.
    static inline PerGame<bool> isOpenMission{false};
    /// No bot takes part, and no other player has since the match began. Who only looked in before costs a
    /// mission nothing.
    bool soloPlay = false;

    /// This player's team, as the master has given it out.
    static int MyTeam();
    /// On all peers the characters take the teams of their players.
    void RefreshPlayersTeamsBase();
    /// The same on this peer alone. Where there are sides, their voices take the groups of these.
    void RefreshPlayersTeams();
    /// After a change of teams: all in-game menus hide their start button for a moment.
    void DisableStartButtonDelay();

    // ---- For the master, when an avatar has come

    /// Gives the player a team, a colour and empty scores.
    void SetNewPlayerConfig(const RoomPlayer& player);
    /// The same, and a name and looks. `botIndex` counts players and bots together, from 1.
    void SetNewBotConfig(int botIndex, const ZelvorCharacter& botCharacter);

    // ---- Bots. For others than the master these do nothing.

    /// The number of the newest bot; 0 without any.
    static int BotCount();
    /// For one more bot.
    static bool HasRoomForBot();
    /// One more, up to eight players and bots.
    void AddBot();
    /// One a second, until the room is full; offline until there are four.
    void AddBotDelayed();
    /// Removes the newest.
    void DestroyBot();
    /// Only when players and bots are more than the room holds.
    void DestroyBotWhenPlayerConnected();
    /// Names a bot's character and sets its team, for all who are here and who will come.
    void SetBotZelvorCharacter(const std::string& name, int team, const ZelvorCharacter& botCharacter,
                               int botId);

protected:
    void OnFirstFrame() override;
    /// As the match begins.
    void SeeWhoIsAlone();

private:
    void DisableStarButtonDelayNetworked();
    void ShowStartButton();
    /// Before the start all may change sides; after it, the master puts back who does.
    void HoldSide(int player);
    void SetBotZelvorCharacterNetworked(const std::string& name, int team, int viewId, int botId);
    void ShowNewBotConnectedNetworked(const std::string& name);

    void FillWithBots();
    Routine AddBotWithDelay();
    static std::string DrawBotName();

    /// By the players' numbers.
    std::map<int, int> sides;
};
