/*
 * Counts kills, deaths and points in properties, of the players and, for bots, of the room, and
 * tells from them which side leads. Word of a fallen character goes to the master, who believes
 * its own at once and checks that of guests in a routine. These kills, and those of units and
 * structures, end in Credit, which writes only on the master and only before the end. For the
 * result, players, remembered records and bots are gathered into one list of standings, on which
 * the points of a side and the leading team rest.
 */
#include "game/match/MatchScores.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/time/Routine.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/LeftAlone.h"
#include "game/match/Lives.h"
#include "game/match/MatchMemory.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/MatchMode.h"
#include "game/match/results/ScoreSheet.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/weapons/AskPlayer.h"

namespace {

/// Counters are properties, which may hold anything.
int CountedOn(std::optional<int> counter, int more) {
    // The sum is made in double, where two large ints can't overflow, and then brought back to
    // int. A missing counter begins at 0 and a negative addition is ignored: 5 and -3 stay 5.
    return Truncate(static_cast<double>(counter.value_or(0)) + std::max(more, 0));
}

void CreditPlayer(const RoomPlayer& player, int points, int kills) {
    network->Client().SetPlayerProperties(
        player.number, {PlayerKeys::Kills.Is(CountedOn(PlayerKeys::Kills.Of(player), kills)),
                        PlayerKeys::Score.Is(CountedOn(PlayerKeys::Score.Of(player), points))});
}

void CreditBot(int botId, int points, int kills) {
    network->Client().SetRoomProperties(
        {BotKeys::Kills.Is(botId, CountedOn(BotKeys::Kills.Of(botId), kills)),
         BotKeys::Score.Is(botId, CountedOn(BotKeys::Score.Of(botId), points))});
}

struct Standing {
    int team = 0;
    double kills = 0, score = 0;
};

std::vector<Standing> AllStandings() {
    std::vector<Standing> all;
    // Takes a whole RoomPlayer, so that a bare record, once wrapped in one, is read in the same
    // way. Without a team it counts for side 0.
    const auto add = [&](const RoomPlayer& player) {
        all.push_back({PlayerKeys::Team.Of(player).value_or(0),
                       static_cast<double>(ScoreSheet::Of(player).kills),
                       static_cast<double>(RoundToEven(MatchScores::TotalScoreOf(player)))});
    };
    for (const auto& [number, player] : network->Room().Players())
        add(player);
    // What somebody did for a side stays done.
    for (const ValueTable& record : MatchMemory::RecordsForSides())
        add({.properties = record});
    for (const BotInfo::BotData& bot : MatchScores::GetAllBotsData())
        all.push_back({bot.team, static_cast<double>(bot.kills), static_cast<double>(bot.score)});
    return all;
}

}  // namespace

void MatchScores::Describe(ClassOf<MatchScores>& it) {
    it.Inherits<MatchRoster>();
    // Any peer may send this, which is why the receiver looks at who has called.
    it.Remote("CreditAvatarKill", &MatchScores::CreditAvatarKill, From::Anyone);
}

void MatchScores::AddPlayerAvatarKill(const ZelvorCharacter& fallen) {
    // Who falls out of the level is their own killer.
    if (fallen.KilledById != fallen.id)
        Call(To::Master, &MatchScores::CreditAvatarKill, fallen.KilledById, fallen.killPoints);
}

void MatchScores::CreditAvatarKill(int playerId, int points) {
    // The id is that of a character. Credit wants it only for bots; for a player it gets the
    // number of the owner.
    const Ref<ZelvorCharacter> killer = ZelvorCharacter::Find(playerId);
    if (!killer || !AppSettings::instance->IsPlayingInVersusMode())
        return;
    const Sender caller = network->Caller();
    if (caller.isMaster)
        Credit(killer->isBot ? playerId : killer->ownerId, points, killer->isBot, 1);
    else
        Start(CreditFall(caller.player, playerId, points));
}

// A guest tells only of its own death, and once. Points become experience.
Routine MatchScores::CreditFall(int player, int playerId, int points) {
    constexpr double ShortestLife = 2;
    // The word of the death itself may be a moment behind.
    co_await Seconds(0.2f);
    // Both are looked up after the wait, as either may have gone meanwhile. The fallen one is
    // found by the caller's number, not by anything the message says.
    const Ref<ZelvorCharacter> killer = ZelvorCharacter::Find(playerId),
                               fallen = AskPlayer::CharacterOf(player);
    if (!killer || !fallen || !fallen->IsDead || killer == fallen)
        co_return;
    // The first report starts from -2, so that even a death at game time 0 passes: 0 - (-2) is not
    // less than 2.
    double& lastDeath = reportedDeaths.try_emplace(player, -ShortestLife).first->second;
    // The same death told twice has the same time, and the difference of 0 drops it. After a death
    // at 30, one at 31.5 is dropped too, and one at 32 counts.
    if (fallen->diedAt - lastDeath < ShortestLife)
        co_return;
    lastDeath = fallen->diedAt;
    // All characters are worth the same.
    Credit(killer->isBot ? playerId : killer->ownerId, std::min(points, killer->killPoints), killer->isBot,
           1);
}

