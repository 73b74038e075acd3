/*
 * Runs the seven checks that decide whether the edited map can be offered to all, and keeps one
 * result for each. `Begin` marks them all `Unknown` and starts `Run`, which first settles what the
 * draft and the placed things can tell. Then it awaits the service for the title and the baked
 * land for the ways. Each result goes through `Note`, which raises `Changed`, so that `IsDone` and
 * `IsPassed` can be asked again.
 */
#include "game/editor/sharing/MapChecks.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Paragraph.h"
#include "engine/paths/Paths.h"
#include "engine/paths/WalkArea.h"
#include "engine/text/NumberText.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/ground/WalkableView.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/script/WaveDifficulties.h"
#include "game/editor/things/EditorActor.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/online/maps/MapList.h"
#include "game/online/service/ServicePaths.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/SceneryCost.h"

namespace {

using Mark = MapChecks::Result::Mark;
using World = MapRecords::World;

/// In the order in which they are shown.
enum Line : std::size_t {
    NameLine,
    TitleLine,
    PhotoLine,
    MatchLine,
    WaysLine,
    AboutLine,
    DetailLine,
    LineCount
};

std::vector<MapThing> ThingsOnTable() {
    std::vector<MapThing> things;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
        things.push_back(thing->Thing());
    return things;
}

/// Some of the four difficulties for which they are written by hand.
bool LacksWavesOfOthers(const World& map) {
    const std::vector<WaveManagerConfig>& others = map.stages.front().OtherDifficulties;
    const auto written =
        std::ranges::count_if(others, [](const auto& other) { return !other.waves.empty(); });
    // `written` counts the other difficulties of the first stage, and its own waves add one. With
    // two others written, 3 < 4 holds and something is missing; with three, 4 < 4 does not.
    return HasWrittenDifficulties(map) && written + 1 < std::ssize(MatchSettings::DifficultyNames);
}

/// No match would open it.
bool TakesTooMuch(const World& map) {
    const Ref<WorldBuilder> builder = Template("Map match")->GetBelow<WorldBuilder>(Inactive::Include);
    SceneryCost cost(map.terrain.Limits());
    for (const MapThing& thing : ThingsOnTable())
        builder->AddTo(cost, thing.actor);
    return cost.IsTooMuch();
}

/// The key of a text; empty when all can play matches on it.
std::string WhyNotForAll(World map) {
    // `map` is a copy, so putting in the things from the table leaves the draft as it is. The
    // first obstacle found is the one reported.
    PutThings(map, ThingsOnTable());
    if (const std::string obstacle = WhyUnplayable(map); !obstacle.empty())
        return obstacle;
    if (TakesTooMuch(map))
        return MapRefused::TooLarge;
    return map.mainGameMode == "Defense" && LacksWavesOfOthers(map) ? "CheckLacksWaves" : "";
}

/// Some places are for those that fly.
bool IsForWalkers(const MapThing& thing) {
    return thing.restriction != "NoTerrestrial" && thing.restriction != "OnlyDragon";
}

bool HasGates() {
    return std::ranges::count(ThingsOnTable(), MapThing::List::Targets, &MapThing::list) > 0;
}

/// From where aliens begin and nests grow to each gate of that stage.
bool CanAliensWalk() {
    const std::vector<MapThing> things = ThingsOnTable();
    const Transform& land = LandAround::instance->transform;
    const std::string kind = LandAround::instance->object.Get<WalkArea>()->kind.name;
    // Each walking start is tried with each gate of its own stage: a nest in stage 2 needs a way
    // to every gate of stage 2, but none to those of stage 1. Without starts, or without gates in
    // their stages, the answer is true.
    return std::ranges::all_of(things, [&](const MapThing& start) {
        const bool isStart = start.list == MapThing::List::EnemySpawns || start.actor.Type == "Spawner";
        return !isStart || !IsForWalkers(start) || std::ranges::all_of(things, [&](const MapThing& gate) {
            return gate.list != MapThing::List::Targets || gate.stage != start.stage ||
                   Paths::instance->CanReach(land.PointToWorld(start.actor.Position),
                                             land.PointToWorld(gate.actor.Position), kind);
        });
    });
}

std::string SayOf(const char* key) {
    return LocalizationManager::GetText(key);
}

}  // namespace

void MapChecks::Begin() {
    // An older run has to stop before the results are reset, or it could still write into the new
    // ones.
    work.Stop();
    results.assign(LineCount, {Mark::Unknown, ""});
    work = Start(Run());
}

bool MapChecks::IsDone() const {
    return !results.empty() && !std::ranges::count(results, Mark::Unknown, &Result::mark);
}

bool MapChecks::IsPassed() const {
    return IsDone() && !std::ranges::count(results, Mark::Wrong, &Result::mark);
}

void MapChecks::Note(std::size_t place, Mark mark, const std::string& text) {
    results[place] = {mark, text};
    Changed.Raise();
}

