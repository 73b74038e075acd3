/*
 * Chooses teams and colours for players and bots from the properties in a room, and looks up
 * colours in the palettes. The choices keep no state: each call counts afresh, so its answer holds
 * until somebody's properties change, and the caller has to publish it before others can count it.
 * Properties come from other players, so bot counts and colour indexes are bounded before they are
 * used.
 */
#include "game/foundation/settings/TeamRules.h"

#include <algorithm>
#include <set>

#include "engine/rooms/KnownRoom.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

constexpr int ColourCount = 8;

/// How many more are in team 0 than in the other; `except` is the number of a player who doesn't count.
int LeadOfPlayers(const KnownRoom& room, int except) {
    // Someone without a readable team counts for neither side. Teams 0, 0 and 1 give a lead of 1.
    int lead = 0;
    for (const auto& [number, player] : room.Players())
        if (const std::optional<int> team = PlayerKeys::Team.Of(player); team && number != except)
            lead += *team == 0 ? 1 : -1;
    return lead;
}

int LeadOfBots(const KnownRoom& room) {
    const ValueTable& properties = room.Options().properties;
    // Any player may have written the count; each bot has a property, so there can't be more than those.
    const int bots =
        std::min(RoomKeys::BotCount.In(properties).value_or(0), static_cast<int>(properties.size()));
    int lead = 0;
    // Bots are numbered from 1, and one beyond the count is ignored even if its team property is
    // still there.
    for (int bot = 1; bot <= bots; ++bot)
        if (const std::optional<int> team = BotKeys::Team.In(properties, bot))
            lead += *team == 0 ? 1 : -1;
    return lead;
}

// An index outside 0 to 7 is treated like a missing one, so it neither blocks a colour nor reaches
// a palette.
std::optional<int> ColourOf(const RoomPlayer& player) {
    const std::optional<int> index = PlayerKeys::ColorIndex.Of(player);
    return index && *index >= 0 && *index < ColourCount ? index : std::nullopt;
}

template <typename Value>
Value InPalette(const std::vector<Value>& palette, int index) {
    // With 8 entries, 800 gives the last one and -3 the first. For an empty palette the index ends
    // up as 0, and `at` throws instead of reading past the end.
    return palette.at(std::max(0, std::min(index, static_cast<int>(palette.size()) - 1)));
}

}  // namespace

void TeamRules::Describe(ClassOf<TeamRules>& it) {
    it.Field("playerColors", &TeamRules::playerColors);
    it.Field("playerHealthBars", &TeamRules::playerHealthBars);
    it.Field("enemyColor", &TeamRules::enemyColor);
    it.Field("allyColor", &TeamRules::allyColor);
}

Colour TeamRules::PlayerColour(int index) const {
    return InPalette(playerColors, index);
}

TextureAsset TeamRules::PlayerHealthBar(int index) const {
    return InPalette(playerHealthBars, index);
}

int TeamRules::GetPlayerTeamIndex(const KnownRoom& room, const RoomPlayer& player) {
    // The player's own team is left out, so asking again after joining isn't swayed by the earlier
    // answer. A tie goes to team 0.
    return LeadOfPlayers(room, player.number) > 0 ? 1 : 0;
}

int TeamRules::GetBotTeamIndex(const KnownRoom& room) {
    // Players and bots are weighed together: a lead of 1 among players and of -1 among bots is a
    // tie, which gives team 0.
    return LeadOfPlayers(room, 0) + LeadOfBots(room) > 0 ? 1 : 0;
}

int TeamRules::GetPlayerIndexColor(const KnownRoom& room, const RoomPlayer& player) {
    // Players without a valid colour add an empty optional, which equals no index and so takes no
    // colour away.
    std::set<std::optional<int>> taken;
    for (const auto& [number, other] : room.Players())
        if (number != player.number)
            taken.insert(ColourOf(other));
    for (int index = 0; index < ColourCount; ++index)
        if (!taken.contains(index))
            return index;
    // Reached only when others hold all eight colours, so this one is shared: player 9 gets colour
    // 1.
    return player.number % ColourCount;
}

int TeamRules::FindPlayerIndexColor(const KnownRoom& room, int view) {
    const RoomPlayer* owner = room.FindPlayer(room.OwnerOf(view));
    // 0 also stands for an object without an owner in the room and for an owner without a valid
    // colour.
    return owner ? ColourOf(*owner).value_or(0) : 0;
}

Colour TeamRules::GetGameModeColor(const std::string& mode) {
    // Names must match exactly, including case. The result of Colour::Read is dereferenced
    // unchecked, so a new entry needs a text that it accepts.
    constexpr std::pair<std::string_view, std::string_view> colours[] = {
        {"Defend", "#5180B4F0"},  {"Defense", "#5180B4F0"},     {"Protect", "#B45164F0"},
        {"Escort", "#CF8028F0"},  {"Elimination", "#92B451F0"}, {"Domination", "#9B30ADF0"},
        {"Conquer", "#45B6C8F0"}, {"Survival", "#92B451F0"}};
    for (const auto& [name, colour] : colours)
        if (name == mode)
            return *Colour::Read(colour);
    return *Colour::Read("#28282828");
}
