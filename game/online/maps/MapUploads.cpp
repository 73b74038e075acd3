#include "game/online/maps/MapUploads.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/content/Scenes.h"
#include "engine/objects/Scene.h"
#include "engine/text/Strings.h"
#include "game/editor/script/MapRule.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/online/maps/MapList.h"
#include "game/online/maps/MapParcel.h"
#include "game/online/maps/SmallPicture.h"
#include "game/online/service/Nick.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"
#include "game/world/map/MapFolder.h"

namespace {

constexpr const char *ArrivedPrefKey = "ArrivedMaps", *SentPrefKey = "SentMaps";
/// A service, and the maker's name as it stands there on each published map.
constexpr const char* MakerPrefKey = "MakerOfMaps";

/// What the preference holds of a map that has arrived. A service elsewhere doesn't have it.
std::string NoteOf(const MapRecords::World& map) {
    return map.UID + " " + std::to_string(map.version) + " " + WebApi::instance->Host();
}

std::vector<std::string> ReadNotes(const char* key) {
    std::vector<std::string> notes;
    Saved::Read(key, notes);
    return notes;
}

/// An answer may get lost, so each that was sent since the last one may have arrived.
void NoteSent(const MapRecords::World& map) {
    std::vector<std::string> notes = ReadNotes(SentPrefKey);
    AddOnce(notes, NoteOf(map));
    Saved::Write(SentPrefKey, notes);
}

/// Or another device's work of the same number would later count as this one's.
void ForgetSent(const MapRecords::World& map) {
    std::vector<std::string> notes = ReadNotes(SentPrefKey);
    std::erase(notes, NoteOf(map));
    Saved::Write(SentPrefKey, notes);
}

bool IsNoteHere(const std::string& note, const std::string& uid) {
    return note.starts_with(uid + " ") && note.ends_with(" " + WebApi::instance->Host());
}

/// Of this service. What others have still counts when the player comes back to them.
void ForgetNotes(const std::string& uid) {
    for (const char* key : {ArrivedPrefKey, SentPrefKey}) {
        std::vector<std::string> notes = ReadNotes(key);
        if (std::erase_if(notes, [&](const std::string& note) { return IsNoteHere(note, uid); }) > 0)
            Saved::Write(key, notes);
    }
}

/// Those of a map that this service may have from this device, or that came from there. It keeps a copy of
/// any other that is replaced, unless it is told of none at all. No version has the number 0.
std::vector<std::string> KnownVersions(const std::string& uid) {
    std::vector<std::string> versions;
    for (const char* key : {ArrivedPrefKey, SentPrefKey})
        for (const std::string& note : ReadNotes(key))
            if (const std::vector<std::string> words = Split(note, ' ');
                words.size() == 3 && words[0] == uid && words[2] == WebApi::instance->Host())
                versions.push_back(words[1]);
    if (versions.empty())
        versions.emplace_back("0");
    return versions;
}

std::vector<WebCall> SendPictures(const MapRecords::World& map, const MapParcel::ByName& files) {
    std::vector<WebCall> calls;
    for (const auto& [part, name] : MapParcel::PicturesOf(map))
        if (const auto file = files.find(name); file != files.end()) {
            const bool isForLists =
                name == map.terrain.thumbnailFileName || name == map.terrain.miniMapFileName;
            calls.push_back(WebApi::instance->Send(
                {.path = ServicePaths::Maps,
                 .query = {{"t", "saveimage"}, {"mapid", map.UID}, {"image", part}},
                 .files = {{"myImage", name, name.ends_with(".jpg") ? "image/jpg" : "image/png",
                            isForLists ? SmallPicture(file->second) : file->second}}}));
        }
    return calls;
}

WebCall SendRecord(const MapRecords::World& map, const std::string& modifiers, const std::string& record) {
    return WebApi::instance->Send(ServicePaths::Maps,
                                  {{"t", "save"},
                                   {"u", CoreUser::instance->GetNickName()},
                                   {"mapid", map.UID},
                                   {"mapname", map.title},
                                   {"mapdesc", map.description},
                                   {"maptype", map.mainGameMode},
                                   {"status", std::to_string(map.status)},
                                   {"hash", ""},
                                   {"difficulty", map.mainDifficulty},
                                   {"modifiers", modifiers},
                                   {"editorversion", map.editorVersion},
                                   {"multidiff", map.supportsMultipleDifficulties ? "1" : "0"},
                                   {"known", KnownVersions(map.UID)}},
                                  record);
}

WebCall AskForOwnMaps() {
    return WebApi::instance->Send(ServicePaths::Maps,
                                  {{"t", "listuser"}, {"u", CoreUser::instance->GetNickName()}});
}

}  // namespace

void MapUploads::OnCreated() {
    if (!instance)
        instance = *this;
}

void MapUploads::OnFirstFrame() {
    Game::Current()->scenes.Loaded.Add(*this, [this](const Scene& scene, SceneMode mode) {
        if (mode == SceneMode::Add || scene.Name() != CoreSceneLoader::MenuScene)
            return;
        telling.Stop();
        telling = Start(TellNewName());
    });
}

