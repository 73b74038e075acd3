/*
 * Builds lists of maps by joining the web service's answer with map records read on this device. A
 * factory such as Of sends a query and, for some lists, starts ReadHere, which makes a side task
 * for each id. Once IsDone reports that the call and those tasks have finished, Maps merges both
 * sources by MapId and filters the result. Copies of a list share the records through one pointer,
 * and MissingAnswer tells why the service's part is absent.
 */
#include "game/online/maps/MapList.h"

#include <algorithm>
#include <map>

#include "engine/time/SideTask.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/online/maps/MapUploads.h"
#include "game/online/service/ServicePaths.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapSearch.h"

namespace {

// A versus mode passes for "pvp" (true == true) and fails for "coop" (true == false). A map whose
// mode isn't known passes only when the kind is empty or equals its MapType.
bool IsOfKind(const wsMapInfo& map, const MapList::Kind& kind) {
    if (kind.empty() || map.MapType == kind)
        return true;
    const ModeTraits* mode = ModeCalled(map.MapType);
    return mode && mode->IsVersus() == (kind == MapList::Versus);
}

wsMapInfo InfoOf(const MapRecords::World& map) {
    return {.MapId = map.UID,
            .MapName = map.title,
            .Description = map.description,
            .UserName = map.createdBy,
            .MapType = map.mainGameMode,
            .Difficulty = map.mainDifficulty,
            .EditorVersion = map.editorVersion,
            .SupportsMultipleDifficulties = map.supportsMultipleDifficulties,
            .isPublic = map.status > 0};
}

/// Nobody can tell any more what it was called.
wsMapInfo WithWords(wsMapInfo damaged) {
    damaged.MapName = LocalizationManager::GetText("DamagedMap");
    damaged.Description = LocalizationManager::GetText(MapRefused::Damaged);
    return damaged;
}

/// What only the service knows of it stays.
void Put(const wsMapInfo& mapHere, std::vector<wsMapInfo>& maps) {
    // MapId is the key, so a map known to both sources is listed once; one that only this device
    // has goes to the end.
    const auto listed = std::ranges::find(maps, mapHere.MapId, &wsMapInfo::MapId);
    if (listed == maps.end())
        return maps.push_back(mapHere);
    // A damaged record holds nothing but its id, so the service's entry is the better one.
    if (mapHere.isDamaged)
        return;
    wsMapInfo map = mapHere;
    // Under which it finds the author's maps.
    map.UserName = listed->UserName;
    map.LastUpdate = listed->LastUpdate;
    map.Rating = listed->Rating;
    map.NumRatings = listed->NumRatings;
    map.Awards = listed->Awards;
    map.Modifiers = listed->Modifiers;
    // InfoOf never sets this flag, so without the copy a merged map would lose the mark that Maps
    // gave it.
    map.isOwnOnService = listed->isOwnOnService;
    *listed = map;
}

}  // namespace

// isPublic, isOwnOnService and isDamaged have no field here: they are worked out on this device.
void wsMapInfo::Describe(ClassOf<wsMapInfo>& it) {
    it.Field("MapId", &wsMapInfo::MapId);
    it.Field("MapName", &wsMapInfo::MapName);
    it.Field("Description", &wsMapInfo::Description);
    it.Field("UserName", &wsMapInfo::UserName);
    it.Field("MapType", &wsMapInfo::MapType);
    it.Field("LastUpdate", &wsMapInfo::LastUpdate);
    it.Field("Rating", &wsMapInfo::Rating);
    it.Field("Difficulty", &wsMapInfo::Difficulty);
    it.Field("Modifiers", &wsMapInfo::Modifiers);
    it.Field("EditorVersion", &wsMapInfo::EditorVersion);
    it.Field("NumRatings", &wsMapInfo::NumRatings);
    it.Field("SupportsMultipleDifficulties", &wsMapInfo::SupportsMultipleDifficulties);
    it.Field("Awards", &wsMapInfo::Awards);
}

/// Records are long, so they are read beside the game.
struct MapList::Here {
    // Maps empties this into the list below, which then serves later calls and other copies.
    std::vector<SideTask<std::optional<wsMapInfo>>> reading;
    std::vector<wsMapInfo> maps;
};

MapList::MapList(const WebApi::Query& query) {
    if (!WebApi::instance->Host().empty())
        call = WebApi::instance->Send(ServicePaths::Maps, query);
}

