/*
 * Holds the record of the map that players edit together, and lets it change only in the order its
 * master decides. A change is sent to the master with marks of what it builds on; the master tries
 * it on a copy and either sends it to all, who then write it into their own record, or refuses it
 * to the one who asked. Until the answer comes, `Expected` shows the record as it would be with
 * the unanswered requests. A change of several parts travels as prepared pieces and one closing
 * call, so the calls must arrive in order. Saving and copying write their files in side tasks.
 */
#include "game/editor/draft/MapDraft.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "game/editor/draft/BeforeGuests.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapPart.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/script/MapRule.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/service/Nick.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapWords.h"

namespace {

using World = MapRecords::World;

/// A field of the record, or one of its stages, goes to newcomers in one call.
constexpr std::size_t LongestPiece = 100'000;
/// The waves of all stages can change together.
constexpr std::size_t LongestTogether = 4 * LongestPiece;

bool BeginsWithAny(const std::string& part, std::initializer_list<const char*> beginnings) {
    return std::ranges::any_of(beginnings, [&](const char* start) { return part.starts_with(start); });
}

/// The rest says whose map it is, which files it has, and who may play it.
bool MayGuestsChange(const std::string& part) {
    // "stages/" has seven characters, so the search finds the slash after the number:
    // "stages/2/Waves/waves/0" leaves "/Waves/waves/0". Without such a slash nothing is left, and
    // a guest can't add or replace a whole stage.
    const std::string inStage = part.substr(std::min(part.find('/', 7), part.size()));
    return BeginsWithAny(
               part, {"title", "description", "mainDifficulty", "supportsMultipleDifficulties",
                      "autoDifficulties", "allowedWeapons", "environment/", "gameplayParameters/",
                      "calmMusic", "combatMusic", "editorPlatform", "terrain/size", "terrain/holesIndex"}) ||
           (part.starts_with("stages/") && BeginsWithAny(inStage, {"/Waves", "/OtherDifficulties"}));
}

/// What players set on pages, and not what follows from their work on the ground.
bool IsSetByPlayers(const std::string& part) {
    // Holes follow from strokes on the ground, so they make no step of their own among the deeds.
    return MayGuestsChange(part) && !part.starts_with("terrain/holesIndex");
}

bool IsAmong(const std::vector<MapRule>& rules, const std::string& part) {
    return std::ranges::any_of(
        rules, [&](const MapRule& rule) { return part == std::string("gameplayParameters/") + rule.field; });
}

/// The places in the `EditorMenu` that show it, unless it can be seen in the land.
std::vector<std::string> PagesOf(const std::string& part) {
    if (part.starts_with("stages/"))
        return {"Waves"};
    if (BeginsWithAny(part, {"title", "description"}))
        return {"Map"};
    if (BeginsWithAny(part, {"calmMusic", "combatMusic"}))
        return {"Sky and music"};
    // The order of the cases matters from here on: these rules begin with "gameplayParameters/" as
    // well, and the general case below would catch them.
    if (BeginsWithAny(part, {"mainDifficulty", "supportsMultipleDifficulties", "autoDifficulties"}) ||
        IsAmong(MapRule::OfPlayers(), part))
        return {"Rules/Body/General"};
    if (IsAmong(MapRule::OfMatch, part) || IsAmong({MapRule::OfCrowd()}, part))
        return {"Rules/Body/Match"};
    if (BeginsWithAny(part, {"allowedWeapons", "gameplayParameters/allowedUnits"}))
        return {"Rules/Body/Match", "Rules/Body/Allowed"};
    if (part.starts_with("gameplayParameters/"))
        return {"Rules/Body/Mode"};
    return {};
}

// Such a name stands for a new last element of the list before the slash.
bool IsOneMore(const std::string& part) {
    return part.ends_with("/-");
}

// "stages/0/Waves/waves/3" gives "stages/0/Waves/waves"; a name without a slash stays whole.
std::string Around(const std::string& part) {
    return part.substr(0, part.rfind('/'));
}

// True for a single wave and what is in it, but not for the list "stages/0/Waves/waves" itself,
// which has no slash at its end.
bool IsBelowWaves(const std::string& part) {
    return part.find("/waves/") != part.npos;
}

/// Named by its place in a list, which others may have moved.
bool IsInList(const std::string& part) {
    return IsBelowWaves(part) && !IsOneMore(part);
}

/// What is named by its place in a list may be another one afterwards.
bool MovesOthers(const PartChange& change) {
    // Removing something shifts what comes after it, and replacing a whole list may put anything
    // in any place. A change within one wave, or one more at the end, leaves the other places as
    // they are.
    return change.json.empty() ||
           (change.part.starts_with("stages/") && !IsBelowWaves(change.part) && !IsOneMore(change.part));
}

bool IsAnyMove(const PartChanges& changes) {
    return std::ranges::any_of(changes, MovesOthers);
}

/// Of which wave the part is, and for which difficulty: others may have moved them. Empty beside waves.
std::string WaveOf(const World& map, const std::string& part) {
    const std::size_t list = part.find("/waves");
    if (list == part.npos)
        return "";
    const std::string difficulty = ReadPart(map, part.substr(0, list) + "/Difficulty");
    const std::size_t place = list + std::string("/waves/").size();
    // For "stages/0/Waves/waves/3/name" this joins the difficulty of "stages/0/Waves" and the name
    // of wave 3. If another wave has moved to place 3, the text usually differs, and so does the
    // mark.
    return place < part.size() ? difficulty + ReadPart(map, part.substr(0, part.find('/', place)) + "/name")
                               : difficulty;
}

/// What a change of this part builds on. One more wave fits whatever others there are.
std::string BasisOf(const World& map, const std::string& part) {
    // One more in another list builds on that whole list, so of two players who add to it at the
    // same time the second is outdated.
    const std::string whole = part.ends_with("/waves/-") ? "" : IsOneMore(part) ? Around(part) : part;
    return WaveOf(map, part) + ReadPart(map, whole);
}

/// The same for the same basis on every computer, and never 0. It is odd when the value counts, too.
int MarkOf(const World& map, const std::string& part, bool hasValue) {
    // A 32-bit FNV-1a hash written out here, since `std::hash` needn't agree between computers.
    // The cast keeps letters beyond ASCII the same where `char` is signed and where it isn't.
    std::uint32_t mark = 2166136261;
    for (const char one : hasValue ? BasisOf(map, part) : WaveOf(map, part))
        mark = (mark ^ std::uint8_t(one)) * 16777619;
    // The lowest bit tells `IsOutdated` which basis to compare, and the next one keeps the mark
    // from being 0, which means unchecked. A hash of 4 becomes 6 without the value and 7 with it.
    return int((mark & ~1u) | 2 | std::uint32_t(hasValue));
}

// "stages/2/Waves/waves/0" belongs to "stages/2", and "environment/" with anything after it to
// "environment".
std::string PieceAround(const std::string& part) {
    const std::size_t end = part.find('/');
    return part.substr(0, part.starts_with("stages/") ? part.find('/', end + 1) : end);
}

// The stages come last and in order, because `Give` has them appended one by one at the other end.
std::vector<std::string> PiecesOf(const World& map) {
    std::vector<std::string> pieces;
    for (const Field& field : TableOf<World>().Fields())
        if (field.name != "stages")
            pieces.push_back(field.name);
    for (std::size_t stage = 0; stage < map.stages.size(); ++stage)
        pieces.push_back("stages/" + std::to_string(stage));
    return pieces;
}

}  // namespace

