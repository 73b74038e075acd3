#pragma once

#include <optional>
#include <vector>

#include "engine/physics/Bounds.h"
#include "game/editor/draft/MapThings.h"

class MapTable;

/// Finds where a new thing may stand: on open land near to where the player looks, beside what lies there.
/// All places are those of the played world.
class FreePlace {
public:
    explicit FreePlace(const MapTable& table) : table(table) {}

    /// A place in any case, however full the land is.
    Vector3 For(const MapThing& thing) const;

private:
    /// So much of it is seen without turning the head, or moving the menu of the window away.
    enum class Shown { Hardly, Foot, Whole };
    /// In the order in which they are given up.
    struct Wish {
        Bounds size;
        bool isSeenApart, isBesideZones;
        Shown shown;
        bool isOnFloor;
    };
    /// What lies in the land.
    struct Taken {
        Bounds reach;
        /// A zone may cover all of the land.
        std::optional<Bounds> middleOfZone;
    };
    struct Others {
        std::vector<Taken> taken;
        /// On which the new thing can stand.
        std::vector<Bounds> floors;
    };

    Others Look(bool findsFloors) const;
    std::optional<Vector3> Near(Vector3 base, const Wish& wish, const Others& others) const;
    /// As far as the thing reaches there is land, nothing solid stands there or hangs above it, and it is no
    /// slope.
    bool IsOpen(Vector3 ground, const Bounds& thing) const;
    Vector3 LandInSight() const;
    /// Nothing hides it from this player.
    bool IsInSight(Vector3 place) const;
    bool IsShown(const Bounds& body) const;

    const MapTable& table;
};