// The tasks copy isOwn as they are made, so it must be set before this is called.
void MapList::ReadHere(const std::vector<std::string>& uids, int leastStatus) {
    here = std::make_shared<Here>();
    for (const std::string& uid : uids)
        here->reading.emplace_back(
            [uid, search = SearchForMap(uid), leastStatus, isOwn = isOwn]() -> std::optional<wsMapInfo> {
                const std::optional<MapRecords::World> map = search();
                if (!map && isOwn)
                    return wsMapInfo{.MapId = uid, .isDamaged = true};
                // With a least status of 2, a record of status 1 is dropped, as is one that wasn't
                // found.
                return map && map->status >= leastStatus ? std::optional(InfoOf(*map)) : std::nullopt;
            });
}

bool MapList::IsDone() const {
    return call.IsDone() &&
           (!here || std::ranges::all_of(here->reading, [](const auto& map) { return map.IsDone(); }));
}

MapList MapList::Of(Tab tab, const Kind& kind) {
    const std::vector<std::string>& favourites = AppSettings::instance->favouriteMaps;
    MapList list;
    if (tab == Tab::Mine) {
        // The assignment replaces the whole list, so isOwn and the records have to follow it.
        list = MapList({{"t", "listuser"}, {"u", CoreUser::instance->GetNickName()}});
        list.isOwn = true;
        // With no maps of their own here, the player gets the service's problem from Maps instead
        // of an empty list.
        if (!OwnMaps().empty())
            list.ReadHere(OwnMaps());
    } else if (tab == Tab::Favourites) {
        if (favourites.empty())
            list.isAllHere = true;
        else
            list = MapList({{"t", "listfav"}, {"maplist", favourites}, {"maptype", kind}});
        // Even without favourites this creates the empty store that lets Maps return an empty list
        // and no problem.
        list.ReadHere(favourites);
    } else {
        const std::map<Tab, const char*> names{
            {Tab::Picks, "liststaff"}, {Tab::Top, "listtop"}, {Tab::New, "listnew"}, {Tab::All, "list"}};
        list = MapList({{"t", names.at(tab)}, {"maptype", kind}});
        if (tab == Tab::Picks)
            list.ReadHere(MapsOfGame());
    }
    // Set last, since the assignments above would clear it. Maps filters by it, which matters for
    // Tab::Mine, whose query names no kind.
    list.kind = kind;
    return list;
}

MapList MapList::OfAuthor(const std::string& name, const Kind& kind) {
    MapList list({{"t", "listpublicuser"}, {"u", name}});
    list.kind = kind;
    return list;
}

MapList MapList::Only(const std::string& uid) {
    return MapList({{"t", "listfav"}, {"maplist", std::vector{uid}}, {"maptype", ""}});
}

MapList MapList::OfPlanet(int planetId) {
    return MapList({{"t", "listPlanetExtra"},
                    {"pid", std::to_string(planetId)},
                    {"u", CoreUser::instance->GetNickName()}});
}

MapList MapList::Free() {
    constexpr int MayBeCopied = 2;
    MapList list({{"t", "listedit"}, {"maptype", ""}});
    list.ReadHere(MapsOfGame(), MayBeCopied);
    return list;
}

Fetched<std::vector<wsMapInfo>> MapList::Maps() const {
    const auto answer = FetchedList<wsMapInfo>(call.Reply());
    // With neither source there is only the problem to hand on.
    if (!answer && !here)
        return answer;
    std::vector<wsMapInfo> maps = answer ? *answer : std::vector<wsMapInfo>();
    if (isOwn)
        for (wsMapInfo& map : maps) {
            NoteUploadedMap(map.MapId);
            // Whatever this device remembers of it: the service may have moved since.
            map.isOwnOnService = true;
        }
    if (here) {
        // The exchange leaves no tasks behind, so each result is taken once, even though this
        // method may be called again.
        for (SideTask<std::optional<wsMapInfo>>& map : std::exchange(here->reading, {}))
            if (const std::optional<wsMapInfo> info = map.Take())
                here->maps.push_back(info->isDamaged ? WithWords(*info) : *info);
        const std::vector<std::string> own = OwnMaps();
        for (wsMapInfo map : here->maps) {
            // This concerns the single map and hides the member of that name: a favourite can be
            // the player's own too.
            const bool isOwn = Contains(own, map.MapId);
            // The record has the name that its author had then.
            if (isOwn)
                map.UserName = CoreUser::instance->GetNickName();
            // Records of other authors only stand in for a missing answer; the player's own are
            // merged in either way.
            if (!answer || isOwn)
                Put(map, maps);
        }
    }
    std::erase_if(maps, [&](const wsMapInfo& map) { return !IsMapId(map.MapId) || !IsOfKind(map, kind); });
    return maps;
}

std::optional<ServiceProblem> MapList::MissingAnswer() const {
    // No request was sent, so there is no reply to look for a problem in.
    if (isAllHere)
        return std::nullopt;
    const auto answer = FetchedList<wsMapInfo>(call.Reply());
    return answer ? std::nullopt : std::optional(answer.Problem());
}
