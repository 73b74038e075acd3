#include "game/editor/draft/MapCopies.h"

#include <algorithm>
#include <functional>

#include "engine/Game.h"
#include "engine/data/Image.h"
#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/draft/KeptMaps.h"
#include "game/editor/draft/LostWork.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/draft/NewcomersLine.h"
#include "game/editor/draft/OldPhotos.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/SavedGround.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/menu/MainMenuController.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/OwnCopy.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

namespace {

constexpr std::size_t LengthOfPiece = 16'000;
constexpr int PiecesOnTheWay = 4;
/// Of what a guest takes: a record, its pictures, and some to spare.
constexpr std::size_t MostOfGuest = 64 << 20, MostFilesOfGuest = 16;
/// The map of a scene gets another id when its own turns out to be taken. More would only fill disks.
constexpr std::size_t MostIdsOfScene = 3;
constexpr double PatienceWithGuests = 30;

std::size_t HashOfBytes(const std::string& bytes) {
    return std::hash<std::string>()(bytes);
}

std::size_t SizeOf(const std::map<std::string, std::string>& files) {
    std::size_t size = 0;
    for (const auto& [name, bytes] : files)
        size += bytes.size();
    return size;
}

/// Cut off with its sender, it would keep everybody from downloading the map.
bool IsHalfPicture(const std::string& name, const std::string& bytes) {
    if (std::ranges::find(OtherSizes::Files, name) != std::end(OtherSizes::Files))
        return false;
    try {
        Image::DecodeAtMost(bytes, name, MapLimits::PictureSide);
        return false;
    } catch (const std::exception&) {
        return true;
    }
}

}  // namespace

void MapCopies::Describe(ClassOf<MapCopies>& it) {
    it.Remote("TakePiece", &MapCopies::TakePiece, From::Master);
    it.Remote("NotePiece", &MapCopies::NotePiece, From::Anyone);
    it.Remote("TakeCopy", &MapCopies::TakeCopy, From::Master);
    it.Remote("NoteCopy", &MapCopies::NoteCopy, From::Anyone);
    it.Remote("AskForCopy", &MapCopies::AskForCopy, From::Anyone);
    it.Remote("RefuseCopy", &MapCopies::RefuseCopy, From::Master);
}

void MapCopies::OnFirstFrame() {
    // A room may open one map after the other, each in a scene of its own.
    idsOfScene->clear();
    // By then the menu has opened its first page.
    constexpr float Soon = 0.5f;
    if (*news)
        Delay(Soon, &MapCopies::TellInMenu);
    network->PlayerInScene.Add(*this, [this](int player) {
        // In a match they have come with it, or have asked.
        if (MapDraft::instance)
            GiveTo(player);
    });
    network->RoomLeft.Add(*this, &MapCopies::OnRoomLeft);
    network->RoomEntered.Add(*this, [] {
        *hasWorked = false;
        idsOfScene->clear();
        *editorMemory = {};
    });
    network->MasterChanged.Add(*this, [this] {
        KeepTried(TriedMap());
        if (*news)
            (*news)->hasMasterLeft = true;
    });
    network->PlayerLeft.Add(*this, [this](const RoomPlayer& leaver, Ending) { guests.erase(leaver.number); });
}

void MapCopies::OnFrame() {
    for (auto& [player, guest] : guests)
        SendOn(player, guest);
    if (writing && writing->IsDone()) {
        if (std::exchange(writing, std::nullopt)->Take())
            Call(To::Master, &MapCopies::NoteCopy);
        if (CommunityMapsUIController::instance)
            CommunityMapsUIController::instance->DropOldMapsOfRooms();
        isAsking = false;
    }
}

void MapCopies::OnDestroyed() {
    if (writing)
        writing->Take();
}

// ---- Giving

void MapCopies::Give(const MapRecords::World& map) {
    Collect(map);
    for (const auto& [number, player] : network->Room().Players())
        if (player.isInScene)
            GiveTo(number);
}

void MapCopies::Collect(const MapRecords::World& map) {
    files.clear();
    const MapRecords::WorldTerrain& ground = map.terrain;
    for (const std::string& name :
         {map.UID + ".txt", ground.miniMapFileName, ground.thumbnailFileName, ground.shadowMapFileNameR,
          ground.shadowMapFileNameL, ground.heightMapFileNameR, ground.heightMapFileNameL,
          ground.splatMapFileNameR, ground.splatMapFileNameL})
        if (const std::optional<std::string> bytes = ReadMapFile(map.UID, name, MapLimits::PictureBytes))
            files[name] = *bytes;
    // Only who goes on with it needs those.
    if (MapDraft::instance || !TriedMap().empty())
        AddOtherSizes(files, map.UID);
}

