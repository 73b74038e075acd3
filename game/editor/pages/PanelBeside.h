#pragma once

#include <vector>

#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

/// Finds the place in the world for a panel that belongs to something on the table. It faces the eyes, and
/// looks equally large from everywhere.
class PanelBeside {
public:
    struct Subject {
        Vector3 middle;
        /// Metres from there to its side.
        float side;
        bool isCarried;
    };
    struct Place {
        Vector3 position;
        Quaternion turn;
        /// Metres of one unit of the panel.
        float unit;
        /// From the subject to the panel.
        std::vector<Vector3> line;
    };

    /// For a panel of so many units. A fresh one is there at once, and doesn't glide there from the last
    /// place.
    Place Find(const Subject& subject, Vector2 units, bool isFresh);

private:
    /// Where its middle is `Seen` from the eyes, while they look at the subject.
    Vector2 FindWay(const Subject& subject, Vector2 size, bool isFresh);
    /// So far to the right and up for each metre ahead.
    Vector2 Seen(Vector3 direction) const;
    /// How far up the land ends that is seen there, so that no panel is where hands want to point.
    float SkyAbove(float reach, float width);
    float Aside(const Subject& subject, float usual, float low, Vector2 size) const;
    /// The share of the way to a panel with these corners at which nothing hides it.
    float NearestFree(const std::vector<Vector3>& corners);

    Vector3 eyes;
    Quaternion facing;
    /// In the last frame.
    Vector2 way;
    /// From the subject to the panel's lower end.
    float height = 0;
    /// By so many it stands nearer to the eyes than the subject, and above it.
    int steps = 0, rise = 0;
};
