#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/rooms/RoomData.h"
#include "engine/time/Routine.h"

/// The start of a level from the lobby: the master asks all others to take the room's rules and get its map,
/// and goes on when the last of them has, or after a minute and a half. Any player can write the room's
/// properties, so what counts is the copy that the master sends along.
class MapHandShake : public Component {
public:
    static void Describe(ClassOf<MapHandShake>& it);

    // For the master; others ask in vain.
    /// The room's properties name the level by now.
    void PreloadMap();
    void Cancel();

    /// From `PreloadMap`, or for the others from being asked, until the level is there or it was cancelled.
    bool IsUnderWay() const { return phase != Phase::Idle; }

    // On the master: numbers of players who are still here, in the order of their reports.
    std::vector<int> playersReady;
    std::vector<int> playersFailed;

    /// Any of the above.
    Event<> Changed;
    /// On the master: the level can be loaded. Who has not got the map by then gets it from the master there.
    Event<> AllReady;
    /// Also when the master has left.
    Event<> Cancelled;

private:
    enum class Phase { Idle, Announced, Asked, Loading };

    void OnCreated() override;

    Routine PreloadMapDelayed();
    void Ask(const Receivers& players);
    void AskNewcomer(int player);
    void KeepChoice();
    void OnPlayerLeft(const RoomPlayer& player, Ending why);
    void Note(int player, std::vector<int>& list);
    void Judge();
    void Go();
    Routine GetMapAndReport();
    void OnSceneChanged();

    void SetChoiceNetworked(const ValueTable& properties) { choice = properties; }
    void GetRoomProptertiesFromMasterNetworked();
    void SendMapReady(int player);
    void SendMapFailed(int player);
    void CancelPreloadNetworked();

    Phase phase = Phase::Idle;
    /// What the master has written into the room for this start.
    ValueTable choice;
    RoutineHandle asking, download;
};
