#pragma once

#include <map>

struct RoomPlayer;

/// What each player has found in this match: deposits, crates, and units that can be recycled. Every peer
/// hears it from the master, so it can tell how much a player's own word on their works can be worth.
class FoundMinerals {
public:
    void Note(int player, int minerals);
    /// Of somebody who was here before this peer, as their score says.
    void Believe(int person, int minerals);
    double Of(const RoomPlayer& player) const;

private:
    std::map<int, double> byPerson;
};
