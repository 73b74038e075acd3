#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/time/Routine.h"
#include "engine/web/WebCall.h"
#include "game/online/service/Fetched.h"
#include "game/world/map/MapRecords.h"

/// A map on its way to the web service. Copies share it; a routine can wait for it.
class MapUpload {
public:
    bool IsDone() const { return work.IsDone(); }
    /// The service has all of it. Otherwise it has what it had before.
    bool HasArrived() const { return state->hasArrived; }
    /// Why it hasn't. None when it was stopped, or a newer version has taken its place.
    const std::optional<ServiceProblem>& Problem() const { return state->problem; }
    /// Somebody else's map has this one's id there, so it needs another.
    bool IsIdTaken() const { return state->isIdTaken; }

private:
    friend class MapUploads;
    struct State {
        bool hasArrived = false, isIdTaken = false;
        std::optional<ServiceProblem> problem;
    };

    std::shared_ptr<State> state = std::make_shared<State>();
    RoutineHandle work;
};

/// Brings maps that were made here to the web service, as they lie on this device: the pictures first and the
/// record last, with which all of it takes its place there. It is one of the managers, and goes on when the
/// player leaves the editor.
class MapUploads : public Component {
public:
    static void Describe(ClassOf<MapUploads>&) {}

    static inline Instance<MapUploads> instance;

    /// The files are read now. What is on its way of this map arrives first, and only the newest version
    /// follows it. `modifiers` is what lists tell of the map's rules.
    MapUpload Send(const MapRecords::World& map, const std::string& modifiers);
    /// Whether the service that is used now has this version of it.
    static bool HasArrived(const MapRecords::World& map);
    /// This device has brought some version of it there, or got it from there as the player's own.
    static bool HasArrivedOnce(const std::string& uid);
    static void NoteArrival(const MapRecords::World& map);
    /// The service has lost it.
    static void ForgetArrival(const std::string& uid);
    /// Before it is deleted, or it would come back. A record that has set out can't be called back: delete
    /// the map once this is done.
    WebCall Stop(const std::string& uid);

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    /// Published maps stand under the maker's name, so whoever has taken another one brings their records
    /// once more.
    Routine TellNewName();
    Routine Bring(MapRecords::World map, std::string modifiers, MapUpload upload);
    /// What another device has made of it has become a map of its own there.
    Routine TellOfCopy(std::string title, std::string copy);
    Routine FindOwner(std::string uid, MapUpload upload);

    struct Line {
        RoutineHandle underWay, next;
        /// That was sent last.
        WebCall record;
    };
    /// By the ids of the maps.
    std::map<std::string, Line> lines;
    RoutineHandle telling;
};
