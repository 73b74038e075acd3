#pragma once

#include <map>

#include "game/bots/BotInfo.h"
#include "game/match/FoundMinerals.h"
#include "game/match/MatchRoster.h"
#include "game/match/MatchStats.h"

class ZelvorActor;

/// Kills, deaths and points. The master alone counts kills and all of bots, so that two at once lose none. A
/// part of `GameControllerBase`.
class MatchScores : public MatchRoster {
public:
    static void Describe(ClassOf<MatchScores>& it);

    using StatsClass = MatchStats;
    MatchStats Stats;
    FoundMinerals found;

    /// For the one peer that handles the death of a player or bot. Only another player or bot gets something
    /// for it.
    void AddPlayerAvatarKill(const ZelvorCharacter& fallen);
    /// For a unit's death, which every peer sees; only the master's word counts. The killer is a player's
    /// number, or the view of a bot's character. In a team deathmatch it earns points, but is no kill: those
    /// of players and bots decide.
    void AddPlayerKill(int id, int points, bool isBot);
    /// The same for a structure of the other side, which earns points, but is no kill.
    void AddDestruction(const ZelvorActor& structure);
    /// This player has died.
    void AddPlayerDeath();
    /// As the master, for "Bot2".
    void AddBotDeath(const std::string& botName);

    /// In the order of their numbers.
    static std::vector<BotInfo::BotData> GetAllBotsData();
    /// Kills, army, minerals and technology together. What is missing or makes no sense counts 0.
    static float TotalScoreOf(const RoomPlayer& player);
    /// Where players fight each other, the number by which a side wins or loses, and which all of them see:
    /// what its gates have earned in Supremacy, kills in a team deathmatch, and in Capture the flag what is
    /// left of its gate, in percent. Where each is on their own, the score.
    static double PointsOf(int side);
    /// In the place of a winning team: the points will decide, or have, and nobody leads.
    static constexpr int Undecided = -1, Draw = -2;
    /// Who would win now. Where gates are equal, lives count, and who is left alone always leads.
    static int LeadingTeam();

private:
    void CreditAvatarKill(int playerId, int points);
    static void Credit(int id, int points, bool isBot, int kills);
    Routine CreditFall(int fallen, int playerId, int points);

    /// The game time of the death that each player has reported last.
    std::map<int, double> reportedDeaths;
};
