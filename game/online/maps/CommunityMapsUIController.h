#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/rooms/Allowance.h"
#include "engine/rooms/RoomData.h"
#include "engine/time/Routine.h"
#include "game/online/maps/MapParcel.h"
#include "game/world/map/MapFolder.h"

/// One map on its way; a routine can wait for it. It is done without having arrived or failed when another
/// one has taken its place, or the player has had enough.
class MapDownload {
public:
    bool IsDone() const { return work.IsDone(); }
    bool HasArrived() const { return state->hasArrived; }
    bool HasFailed() const { return !state->problem.empty(); }
    /// Why, in the player's language.
    const std::string& Problem() const { return state->problem; }
    /// The title under which this device's work on it was kept, since the player has gone on with it on
    /// another one. Mostly empty. Who has had enough too late has one, too.
    const std::string& Copy() const { return state->copy; }
    /// No service that answers has it.
    bool IsUnknown() const { return state->isUnknown || state->hasNoAnswer; }
    /// From 0 to 1.
    float Progress() const { return state->progress; }

private:
    friend class CommunityMapsUIController;
    struct State {
        bool hasArrived = false;
        std::string problem, copy;
        /// Then an older copy is better than none.
        bool hasNoAnswer = false, isUnknown = false;
        float progress = 0;
    };

    std::shared_ptr<State> state = std::make_shared<State>();
    RoutineHandle work;
};

/// Gets players' maps from the web service into the player's data, each whole or not at all:
///
///     const MapDownload map = CommunityMapsUIController::instance->LoadMapData(uid);
///     co_await map;
///     if (map.HasFailed())
///         ShowMessage(map.Problem());
///
/// It also keeps whoever follows a room into a map waiting until just that is here which the master plays.
class CommunityMapsUIController : public Component {
public:
    static void Describe(ClassOf<CommunityMapsUIController>&) {}

    static inline Instance<CommunityMapsUIController> instance;

    /// One at a time. The id may come from anybody. What was made here, or comes with the game, is taken as
    /// it is; of others' maps it is what the service has, or the copy on this device while nobody answers.
    /// With a version it is that and no other.
    MapDownload LoadMapData(const std::string& uid, const std::optional<MapVersion>& version = {});
    /// The same for one that a room plays, and its player hasn't asked for. It stays only for a while, and
    /// there is an end to how much of that rooms can have fetched.
    MapDownload LoadMapForRoom(const std::string& uid, const std::optional<MapVersion>& version);
    /// Deletes the oldest of those if they are too many by now.
    void DropOldMapsOfRooms();
    /// One that the service has from this player, who may have gone on with it on another device: the newer
    /// of both copies.
    MapDownload LoadOwnMap(const std::string& uid);
    /// For a match, whoever has made the map: what others can get, too. One's own may be newer, and stays; it
    /// is played only when the service has none. The version is then the one for `ChooseVersionToPlay`.
    MapDownload LoadMapForAll(const std::string& uid);
    /// Makes the same map a private one of the player's own, under a new id.
    MapDownload CloneMap(const std::string& uid, const std::string& newUid);
    /// Of a copy that isn't whole yet, nothing stays.
    void CancelDownload();
    /// The one that was asked for last.
    const MapDownload& Current() const { return current; }

    /// What is played is a draft that nobody else can get. It neither pays nor scores, or its maker could
    /// make it as easy as they like.
    static bool IsDraftPlayed();
    /// Why this game can't play what that editor has made; empty when it can.
    static std::string WhyTooNew(const std::string& editorVersion);

    /// The map that has arrived last.
    MapRecords::World thisWorld;

private:
    struct Order {
        std::string uid;
        std::optional<MapVersion> version;
        /// Where it goes.
        std::string saveUid;
        /// The service has it from this player.
        bool isOwn = false;
        /// Also of the player's own it is what others can get.
        bool isForAll = false;
        /// Its player hasn't asked for it.
        bool isForRoom = false;

        bool IsClone() const { return saveUid != uid; }
        bool operator==(const Order&) const = default;
    };

    void OnCreated() override;

    MapDownload Begin(const Order& order);
    Routine Load(Order order, MapDownload download);
    Routine Fetch(Order order, MapDownload download);
    /// A private map goes to the service each time that it is saved, and may still be on its way, or have
    /// been held up.
    Routine SendWhatIsMissing(MapRecords::World map);
    Routine TakeFromHere(MapRecords::World map, Order order, MapDownload download);
    Routine Store(Order order, MapParcel::ByName files, MapRecords::World original, MapDownload download);
    void Arrive(const MapRecords::World& map, MapDownload& download);
    Routine DropOld();
    bool MayRoomsFetch();
    /// The writing is over, or never began: tells of the work that was kept, or drops a needless copy of it.
    void EndReplacing();
    /// With the key of a text.
    static void Fail(const std::string& key, MapDownload& download);

    bool HasMapOfRoom(const std::string& scene);
    void OnSceneChanged();
    Routine FetchMapOfRoom(ValueTable map);
    /// Whether others can get it after all.
    Routine CheckDraft(ValueTable map);

    MapDownload current;
    /// What `current` was begun for.
    Order ordered;
    /// The id of the copy that `current` makes; else empty.
    std::string newCopy;
    /// One of the player's own, while `current` takes its place.
    struct OwnWork {
        MapRecords::World map;
        /// The id under which it is kept; empty when the service has it.
        std::string copy;
    };
    std::optional<OwnWork> replaced;
    RoutineHandle fetchingForRoom, checking, tidying;
    /// In bytes, of what rooms have fetched.
    std::optional<Allowance> fetchedForRooms;
    /// The map of a room that could not be had.
    ValueTable wasMissed;
};