Routine MapChecks::Run() {
    constexpr int Thousand = 1000;
    const World& map = MapDraft::instance->Map();
    // `otherwise` is the weight of a failure: a missing title is `Wrong` and keeps the map from
    // passing, a missing description is only `Poor`.
    const auto note = [&](std::size_t place, bool isGood, Mark otherwise, const char* good, const char* bad) {
        Note(place, isGood ? Mark::Good : otherwise, SayOf(isGood ? good : bad));
    };
    note(NameLine, !map.title.empty(), Mark::Wrong, "CheckName", "CheckNoName");
    Note(TitleLine, Mark::Unknown, SayOf("CheckNameIsFree"));
    note(PhotoLine, bool(MapPhotos::instance->ForList()), Mark::Wrong, "CheckPicture", "CheckNoPicture");
    const std::string obstacle = WhyNotForAll(map);
    Note(MatchLine, obstacle.empty() ? Mark::Good : Mark::Wrong,
         SayOf(obstacle.empty() ? "CheckPlayable" : obstacle.c_str()));
    // Without gates there is nothing to say.
    Note(WaysLine, HasGates() ? Mark::Unknown : Mark::Good, HasGates() ? SayOf("CheckWays") : "");
    note(AboutLine, !map.description.empty(), Mark::Poor, "CheckDescription", "CheckNoDescription");
    const int triangles = Catalogue::instance->Count().triangles;
    // The mark compares the exact count, while the text shows whole thousands rounded down: 1,999
    // triangles read as 1.
    Note(DetailLine, triangles <= Catalogue::MostTriangles ? Mark::Good : Mark::Poor,
         SayOf("CheckDetail") + ": " + Grouped(triangles / Thousand) + " / " +
             Grouped(Catalogue::MostTriangles / Thousand) + " k");
    co_await AskForTitle();
    co_await FindWays();
    // The ways were looked for first, so that repeated tries don't hold them up. Until the service
    // answers, the title is marked `Wrong` rather than `Unknown`, so `IsDone` can be true while
    // this result may still change.
    for (constexpr float BetweenTries = 3; !isTitleKnown;) {
        co_await RealSeconds(BetweenTries);
        co_await AskForTitle();
    }
}

Routine MapChecks::AskForTitle() {
    const World& map = MapDraft::instance->Map();
    co_await SeeWhetherFree(map.title);
    // Only a map with status 0 is renamed, and only by the master of the room; otherwise a taken
    // title ends as `Wrong`.
    if (isTitleKnown && !isTitleFree && map.status == 0 && network->Room().IsMaster())
        co_await FindFreeTitle();
    if (isTitleKnown)
        Note(TitleLine, isTitleFree ? Mark::Good : Mark::Wrong,
             SayOf(isTitleFree ? "CheckNameIsFree" : "CheckNameIsTaken"));
}

Routine MapChecks::FindFreeTitle() {
    // The step doubles with each try, from 1 to 2048 at the twelfth, so that a long run of taken
    // names is passed with few requests. A failed request ends the search too.
    constexpr int MostTries = 12;
    const std::string before = MapDraft::instance->Map().title;
    std::string title = before;
    // Of the names that the game gives, many may be taken.
    for (int step = 1, tries = 0; isTitleKnown && !isTitleFree && tries < MostTries; ++tries, step *= 2) {
        title = FreeTitle(NextTitle(title, step), MapDraft::instance->Map().UID);
        co_await SeeWhetherFree(title);
    }
    // The title may have been edited while the requests ran; then the one found for the old title
    // is dropped.
    if (!isTitleFree || MapDraft::instance->Map().title != before)
        co_return;
    MapDraft::instance->Change("title", title);
    ContextualUIController::instance->ShowBanner(Filled("MapRenamed", WithoutTags(title)), true);
}

// The title is taken by value, since the draft's own may change while the answer is awaited.
Routine MapChecks::SeeWhetherFree(std::string title) {
    const WebCall call = WebApi::instance->Send(ServicePaths::Maps, {{"t", "listmap"}, {"mapname", title}});
    co_await call;
    const auto maps = FetchedList<wsMapInfo>(call.Reply());
    isTitleKnown = bool(maps);
    // `isTitleFree` keeps its old value here, so it means something only while `isTitleKnown` is
    // true.
    if (!maps)
        co_return Note(TitleLine, Mark::Wrong, SayOf("CheckNameUnknown") + " " + maps.Problem().Text());
    const std::string& uid = MapDraft::instance->Map().UID;
    // The map's own entry doesn't make its title taken, and an empty list means that it is free.
    isTitleFree = std::ranges::all_of(*maps, [&](const wsMapInfo& other) { return other.MapId == uid; });
}

Routine MapChecks::FindWays() {
    if (results[WaysLine].mark != Mark::Unknown)
        co_return;
    co_await FindFirst<WalkableView>()->Bake();
    const bool canWalk = CanAliensWalk();
    Note(WaysLine, canWalk ? Mark::Good : Mark::Poor, SayOf(canWalk ? "CheckWays" : "CheckNoWays"));
}
