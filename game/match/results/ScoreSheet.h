#pragma once

struct RoomPlayer;

/// What a player has achieved in this match, as the player's properties say. What is missing there, or is no
/// number, counts nothing. Where each is on their own, others' works count only as far as they can have found
/// and earned the minerals for them.
struct ScoreSheet {
    static ScoreSheet Of(const RoomPlayer& player);

    int kills = 0, deaths = 0;
    // Points. Each is a whole number, so that what is shown adds up to the total.
    double combat = 0, minerals = 0;
    double structures = 0, units = 0;
    double upgrades = 0, repairs = 0, recycling = 0;

    double Army() const { return structures + units; }
    double Technology() const { return upgrades + repairs + recycling; }
    double Total() const { return combat + minerals + Army() + Technology(); }

private:
    void Limit(double found, double spent);
};
