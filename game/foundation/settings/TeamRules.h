#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/scenery/TextureAsset.h"

class KnownRoom;
struct RoomPlayer;

/// Which team and which colour a player gets, and the colours themselves. A part of `AppSettings`.
class TeamRules {
public:
    static void Describe(ClassOf<TeamRules>& it);

    /// One for each player in a room, by the player property "ColorIndex".
    std::vector<Colour> playerColors;
    std::vector<TextureAsset> playerHealthBars;
    Colour enemyColor{1, 0, 0, 1};
    Colour allyColor{0.05380031f, 0.07450981f, 0.8784314f, 1};

    /// That of the palette, or the last one for an index beyond it.
    Colour PlayerColour(int index) const;
    TextureAsset PlayerHealthBar(int index) const;

    /// The smaller team, 0 or 1, for a player who joins.
    static int GetPlayerTeamIndex(const KnownRoom& room, const RoomPlayer& player);
    /// The same for a new bot.
    static int GetBotTeamIndex(const KnownRoom& room);
    /// The first colour that nobody else has.
    static int GetPlayerIndexColor(const KnownRoom& room, const RoomPlayer& player);
    /// The colour of the player who owns a networked object.
    static int FindPlayerIndexColor(const KnownRoom& room, int view);

    /// Of a mode's name, in menus.
    static Colour GetGameModeColor(const std::string& mode);
};