void MatchScores::AddPlayerKill(int id, int points, bool isBot) {
    Credit(id, points, isBot, ModeNow().doKillsDecide ? 0 : 1);
}

void MatchScores::AddDestruction(const ZelvorActor& structure) {
    const Ref<ZelvorActor> by = ZelvorActor::Of(structure.LastHitBy);
    using enum ZelvorActor::ActorType;
    // Aliens earn nothing, and neither does whoever brings down a structure of their own side.
    if (structure.actorType != Structure || !by || by->actorType == Alien || by->teamId == structure.teamId)
        return;
    // A bot's character is credited by its own id. Anything else passes the credit to its owner:
    // the bot, if it has one, otherwise the player.
    if (const Ref<ZelvorCharacter> character = Cast<ZelvorCharacter>(*by); character && character->isBot)
        Credit(by->id, structure.killPoints, true, 0);
    else
        Credit(by->ownerBotId >= 0 ? by->ownerBotId : by->ownerId, structure.killPoints, false, 0);
}

void MatchScores::Credit(int id, int points, bool isBot, int kills) {
    if (!network->Room().IsMaster() || AppSettings::instance->gameState == GameState::GameEnded)
        return;
    // For a bot the search among players is skipped, as its character's id might equal a player's
    // number. An id that no player has is tried as a bot's character next; if that fails too,
    // nothing is written.
    if (const RoomPlayer* player = isBot ? nullptr : network->Room().FindPlayer(id))
        return CreditPlayer(*player, points, kills);
    if (const Ref<ZelvorCharacter> killer = ZelvorCharacter::Find(id); killer && killer->isBot)
        CreditBot(killer->BotID, points, kills);
}

void MatchScores::AddPlayerDeath() {
    const RoomPlayer& me = network->Room().Me();
    PlayerKeys::Deaths.Write(me, CountedOn(PlayerKeys::Deaths.Of(me), 1));
}

void MatchScores::AddBotDeath(const std::string& botName) {
    if (!network->Room().IsMaster())
        return;
    // Bots are numbered from 1, so the last number is included. The name is compared with one made
    // from the number, not with the published BotName.
    for (int botId = 1; botId <= BotCount(); ++botId)
        if (botName == "Bot" + std::to_string(botId))
            BotKeys::Deaths.Write(botId, CountedOn(BotKeys::Deaths.Of(botId), 1));
}

std::vector<BotInfo::BotData> MatchScores::GetAllBotsData() {
    std::vector<BotInfo::BotData> bots;
    // A bot whose properties are not there yet still gets its entry, with no name, zeros, team 0
    // and white.
    for (int botId = 1; botId <= BotCount(); ++botId) {
        const Vector3 colour = BotKeys::Color.Of(botId).value_or(Vector3::One);
        bots.push_back({.name = CleanName(BotKeys::BotName.Of(botId).value_or("")),
                        .kills = BotKeys::Kills.Of(botId).value_or(0),
                        .deaths = BotKeys::Deaths.Of(botId).value_or(0),
                        .team = BotKeys::Team.Of(botId).value_or(0),
                        .botIndex = botId,
                        .score = BotKeys::Score.Of(botId).value_or(0),
                        .color = {colour.x, colour.y, colour.z, 1}});
    }
    return bots;
}

float MatchScores::TotalScoreOf(const RoomPlayer& player) {
    return static_cast<float>(ScoreSheet::Of(player).Total());
}

double MatchScores::PointsOf(int side) {
    // The mode being played may have a number of its own; only when it gives none do gates, kills
    // or scores count.
    if (const auto points = MatchMode::played ? MatchMode::played->PointsOf(side) : std::nullopt)
        return *points;
    if (ModeNow().isForRivalGate) {
        // The lobby has no gates.
        const Ref<GameControllerCTF> gates = GameControllerBase::instance->object.Get<GameControllerCTF>();
        return gates ? gates->HealthOfGate(side) : 0;
    }
    double points = 0;
    for (const Standing& one : AllStandings())
        if (one.team == side)
            points += ModeNow().doKillsDecide ? one.kills : one.score;
    return points;
}

int MatchScores::LeadingTeam() {
    if (const std::optional<LeftAlone> alone = LeftAlone::Find())
        return alone->side;
    const bool doLivesCount = ModeNow().isForRivalGate;
    // Pairs compare by their first number and look at the second only when the first are equal, so
    // lives matter only between equal points.
    std::map<int, std::pair<double, int>> sides;
    // Members of one side write the same entry again with the same points. A side without any
    // standing gets no entry here.
    for (const Standing& one : AllStandings())
        sides[one.team] = {PointsOf(one.team), doLivesCount ? LivesOf(one.team) : 0};
    // Gates go on counting for who has taken them and gone.
    if (ModeNow().isForBases)
        for (const int side : {0, 1})
            if (const double points = PointsOf(side); points > 0)
                sides[side] = {points, 0};
    const auto best = std::ranges::max_element(sides, {}, &decltype(sides)::value_type::second);
    const auto isLevel = [&](const auto& side) { return side.second == best->second; };
    // With 40 points each, 3 lives beat 2. If points and lives are both equal, two sides match the
    // best one and the result is Draw.
    return std::ranges::count_if(sides, isLevel) > 1 ? Draw : best->first;
}
