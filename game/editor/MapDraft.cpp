/*
 * Keeps one map alike for everyone who edits it. A change is the path of a part and its JSON,
 * empty for a removal: Send asks the master, Grant tries it, and TakeChange writes it into each
 * player's record. Requests without an answer are laid over the map by Expected, and Ask notes
 * steps that can be taken back. Newcomers get the map in pieces, closed by TakeMap. Save copies
 * the record and writes it in a task that OnFrame watches.
 */
#include "game/editor/MapDraft.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "game/editor/Deeds.h"
#include "game/editor/MapCopies.h"
#include "game/editor/MapPart.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/script/MapRule.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/opponents/Nick.h"
#include "game/world/map/MapFolder.h"

namespace {

using World = MapRecords::World;

/// A field of the record, or one of its stages, goes to newcomers in one call.
constexpr std::size_t LongestPiece = 100'000;

bool BeginsWithAny(const std::string& part, std::initializer_list<const char*> beginnings) {
    return std::ranges::any_of(beginnings, [&](const char* start) { return part.starts_with(start); });
}

/// The rest says whose map it is, which files it has, and who may play it.
bool MayGuestsChange(const std::string& part) {
    // What follows the stage's number: "stages/12/Waves/0" gives "/Waves/0". The search starts
    // behind "stages/", which has 7 letters. For "stages/-" nothing is left, so guests can't add
    // or remove whole stages.
    const std::string inStage = part.substr(std::min(part.find('/', 7), part.size()));
    return BeginsWithAny(
               part, {"title", "description", "mainDifficulty", "supportsMultipleDifficulties",
                      "autoDifficulties", "allowedWeapons", "environment/", "gameplayParameters/",
                      "calmMusic", "combatMusic", "editorPlatform", "terrain/size", "terrain/holesIndex"}) ||
           (part.starts_with("stages/") && BeginsWithAny(inStage, {"/Waves", "/OtherDifficulties"}));
}

/// What players set on pages, and not what follows from their work on the ground.
bool IsSetByPlayers(const std::string& part) {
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
    if (BeginsWithAny(part, {"mainDifficulty", "supportsMultipleDifficulties", "autoDifficulties"}) ||
        IsAmong(MapRule::OfPlayers(), part))
        return {"Rules/Body/General"};
    if (IsAmong(MapRule::OfMatch, part) || IsAmong({MapRule::OfCrowd()}, part))
        return {"Rules/Body/Match"};
    if (BeginsWithAny(part, {"allowedWeapons", "gameplayParameters/allowedUnits"}))
        return {"Rules/Body/Match", "Rules/Body/Allowed"};
    // Stands after the special cases, which have the same beginning and would otherwise land here.
    if (part.starts_with("gameplayParameters/"))
        return {"Rules/Body/Mode"};
    return {};
}

// "stages/2/Waves/0" belongs to "stages/2", "environment/biome" to "environment", and "title" to
// itself.
std::string PieceAround(const std::string& part) {
    const std::size_t end = part.find('/');
    return part.substr(0, part.starts_with("stages/") ? part.find('/', end + 1) : end);
}

std::vector<std::string> PiecesOf(const World& map) {
    std::vector<std::string> pieces;
    // The stages go one by one, so that the longest piece limits each of them and not their sum.
    for (const Field& field : TableOf<World>().Fields())
        if (field.name != "stages")
            pieces.push_back(field.name);
    for (std::size_t stage = 0; stage < map.stages.size(); ++stage)
        pieces.push_back("stages/" + std::to_string(stage));
    return pieces;
}

}  // namespace

// Anyone may ask, but a copy of the map changes over the network only on the master's word.
void MapDraft::Describe(ClassOf<MapDraft>& it) {
    it.Remote("AskForMap", &MapDraft::AskForMap, From::Anyone);
    it.Remote("AskForChange", &MapDraft::AskForChange, From::Anyone);
    it.Remote("TakeChange", &MapDraft::TakeChange, From::Master);
    it.Remote("TakeMap", &MapDraft::TakeMap, From::Master);
}

void MapDraft::OnFirstFrame() {
    network->PlayerLeft.Add(*this,
                            [this](const RoomPlayer& leaver, Ending) { guestWork.Forget(leaver.number); });
    if (!network->Room().IsMaster())
        Call(To::Master, &MapDraft::AskForMap);
}

void MapDraft::OnFrame() {
    guestWork.Step();
    // While isSaveAwaited is set, the end of a writing isn't reported, as a newer save is to
    // answer instead.
    if (!isSaveAwaited && writing && writing->IsDone())
        Saved.Raise(FinishWriting());
}