void MapDraft::Describe(ClassOf<MapDraft>& it) {
    // Requests may come from anyone, while news, refusals and the map itself are taken from the
    // master only.
    it.Remote("AskForMap", &MapDraft::AskForMap, From::Anyone);
    it.Remote("PrepareChange", &MapDraft::PrepareChange, From::Anyone);
    it.Remote("AskForChange", &MapDraft::AskForChange, From::Anyone);
    it.Remote("PrepareNews", &MapDraft::PrepareNews, From::Master);
    it.Remote("TakeChange", &MapDraft::TakeChange, From::Master);
    it.Remote("TakeRefusal", &MapDraft::TakeRefusal, From::Master);
    it.Remote("TakeMap", &MapDraft::TakeMap, From::Master);
}

void MapDraft::OnFirstFrame() {
    // What a leaver has asked for but not completed is of no use any more.
    network->PlayerLeft.Add(*this, [this](const RoomPlayer& leaver, Ending) {
        guestWork.Forget(leaver.number);
        prepared.erase(leaver.number);
    });
    if (!network->Room().IsMaster())
        Call(To::Master, &MapDraft::AskForMap);
}

void MapDraft::OnFrame() {
    guestWork.Step();
    // While a save is awaited, its result is left to whoever waits for it.
    if (!isSaveAwaited && writing && writing->IsDone())
        Saved.Raise(FinishWriting());
}