bool MapCopies::HaveAll() const {
    const double now = Game::Current()->clock.RealNow();
    return std::ranges::all_of(guests, [&](const auto& entry) {
        return entry.second.state == Guest::State::Done || entry.second.patience < now;
    });
}

void MapCopies::GiveTo(int player) {
    if (!network->Room().IsMaster() || player == network->Room().Me().number || files.empty())
        return;
    Guest& guest = guests[player];
    for (const Piece& piece : std::exchange(guest.pieces, {}))
        guest.has.erase(piece.name);
    for (const auto& [name, bytes] : files) {
        const std::size_t hash = HashOfBytes(bytes);
        if (std::exchange(guest.has[name], hash) == hash)
            continue;
        for (std::size_t at = 0; at == 0 || at < bytes.size(); at += LengthOfPiece)
            guest.pieces.push_back({name, bytes.substr(at, LengthOfPiece), at == 0});
    }
    guest.state = Guest::State::Getting;
    guest.patience = Game::Current()->clock.RealNow() + PatienceWithGuests;
}

void MapCopies::SendOn(int player, Guest& guest) {
    if (guest.state != Guest::State::Getting)
        return;
    while (!guest.pieces.empty() && guest.unanswered < PiecesOnTheWay && IsNewcomersLineFree()) {
        const Piece piece = std::move(guest.pieces.front());
        guest.pieces.pop_front();
        ++guest.unanswered;
        UseNewcomersLine(piece.bytes.size());
        Call(Receivers::Player(player), &MapCopies::TakePiece, piece.name, piece.bytes, piece.isFirst);
    }
    if (!guest.pieces.empty())
        return;
    guest.state = Guest::State::Writing;
    std::vector<std::string> names;
    for (const auto& [name, bytes] : files)
        names.push_back(name);
    Call(Receivers::Player(player), &MapCopies::TakeCopy, names);
}

void MapCopies::NotePiece() {
    if (const auto guest = guests.find(network->Caller().player); guest != guests.end())
        guest->second.unanswered = std::max(guest->second.unanswered - 1, 0);
}

void MapCopies::NoteCopy() {
    const auto guest = guests.find(network->Caller().player);
    if (guest != guests.end() && guest->second.state == Guest::State::Writing)
        guest->second.state = Guest::State::Done;
}

// In the editor newcomers get it unasked. A match may be on a version that the web service has no longer.
void MapCopies::AskForCopy() {
    const int player = network->Caller().player;
    // Not what the room says, where a guest could name any map of this player.
    const ValueTable played = WorldBuilder::instance ? WorldBuilder::instance->mapOfRoom : ValueTable();
    const std::string uid = RoomKeys::MapUID.In(played).value_or("");
    if (const auto map = files.empty() && !uid.empty() ? FindMap(uid, VersionOfMap(played)) : std::nullopt)
        Collect(*map);
    if (uid.empty() || files.empty() || guests.contains(player))
        return Call(Receivers::Player(player), &MapCopies::RefuseCopy);
    GiveTo(player);
}

// ---- Getting

Routine MapCopies::AskForPlayed() {
    constexpr double Patience = 60;
    const Clock& clock = Game::Current()->clock;
    const double end = clock.RealNow() + Patience;
    isAsking = true;
    Call(To::Master, &MapCopies::AskForCopy);
    co_await Until([this, end, &clock] { return !isAsking || clock.HasReachedReal(end); });
}

void MapCopies::TakePiece(const std::string& name, const std::string& bytes, bool isFirst) {
    Call(To::Master, &MapCopies::NotePiece);
    const bool isOneMore = !received.contains(name) && received.size() >= MostFilesOfGuest;
    if (!IsFileName(name) || isOneMore || SizeOf(received) + bytes.size() > MostOfGuest)
        return;
    std::string& file = received[name];
    if (isFirst)
        file.clear();
    file += bytes;
}

