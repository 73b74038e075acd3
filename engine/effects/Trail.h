#pragma once

#include <deque>
#include <vector>

#include "engine/effects/LineLook.h"
#include "engine/objects/Component.h"

/// A band along the way that its object has come; it starts at the object.
class Trail : public Component, public LineLook {
public:
    static void Describe(ClassOf<Trail>& it);

    /// How far back it reaches.
    float seconds = 0.5f;
    /// Metres from one bend to the next, at least.
    float step = 0.1f;

    /// Forgets the way, as it should after a teleport.
    void Clear() { marks.clear(); }
    /// In the world, from the object backward.
    std::vector<Vector3> Points() const;
    /// Metres since it began, by which a repeated picture stays where it was laid.
    double Travelled() const;

private:
    struct Mark {
        Vector3 position;
        float age = 0;
        double travelled = 0;
    };

    void OnLateFrame() override;
    void OnDisabled() override { Clear(); }

    std::deque<Mark> marks;  // the newest first
};