// Failures are still logged here, but `Saved` is not raised any more.
void MapDraft::OnDestroyed() {
    FinishCopying();
    if (writing)
        FinishWriting();
}

// ---- Changing

void MapDraft::Ask(const std::string& part, const std::string& json) {
    // The step must be noted before sending, while `Expected` still has the old value.
    NoteDeed({{part, json}});
    World after = Expected();
    // A removal, an addition or something that can't be written has no smaller form. It goes out
    // as it is, and the master decides.
    if (json.empty() || IsOneMore(part) || !WritePart(after, part, json).empty())
        return Send({{part, json}}, false);
    // Only what really differs is sent, so that two players who change different fields of the
    // same part don't undo each other's work.
    const PartChanges smallest = SmallestChanges(Expected(), after, part);
    if (!smallest.empty())
        return Send(smallest, false);
    // Pages may show what the map can't have.
    Changed.Raise(part);
}

// The parts hold together: each is checked against its old value, and the master takes all of them
// or none.
void MapDraft::Change(const PartChanges& parts) {
    NoteDeed(parts);
    Send(parts, true);
}

// Needs at least one part, since the last one closes the request.
void MapDraft::Send(const PartChanges& wanted, bool isWhole) {
    MapCopies::NoteWork();
    if (isAlone)
        return Take(wanted);
    std::vector<int> marks;
    for (const auto& [part, json] : wanted) {
        // Three cases: a change that depends on the old value gets an odd mark, a plain value
        // inside a wave an even one that only names the wave, and any other 0. A title asked for
        // alone is thus unchecked, and the last one wins.
        const bool buildsOnValue = isWhole || json.empty() || IsOneMore(part) || json.starts_with('[');
        marks.push_back(buildsOnValue || IsInList(part) ? MarkOf(Expected(), part, buildsOnValue) : 0);
    }
    // The master will have dealt with the earlier requests when this one arrives, so those that
    // move things are counted as if granted. With 4 moves known and one such request unanswered,
    // this sends 5. It is counted before the new request joins the list, as that can't know of its
    // own move.
    const int knownMoves = moves + int(std::ranges::count_if(requests, IsAnyMove, &Request::changes));
    requests.push_back({++lastRequest, wanted});
    if (expected)
        WriteParts(*expected, wanted);
    for (std::size_t one = 0; one + 1 < wanted.size(); ++one)
        Call(To::Master, &MapDraft::PrepareChange, wanted[one].part, wanted[one].json, marks[one]);
    Call(To::Master, &MapDraft::AskForChange, wanted.back().part, wanted.back().json, marks.back(),
         lastRequest, knownMoves, refusals[network->Room().Me().number]);
}

// The copy is made when first needed and kept until an answer or news arrives. The reference is
// only good until then, so it shouldn't be held across calls that change the draft.
const World& MapDraft::Expected() const {
    if (requests.empty())
        return map;
    if (!expected) {
        expected = map;
        for (const Request& request : requests)
            WriteParts(*expected, request.changes);
    }
    return *expected;
}

// Answers come in the order of the requests, so all up to this number are settled. The cached
// record still contains them and has to be built anew.
void MapDraft::DropRequestsUpTo(int number) {
    std::erase_if(requests, [=](const Request& request) { return request.number <= number; });
    expected.reset();
}

void MapDraft::NoteDeed(const PartChanges& changes) const {
    if (!Deeds::instance || !isOpen || isAlone ||
        !std::ranges::all_of(changes, IsSetByPlayers, &PartChange::part))
        return;
    // What can't be written would leave nothing to take back.
    World wanted = Expected();
    if (!WriteParts(wanted, changes).empty())
        return;
    PartChanges before;
    Basis after;
    bool isChanged = false;
    std::string what = "map";
    for (const auto& [part, json] : changes) {
        // What is added or removed moves its neighbours.
        const std::string whole = json.empty() || IsOneMore(part) ? Around(part) : part;
        before.push_back({whole, ReadPart(Expected(), whole)});
        after.emplace_back(whole, BasisOf(wanted, whole));
        isChanged = isChanged || ReadPart(wanted, whole) != before.back().json;
        what += "/" + whole;
    }
    // Setting a value that is there already makes no step.
    if (isChanged)
        NoteStep(before, after, what);
}

