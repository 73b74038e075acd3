/*
 * Gathers what boards show about players and bots into plain rows, read from the room's properties
 * at the moment of the call. OfRoom builds the list and Ranked sorts it; the rows are copies and
 * do not follow later changes. Properties that have not been written yet fall back to defaults, so
 * a row can be built for someone who has just come in.
 */
#include "game/command_ui/boards/PlayerRowData.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/ShortName.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

/// Any guest can write their number.
constexpr int MostListedBots = 8;

// A colour that is absent or not finite gives the default one. Others are clamped part by part:
// 1.5, 0.2, -1 becomes 1, 0.2, 0.
Colour RowColourOf(const std::optional<Vector3>& colour) {
    return colour && colour->IsFinite() ? Colour{Clamp01(colour->x), Clamp01(colour->y), Clamp01(colour->z)}
                                        : Colour{};
}

// One's own experience comes from the local settings, that of others from what they have written.
// A player without a CViewId counts as still joining.
PlayerRowData RowOfPlayer(const RoomPlayer& player) {
    const ScoreSheet sheet = ScoreSheet::Of(player);
    const bool isMe = player.number == network->Room().Me().number;
    return {.name = ShortName(player.nick),
            .playerID = player.number,
            .teamID = PlayerKeys::Team.Of(player).value_or(0),
            .experiencePoints =
                isMe ? AppSettings::instance->totalExpPoints : PlayerKeys::ExpPoints.Of(player).value_or(0),
            .colour = RowColourOf(PlayerKeys::Color.Of(player)),
            .isJoining = !PlayerKeys::CViewId.Of(player),
            .sheet = sheet,
            .score = RoundToEven(sheet.Total())};
}

// For bots only a total is shared, so all of it is entered as combat. The playerID stays -1, which
// keeps them apart from players.
PlayerRowData RowOfBot(int bot, const std::string& name) {
    const int score = BotKeys::Score.Of(bot).value_or(0);
    return {.name = ShortName(name),
            .botID = bot,
            .teamID = BotKeys::Team.Of(bot).value_or(0),
            .colour = RowColourOf(BotKeys::Color.Of(bot)),
            .sheet = {.kills = BotKeys::Kills.Of(bot).value_or(0),
                      .deaths = BotKeys::Deaths.Of(bot).value_or(0),
                      .combat = static_cast<double>(score)},
            .score = score};
}

}  // namespace

std::vector<PlayerRowData> PlayerRowData::OfRoom() {
    std::vector<PlayerRowData> rows;
    for (const auto& [number, player] : network->Room().Players())
        rows.push_back(RowOfPlayer(player));
    // A count of 20 is cut to 8, and one below 1 lists none. Numbers start at 1, because a botID
    // of 0 marks a player. A bot whose name is not there is skipped: of 3 bots with the second
    // unnamed, 1 and 3 are listed.
    const int bots = std::min(RoomKeys::BotCount.Read().value_or(0), MostListedBots);
    for (int bot = 1; bot <= bots; ++bot)
        if (const std::optional<std::string> name = BotKeys::BotName.Of(bot))
            rows.push_back(RowOfBot(bot, *name));
    return rows;
}

std::vector<PlayerRowData> PlayerRowData::Ranked() {
    std::vector<PlayerRowData> rows = OfRoom();
    // Compares the rounded scores, so totals of 10.2 and 10.4 are equal here.
    std::ranges::stable_sort(rows, std::greater(), &PlayerRowData::score);
    return rows;
}

bool PlayerRowData::IsMe() const {
    return playerID == network->Room().Me().number;
}

std::string PlayerRowData::RankIcon() const {
    // Bots are asked about first, as their experience is always 0 and would give them a rank.
    return IsBot() ? "droid" : AppSettings::instance->GetRank(experiencePoints).icon.name;
}