void MapDraft::OnDestroyed() {
    // Takes the result, so that a failure still gets into the log, but raises no Saved.
    if (writing)
        FinishWriting();
}

// ---- Changing

void MapDraft::Ask(const std::string& part, const std::string& json) {
    // Noted before it is sent: alone, Send changes the map at once, and the state before would be
    // lost.
    if (Deeds::instance && isOpen && !isAlone && IsSetByPlayers(part))
        NoteDeed(part, json);
    Send(part, json);
}

void MapDraft::Send(const std::string& part, const std::string& json) {
    MapCopies::NoteWork();
    // Alone there is nobody to ask, so the change skips the master's checks and leaves no request.
    if (isAlone)
        return TakeChange(part, json);
    // Written down before the call, so that the answer finds it however soon it comes.
    requests.push_back({part, json, Game::Current()->clock.RealNow()});
    Call(To::Master, &MapDraft::AskForChange, part, json, removals);
}

World MapDraft::Expected() const {
    // What the master refuses is never answered.
    constexpr double Patience = 10;
    const double now = Game::Current()->clock.RealNow();
    World expected = map;
    // In the order in which they were asked, as a later one may build on an earlier one.
    for (const Request& request : requests)
        if (now < request.askedAt + Patience)
            WritePart(expected, request.part, request.json);
    return expected;
}

void MapDraft::NoteDeed(const std::string& part, const std::string& json) const {
    // What is added or removed moves its neighbours.
    const bool changesList = json.empty() || part.ends_with("/-");
    // Adding to "stages/0/Waves/-" is noted as a change of the whole list "stages/0/Waves",
    // because its old state restores every index. A plain value is noted by itself.
    const std::string whole = changesList ? part.substr(0, part.rfind('/')) : part;
    const World before = Expected();
    World after = before;
    if (!WritePart(after, part, json).empty())
        return;
    const Step step{whole, ReadPart(before, whole), ReadPart(after, whole), json.empty()};
    // Where nothing was before, no step is noted: sending an empty text back would mean a removal.
    if (!step.before.empty() && step.before != step.after)
        NoteStep(step, changesList ? "" : "map/" + part);
}

void MapDraft::NoteStep(const Step& step, const std::string& what) {
    // Both functions read through the instance and hold their own copy of the step, since they are
    // called long after this method has returned.
    const auto isAsLeft = [=] { return ReadPart(instance->Expected(), step.part) == step.after; };
    // Sends the old state back. After a removal that the map doesn't show yet, it returns false
    // and sends nothing, and once 2 seconds have passed since the step was noted it returns true,
    // still without sending.
    const auto takeBack = [=, at = Game::Current()->clock.RealNow()] {
        constexpr double Patience = 2;
        // The master takes no change of a list from who hasn't heard of the last removal.
        if (step.isRemoval && ReadPart(instance->map, step.part) == step.before)
            return Game::Current()->clock.RealNow() > at + Patience;
        // More may have been changed in the same go.
        NoteStep({step.part, ReadPart(instance->Expected(), step.part), step.before});
        // Comes after the opposite step is noted, which needs the state from before this change.
        // That way, taking back can be taken back as well.
        instance->Send(step.part, step.before);
        return true;
    };
    Deeds::instance->Note(
        {.isAsLeft = isAsLeft, .takeBack = takeBack, .what = what, .pages = PagesOf(step.part)});
}

// The master's own work is done at once, that of guests goes to guestWork, which OnFrame steps
// through.
bool MapDraft::DoForCaller(std::function<void()> work) {
    const int player = network->Caller().player;
    if (player != network->Room().Me().number)
        return guestWork.Take(player, std::move(work));
    work();
    return true;
}

void MapDraft::AskForChange(const std::string& part, const std::string& json, int knownRemovals) {
    const bool isMine = network->Caller().player == network->Room().Me().number;
    // A removal shifts the indices behind it, but adding at the end doesn't depend on them.
    const bool isInList = part.starts_with("stages/") && !part.ends_with("/-");
    // What waits takes the master's memory.
    if (!isMine && (!MayGuestsChange(part) || part.size() + json.size() > LongestPiece))
        return;
    // Compared when the work is done and not when it arrives. If two players remove wave 1 and
    // both know of 3 removals, the first makes it 4 and the second is dropped; otherwise it would
    // remove the wave that moved up.
    DoForCaller([=, this] {
        if (isOpen && (!isInList || knownRemovals == removals))
            Grant(part, json, isMine);
    });
}