void MapDraft::NoteStep(const PartChanges& before, const Basis& after, const std::string& what) {
    // A step can only be taken back while all its parts are as it left them. Since the basis
    // includes the wave, another wave with the same value in that place doesn't pass for it.
    const auto isAsLeft = [=] {
        return std::ranges::all_of(
            after, [](const auto& part) { return BasisOf(instance->Expected(), part.first) == part.second; });
    };
    const auto takeBack = [=] {
        World wanted = instance->Expected();
        PartChanges now = before;
        for (auto& [part, json] : now)
            json = ReadPart(wanted, part);
        WriteParts(wanted, before);
        Basis then;
        for (const auto& [part, json] : before)
            then.emplace_back(part, BasisOf(wanted, part));
        // The opposite step is noted, so that taking back can itself be taken back. `Change` would
        // note it a second time, hence `Send`.
        NoteStep(now, then);
        instance->Send(before, true);
        return true;
    };
    Deeds::instance->Note(
        {.isAsLeft = isAsLeft, .takeBack = takeBack, .what = what, .pages = PagesOf(before.front().part)});
}

// The master's own work is done at once, while that of guests is handed to `guestWork` and may run
// in a later frame. So the work must look at the map when it runs, not when it was asked for.
// False means that it was not accepted.
bool MapDraft::DoForCaller(std::function<void()> work) {
    const int player = network->Caller().player;
    if (player != network->Room().Me().number)
        return guestWork.Take(player, std::move(work));
    work();
    return true;
}

void MapDraft::PrepareChange(const std::string& part, const std::string& json, int mark) {
    Wanted& wanted = prepared[network->Caller().player];
    // The size grows even when the change is dropped below: that is how `AskForChange` learns that
    // parts are missing and refuses the whole. Counting the struct, too, keeps many tiny changes
    // from slipping under the limit.
    wanted.size += part.size() + json.size() + sizeof(PartChange);
    // What waits takes the master's memory.
    if (wanted.size > LongestTogether && network->Caller().player != network->Room().Me().number)
        return;
    wanted.changes.push_back({part, json});
    wanted.marks.push_back(mark);
}

void MapDraft::AskForChange(const std::string& part, const std::string& json, int mark, int number,
                            int knownMoves, int knownRefusals) {
    const int asker = network->Caller().player;
    PrepareChange(part, json, mark);
    // Whatever the answer, the next request of this player starts with an empty list.
    const Wanted wanted = std::exchange(prepared[asker], {});
    const bool isAllowed = asker == network->Room().Me().number ||
                           (wanted.size <= LongestTogether &&
                            std::ranges::all_of(wanted.changes, MayGuestsChange, &PartChange::part));
    const bool isTaken = isAllowed && DoForCaller([=, this] {
                             // Moves alone could agree by chance. A guest who knows of 4 sends a
                             // removal and then a second change with 5. If someone else's move was
                             // granted first, the removal is refused, yet the master is at 5 as
                             // well; only the number of refusals, 0 against 1, shows that the
                             // second change builds on something that never came.
                             const bool knowsLists = knownMoves == moves && knownRefusals == refusals[asker];
                             const bool isOutdated = IsOutdated(wanted, knowsLists);
                             if (isOutdated || !Grant(asker, number, wanted.changes))
                                 Refuse(asker, number, isOutdated);
                         });
    if (!isTaken)
        Refuse(asker, number, false);
}

// All marks are compared with the map before any part is written, just as the asker computed them.
// Places in a list also need matching counts, because two waves may look alike.
bool MapDraft::IsOutdated(const Wanted& wanted, bool knowsLists) const {
    for (std::size_t one = 0; one < wanted.changes.size(); ++one) {
        const std::string& part = wanted.changes[one].part;
        const int mark = wanted.marks[one];
        if ((IsInList(part) && !knowsLists) || (mark != 0 && mark != MarkOf(map, part, mark & 1)))
            return true;
    }
    return false;
}

