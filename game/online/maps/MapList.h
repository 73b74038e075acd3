#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/online/service/Fetched.h"
#include "game/online/service/WebApi.h"

/// A map as it is listed.
struct wsMapInfo {
    std::string MapId, MapName, Description;
    /// Its author.
    std::string UserName;
    /// The mode that it was made for.
    std::string MapType;
    std::string LastUpdate, Rating;
    /// Its own one; empty is Normal.
    std::string Difficulty;
    std::string Modifiers, EditorVersion;
    int NumRatings = 0;
    /// 1 when the player may choose another difficulty.
    int SupportsMultipleDifficulties = 0;
    /// "1" to "5"; empty for most maps.
    std::string Awards;
    /// Known only of the player's own maps that lie on this device.
    bool isPublic = false;
    /// The service has it from this player, who may have gone on with it on another device.
    bool isOwnOnService = false;
    /// One of the player's own whose record can't be read, and that is nowhere else.
    bool isDamaged = false;

    static void Describe(ClassOf<wsMapInfo>& it);
};

/// A list of players' maps on its way from the web service. A routine can wait for it:
///
///     const MapList list = MapList::Of(MapList::Tab::New, MapList::Coop);
///     co_await list;
///     const auto maps = list.Maps();
///     if (!maps)
///         co_return ShowMessage(maps.Problem().Text());
///     for (const wsMapInfo& map : *maps)
///
/// The request ends with the last copy of this: who keeps only the newest list never meets a late one.
class MapList {
public:
    /// Modes in which players stand together, or against each other; empty is all, and the name of a mode
    /// that alone.
    using Kind = std::string;
    static constexpr const char *Coop = "coop", *Versus = "pvp";

    enum class Tab { Mine, Picks, Top, New, All, Favourites };

    /// Without a service, favourites and the staff's picks are those that lie on this device.
    static MapList Of(Tab tab, const Kind& kind);
    static MapList OfAuthor(const std::string& name, const Kind& kind);
    /// This map as the service knows it today.
    static MapList Only(const std::string& uid);
    /// More missions for a planet of the galaxy.
    static MapList OfPlanet(int planetId);
    /// Those that others may copy and edit; without a service, they are those that come with the game.
    static MapList Free();

    /// None at all, which counts as done.
    MapList() = default;
    bool IsDone() const;
    /// Reads the answer anew.
    Fetched<std::vector<wsMapInfo>> Maps() const;
    /// Why those maps are only what this device has. None when the service has answered.
    std::optional<ServiceProblem> MissingAnswer() const;

private:
    explicit MapList(const WebApi::Query& query);
    /// Those with such a status at least.
    void ReadHere(const std::vector<std::string>& uids, int leastStatus = 0);

    WebCall call;
    Kind kind;
    /// What this device has in case that nobody answers. The player's own among them always stand beside the
    /// answer, which has no private favourites, and count more.
    struct Here;
    std::shared_ptr<Here> here;
    /// The service has nothing of it, and isn't asked.
    bool isAllHere = false;
    bool isOwn = false;
};