void MapCopies::TakeCopy(const std::vector<std::string>& names) {
    std::erase_if(received, [&](const auto& file) { return !Contains(names, file.first); });
    const auto record =
        std::ranges::find_if(received, [](const auto& file) { return file.first.ends_with(".txt"); });
    if (record == received.end())
        return;
    const std::string uid = record->first.substr(0, record->first.size() - std::string_view(".txt").size());
    if (record->second.size() > MapLimits::RecordBytes ||
        (!idsOfScene->contains(uid) && idsOfScene->size() >= MostIdsOfScene))
        return LogWarning("The map of the master was not kept: it sends too much");
    idsOfScene->insert(uid);
    try {
        MapRecords::World map = MapRecords::World::LoadFromJSON(record->second);
        map.UID = uid;
        TameMap(map);
        writing.emplace([files = received, place = PlaceForDraft(uid, MapVersion(map))] {
            try {
                place(files);
                return true;
            } catch (const std::exception&) {
                return false;
            }
        });
        // Who has only joined a match may be in one that leads to no editor.
        if (MapDraft::instance || *hasWorked)
            NoteTriedMap(uid);
        if (MapDraft::instance)
            MapDraft::instance->NoteSaved();
    } catch (const std::exception& error) {
        LogWarning(std::string("The map of the master was not kept: ") + error.what());
    }
}

void MapCopies::Keep(const std::vector<MapThing>& things) {
    // Who has only looked in leaves the map to its makers.
    if (!*hasWorked)
        return;
    // A copy from the master that is still being written would replace it.
    if (writing)
        std::exchange(writing, std::nullopt)->Take();
    MapDraft& draft = *MapDraft::instance;
    draft.GoOnAlone();
    const std::string old = draft.Map().UID;
    GroundDraft::instance->CatchUp();
    WholeMap map{draft.Map(), GroundDraft::instance->Sheet()};
    PutThings(map.record, things);
    const std::string uid = IdToKeep(map);
    draft.Change("title", FreeTitle(draft.Map().title, uid));
    draft.Change("UID", uid);
    // The host's goes on as the host's, and may be published.
    draft.Change("status", 0);
    *news = {draft.Map().title};
    // Saving writes only the pictures that were touched since, and may be cut short.
    Files whole = received;
    whole.erase(old + ".txt");
    std::erase_if(whole, [](const auto& file) { return IsHalfPicture(file.first, file.second); });
    try {
        MapRecords::World record = draft.RecordWith(things);
        // As the save that follows. Who goes on with it makes another one.
        ++record.version;
        whole[uid + ".txt"] = MapRecords::World::ToJSON(record);
        PlaceForOwnMap(uid)(whole);
        (*news)->isKept = true;
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
    draft.Save(things);
    NoteOldPhotos(draft.Map());
    if ((*news)->isKept)
        NoteKept(old, uid, draft.Map().version);
}

void MapCopies::OnRoomLeft(Ending why) {
    const std::string tried = TriedMap();
    // From then on it is a map like any other.
    NoteTriedMap("");
    // The service runs on the computer of some hosts, and goes with them.
    const bool isHostGone = why == Ending::Lost || why == Ending::ServiceEnded;
    if (isHostGone && !Contains(OwnMaps(), tried))
        KeepTried(tried);
}

// At once, since the scene may be about to end, and with it all that takes longer.
void MapCopies::KeepTried(const std::string& old) {
    // In the editor there is more of it than on the disk, and `WorldEditor` keeps that.
    const bool isEdited = MapDraft::instance && MapDraft::instance->IsOpen();
    if (isEdited || old.empty() || !std::exchange(*hasWorked, false))
        return;
    if (writing)
        std::exchange(writing, std::nullopt)->Take();
    const std::optional<MapRecords::World> map = FindMap(old);
    if (!map)
        return;
    *news = {map->title};
    try {
        WholeMap whole{*map, ReadGround(*map)};
        ReadOtherSizes(whole.ground, old);
        const std::string uid = IdToKeep(whole);
        PlaceForOwnMap(uid)(FilesOfOwnCopy(*map, uid));
        NoteKept(old, uid, map->version);
        *news = {ReadMap(uid).title, true};
    } catch (const std::exception& error) {
        LogWarning(std::string("The map of the master was not kept: ") + error.what());
    }
}

std::string MapCopies::TakeNews() {
    const std::optional<News> taken = std::exchange(*news, std::nullopt);
    if (!taken)
        return "";
    return taken->isKept ? Filled("KeptMap", WithoutTags(taken->title))
                         : LocalizationManager::GetText("MapNotSaved");
}

void MapCopies::TellInMenu() {
    if (!MainMenuController::instance || !*news)
        return;
    MainMenuController& menu = *MainMenuController::instance;
    const std::string title = WithoutTags((*news)->title);
    const std::string why = (*news)->hasMasterLeft ? LocalizationManager::GetText("MasterLeft") + " " : "";
    if ((*news)->isKept)
        menu.PrepareTab(MainMenuController::Section::Editor, "My maps");
    menu.ShowMessage(title, why + TakeNews());
}