Routine MapUploads::TellNewName() {
    const std::string name = CoreUser::instance->GetNickName();
    const std::string told = WebApi::instance->Host() + " " + name;
    std::string before;
    Saved::Read(MakerPrefKey, before);
    // A store may tell the name only later.
    if (!HasName() || told == before || WebApi::instance->Host().empty() || OwnMaps().empty())
        co_return;
    const WebCall list = AskForOwnMaps();
    co_await list;
    const auto there = FetchedList<wsMapInfo>(list.Reply());
    if (!there)
        co_return;
    for (const std::string& uid : OwnMaps()) {
        const std::optional<MapRecords::World> map = FindMap(uid);
        const auto listed = std::ranges::find(*there, uid, &wsMapInfo::MapId);
        // What another device has deleted there stays so, and what has the name needn't go again.
        if (!map || map->status == 0 || !HasArrived(*map) || listed == there->end() ||
            listed->UserName == name)
            continue;
        const MapParcel::ByName files = MapParcel::FilesHere(*map);
        const auto record = files.find(uid + ".txt");
        if (record == files.end())
            continue;
        const WebCall call = lines[uid].record = SendRecord(*map, ModifiersOf(*map), record->second);
        co_await call;
        // It is told the next time.
        if (const auto problem = FindObjection(call.Reply()); problem && problem->MayPass())
            co_return;
    }
    Saved::Write(MakerPrefKey, told);
}

bool MapUploads::HasArrived(const MapRecords::World& map) {
    return Contains(ReadNotes(ArrivedPrefKey), NoteOf(map));
}

bool MapUploads::HasArrivedOnce(const std::string& uid) {
    return std::ranges::any_of(ReadNotes(ArrivedPrefKey),
                               [&](const std::string& note) { return IsNoteHere(note, uid); });
}

void MapUploads::NoteArrival(const MapRecords::World& map) {
    ForgetNotes(map.UID);
    std::vector<std::string> notes = ReadNotes(ArrivedPrefKey);
    notes.push_back(NoteOf(map));
    Saved::Write(ArrivedPrefKey, notes);
}

void MapUploads::ForgetArrival(const std::string& uid) {
    ForgetNotes(uid);
}

WebCall MapUploads::Stop(const std::string& uid) {
    Line& line = lines[uid];
    line.next.Stop();
    line.underWay.Stop();
    // The records of other maps go the next time.
    telling.Stop();
    return std::exchange(line.record, {});
}

MapUpload MapUploads::Send(const MapRecords::World& map, const std::string& modifiers) {
    Line& line = lines[map.UID];
    line.next.Stop();
    MapUpload upload;
    upload.work = line.next = Start(Bring(map, modifiers, upload));
    return upload;
}

Routine MapUploads::Bring(MapRecords::World map, std::string modifiers, MapUpload upload) {
    const MapParcel::ByName files = MapParcel::FilesHere(map);
    const auto record = files.find(map.UID + ".txt");
    if (record == files.end()) {
        upload.state->problem = ServiceProblem{.key = MapRefused::Missing};
        co_return;
    }
    // Pictures of two versions would wait for the same record. And if each save stopped the last one, none
    // would ever get through a slow line.
    Line& line = lines[map.UID];
    co_await line.underWay;
    line.underWay = std::exchange(line.next, {});
    if (HasArrived(map)) {
        upload.state->hasArrived = true;
        co_return;
    }
    const std::vector<WebCall> pictures = SendPictures(map, files);
    for (const WebCall& call : pictures) {
        co_await call;
        if ((upload.state->problem = FindObjection(call.Reply())))
            co_return;
    }
    // Also if the answer is lost, others may have it.
    NoteUploadedMap(map.UID);
    const WebCall call = line.record = SendRecord(map, modifiers, record->second);
    NoteSent(map);
    co_await call;
    if (const auto problem = upload.state->problem = FindObjection(call.Reply())) {
        if (!problem->WasSilent())
            ForgetSent(map);
        if (problem->status == ServiceProblem::Taken)
            co_await FindOwner(map.UID, upload);
        co_return;
    }
    NoteArrival(map);
    upload.state->hasArrived = true;
    if (const std::string copy = FetchedHeader(call.Reply(), "X-Kept-Copy"); !copy.empty())
        Start(TellOfCopy(map.title, copy));
}

Routine MapUploads::TellOfCopy(std::string title, std::string copy) {
    // There it is among the player's maps.
    co_await Until([] { return bool(MainMenuController::instance); });
    MainMenuController::instance->ShowMessage(WithoutTags(title), WithoutTags(Filled("MapWasKept", copy)));
}

// Also a title can be taken, or the player's name.
Routine MapUploads::FindOwner(std::string uid, MapUpload upload) {
    const WebCall own = AskForOwnMaps();
    const WebCall record = MapParcel::AskForRecord(uid);
    co_await own;
    co_await record;
    const auto maps = FetchedList<wsMapInfo>(own.Reply());
    upload.state->isIdTaken =
        maps && !std::ranges::count(*maps, uid, &wsMapInfo::MapId) && FetchedText(record.Reply());
}