void MapDraft::Grant(const std::string& part, const std::string& json, bool isMine) {
    // Tried on a copy. The master's own map changes in TakeChange, like everyone else's.
    World changed = map;
    std::string problem = WritePart(changed, part, json);
    // Measures the whole piece and not just the change, because Give sends it in one call and many
    // small additions could make it too long.
    if (problem.empty() && ReadPart(changed, PieceAround(part)).size() > LongestPiece)
        problem = "it would be too long";
    if (problem.empty())
        Call(To::All, &MapDraft::TakeChange, part, json);
    else if (isMine)
        LogWarning("The map's \"" + part + "\" can't be changed: " + problem);
}

void MapDraft::TakeChange(const std::string& part, const std::string& json) {
    // Those before it were refused.
    if (const auto answered = std::ranges::find_if(
            requests, [&](const Request& it) { return it.part == part && it.json == json; });
        answered != requests.end())
        requests.erase(requests.begin(), answered + 1);
    // Of a map that is still on its way, all parts will come.
    if (!WritePart(map, part, json).empty() || !isOpen)
        return;
    // Counted only for a removal that was written. A newcomer's count starts with the number that
    // TakeMap brings.
    removals += json.empty();
    ++changes;
    Changed.Raise(part);
}

// ---- Opening

std::vector<MapThing> MapDraft::Open(World record, bool isAsLeft) {
    // The things leave the record first, so the pieces are measured without them. A piece that is
    // too long throws before the draft is touched, and the map opened before stays.
    std::vector<MapThing> things = TakeThings(record);
    for (const std::string& piece : PiecesOf(record))
        if (ReadPart(record, piece).size() > LongestPiece)
            throw MapRefused(MapRefused::TooLarge);
    map = std::move(record);
    isOpen = true;
    goesOn = isAsLeft;
    // A map just opened has nothing unsaved.
    savedChanges = changes;
    Opened.Raise();
    // Those who asked before there was a map have been waiting for this.
    for (const int player : guests)
        Give(player);
    return things;
}

void MapDraft::AskForMap() {
    const int player = network->Caller().player;
    // Each player is served once. Who asks too early is only noted, and Open sends the map.
    if (guests.insert(player).second && isOpen)
        Give(player);
}

void MapDraft::Give(int player) {
    if (!network->Room().FindPlayer(player))
        return;
    // The stages are added at the end in their order, and so get the same indices as the master's.
    for (const std::string& piece : PiecesOf(map))
        Call(Receivers::Player(player), &MapDraft::TakeChange,
             piece.starts_with("stages/") ? "stages/-" : piece, ReadPart(map, piece));
    // Must come last: until then the newcomer's draft isn't open, and TakeChange writes parts
    // without raising Changed.
    Call(Receivers::Player(player), &MapDraft::TakeMap, removals, goesOn);
}

void MapDraft::TakeMap(int removalsSoFar, bool isAsLeft) {
    removals = removalsSoFar;
    isOpen = true;
    goesOn = isAsLeft;
    Opened.Raise();
}

// ---- Saving

World MapDraft::RecordWith(const std::vector<MapThing>& things) const {
    // Works on a copy, so the draft keeps its record without the things. It may throw MapRefused,
    // which Save catches.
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
    // Comes before the record is copied and the changes are counted. After them, the new version
    // would itself be a change that isn't saved.
    Change("version", map.version + 1);
    // A function that yields the files, called only in the task below. Without a draft of the
    // ground it yields none.
    const auto groundFiles = GroundDraft::instance ? GroundDraft::instance->Files()
                                                   : [] { return std::map<std::string, std::string>(); };
    World record;
    try {
        record = RecordWith(things);
    } catch (const MapRefused& refusal) {
        LogWarning(std::string("The map was not saved: ") + refusal.what());
        return Saved.Raise(false);
    }
    // The count that belongs to this copy, as players may go on building while it is written.
    changesWritten = changes;
    const auto place = PlaceForOwnMap(record.UID);
    // The task holds copies and doesn't touch the draft. An exception becomes the text that it
    // returns; an empty text means success.
    writing.emplace([record, place, groundFiles]() -> std::string {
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

bool MapDraft::FinishWriting() {
    const std::string problem = writing->Take();
    // Emptied, so that OnFrame doesn't report the same writing again.
    writing.reset();
    if (!problem.empty())
        LogWarning("The map was not saved: " + problem);
    else
        savedChanges = changesWritten;
    // With 12 changes at the time of saving and 15 by now, savedChanges becomes 12, and 3 are
    // still unsaved. After a failure it keeps its old value.
    return problem.empty();
}