bool MapDraft::Grant(int asker, int number, const PartChanges& wanted) {
    // All parts are tried on a copy, so one that fails leaves nothing half done. The map itself
    // changes in `TakeChange`, which the master receives like everybody else.
    World changed = map;
    std::string problem = isOpen ? WriteParts(changed, wanted) : "it isn't open";
    // Counted is the whole piece around the part, since a newcomer gets that in one call: many
    // small additions to a stage are refused once it exceeds 100,000 characters.
    for (const auto& [part, json] : wanted)
        if (problem.empty() && ReadPart(changed, PieceAround(part)).size() > LongestPiece)
            problem = "it would be too long";
    const auto& [lastPart, lastJson] = wanted.back();
    if (!problem.empty()) {
        if (asker == network->Room().Me().number)
            LogWarning("The map's \"" + lastPart + "\" can't be changed: " + problem);
        return false;
    }
    for (std::size_t one = 0; one + 1 < wanted.size(); ++one)
        Call(To::All, &MapDraft::PrepareNews, wanted[one].part, wanted[one].json);
    Call(To::All, &MapDraft::TakeChange, lastPart, lastJson, asker, number);
    return true;
}

void MapDraft::Refuse(int asker, int number, bool isOutdated) {
    // The master counts its own refusals in `TakeRefusal`; doing it here, too, would count them
    // twice.
    if (asker != network->Room().Me().number)
        ++refusals[asker];
    Call(Receivers::Player(asker), &MapDraft::TakeRefusal, number, isOutdated);
}

void MapDraft::TakeRefusal(int number, bool isOutdated) {
    // Keeps step with the master's count for this player, or later changes in lists would go on
    // being refused.
    ++refusals[network->Room().Me().number];
    const std::vector<Request> answered = requests;
    // The request is dropped before `Changed` is raised, so that pages which read the map again no
    // longer find the refused value.
    DropRequestsUpTo(number);
    // Pages may show it already.
    for (const Request& request : answered)
        if (request.number == number)
            for (const auto& [part, json] : request.changes)
                Changed.Raise(part);
    if (isOutdated)
        Outdated.Raise();
}

void MapDraft::PrepareNews(const std::string& part, const std::string& json) {
    preparedNews.push_back({part, json});
}

void MapDraft::TakeChange(const std::string& part, const std::string& json, int asker, int number) {
    // The own request goes first; otherwise `Expected` would write it once more on top of the map
    // that now contains it.
    if (asker == network->Room().Me().number)
        DropRequestsUpTo(number);
    preparedNews.push_back({part, json});
    Take(std::exchange(preparedNews, {}));
}

void MapDraft::Take(const PartChanges& news) {
    expected.reset();
    // Of a map that is still on its way, all parts will come.
    if (!WriteParts(map, news).empty() || !isOpen)
        return;
    // One for the whole change, however many of its parts move things, as `Send` counts its
    // unanswered requests.
    moves += IsAnyMove(news);
    ++changes;
    for (const auto& [part, json] : news) {
        // What the game itself gives depends on it.
        if (part == "mainDifficulty")
            AppSettings::instance->difficulty = DifficultyOfMap(map.mainDifficulty);
        Changed.Raise(part);
    }
}

// ---- Opening

std::vector<MapThing> MapDraft::Open(World record, bool isAsLeft) {
    // Both steps that can refuse the record come before it replaces the present one, so a map that
    // is too large leaves the draft as it was.
    std::vector<MapThing> things = TakeThings(record);
    for (const std::string& piece : PiecesOf(record))
        if (ReadPart(record, piece).size() > LongestPiece)
            throw MapRefused(MapRefused::TooLarge);
    map = std::move(record);
    isOpen = true;
    goesOn = isAsLeft;
    savedChanges = changes;
    Opened.Raise();
    // These asked before there was a map to give.
    for (const int player : guests)
        Give(player);
    return things;
}

void MapDraft::AskForMap() {
    const int player = network->Caller().player;
    // Each player gets the map once. Whoever asks too early is only remembered here, and served by
    // `Open`.
    if (guests.insert(player).second && isOpen)
        Give(player);
}

void MapDraft::Give(int player) {
    if (!network->Room().FindPlayer(player))
        return;
    // Stages are sent as "stages/-" and so appended: for two of them the call goes out twice, in
    // their order.
    for (const std::string& piece : PiecesOf(map))
        Call(Receivers::Player(player), &MapDraft::TakeChange,
             piece.starts_with("stages/") ? "stages/-" : piece, ReadPart(map, piece), 0, 0);
    // It must come after all pieces, as it opens the map at the other end.
    Call(Receivers::Player(player), &MapDraft::TakeMap, moves, goesOn);
}

