#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Sends the agent on its object from stop to stop, and tells its animator how fast it goes.
class Rounds : public Component {
public:
    static void Describe(ClassOf<Rounds>& it);

    /// In the world.
    std::vector<Vector3> stops;

    int Arrivals() const { return arrivals; }

private:
    void OnFrame() override;

    int arrivals = 0;
};