void MapDraft::TakeMap(int movesSoFar, bool isAsLeft) {
    // Pieces that arrive before the opening are not counted in `Take`, so the newcomer takes over
    // the master's count to have its list changes accepted.
    moves = movesSoFar;
    isOpen = true;
    goesOn = isAsLeft;
    Opened.Raise();
}

// ---- Saving

World MapDraft::RecordWith(const std::vector<MapThing>& things) const {
    // Works on a copy, so the draft itself stays without the things. Callers must be ready for
    // `MapRefused`.
    World record = map;
    PutThings(record, things);
    record.editorVersion = AppSettings::instance->CurrentVersion;
    // It may have been begun before its maker had this name.
    if (CoreUser::instance && HasName())
        record.createdBy = CoreUser::instance->GetNickName();
    record.leaderBoardId = record.UID;
    record.leaderBoardKey = record.UID.substr(0, 10);
    TameMap(record);
    return record;
}

void MapDraft::Save(const std::vector<MapThing>& things) {
    // Only the last of several answers: whoever waits wants to know of the newest.
    if (writing)
        FinishWriting();
    isSaveAwaited = false;
    Change("version", map.version + 1);
    auto groundFiles = GroundDraft::instance ? GroundDraft::instance->Files()
                                             : [] { return std::map<std::string, std::string>(); };
    World record;
    try {
        record = RecordWith(things);
    } catch (const MapRefused& refusal) {
        LogWarning(std::string("The map was not saved: ") + refusal.what());
        return Saved.Raise(false);
    }
    // Changes made while the files are being written are not in them and must still count as
    // unsaved.
    changesWritten = changes;
    // The place is worked out before the record is moved into the task, which leaves its id
    // unusable here.
    const auto place = PlaceForOwnMap(record.UID);
    writing.emplace(
        [record = std::move(record), place, groundFiles = std::move(groundFiles)]() -> std::string {
            // Errors leave the side task as text, where an empty one means success;
            // `FinishWriting` logs them.
            try {
                std::map<std::string, std::string> files = groundFiles();
                files[record.UID + ".txt"] = World::ToJSON(record);
                place(files);
                return "";
            } catch (const std::exception& error) {
                return error.what();
            }
        });
}

// Needs a write that was started. If it began at 7 changes and there are 9 by now, success sets
// the saved count to 7, and two remain unsaved; a failure leaves the count alone.
bool MapDraft::FinishWriting() {
    const std::string problem = writing->Take();
    writing.reset();
    if (!problem.empty())
        LogWarning("The map was not saved: " + problem);
    else
        savedChanges = changesWritten;
    return problem.empty();
}

void MapDraft::KeepBeforeGuests(const std::vector<MapThing>& things) {
    // The new work may be its maker's first repairs of what the last guests have spoiled.
    constexpr double SecondsToNotice = 10 * 60;
    EditorMemory::Copied& copied = editorMemory->copied;
    const double now = Game::Current()->clock.RealNow();
    const bool areFirst = copied.uid != map.UID;
    const Deeds::Steps& own = editorMemory->steps;
    const bool hasWorked = !own.empty() && own.back().notedAt > copied.at;
    // Only a further copy has to age. After a first one at 0 seconds, own work allows another at
    // 100, but then none before 700.
    const bool isFresh = copied.isFurther && now < copied.at + SecondsToNotice;
    // Or whoever has spoiled the map would only have to come once more to spoil its copy, too.
    if (!isOpen || (!areFirst && (!hasWorked || isFresh)))
        return;
    copied = {map.UID, now, !areFirst};
    // An earlier copy is completed and its failure logged before its task is replaced.
    FinishCopying();
    try {
        auto news = GroundDraft::instance ? GroundDraft::instance->Files() : [] { return FilesOfMap(); };
        const World record = RecordWith(things);
        // The job is put together here from the map as it is now, and only carried out in the side
        // task.
        copying.emplace([copy = CopyBeforeGuests(record, std::move(news), areFirst)]() -> std::string {
            try {
                copy();
                return "";
            } catch (const std::exception& error) {
                return error.what();
            }
        });
    } catch (const std::exception& error) {
        LogWarning(std::string("The map was not copied before guests came: ") + error.what());
    }
}

void MapDraft::FinishCopying() {
    if (!copying)
        return;
    // The member is emptied before the result is taken, so a second call finds nothing to do.
    if (const std::string problem = std::exchange(copying, std::nullopt)->Take(); !problem.empty())
        LogWarning("The map was not copied before guests came: " + problem);
}
