#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "game/world/map/MapRecords.h"

class WorldLine;

/// Draws the way of an escorted collector over the `MapTable`: from the gate of each stage past its way
/// points, always on to the nearest.
class EscortPathVisualizerController : public Component {
public:
    static void Describe(ClassOf<EscortPathVisualizerController>& it);

    static inline Instance<EscortPathVisualizerController> instance;

    /// Set by the scene.
    Ref<WorldLine> pathRenderer;

    /// Matches on that map have a collector to escort.
    static bool HasEscort(const MapRecords::World& map);
    /// Of two that are equally near, the earlier one comes first.
    static void AppendNearest(std::vector<Vector3>& way, std::vector<Vector3> points);

private:
    void OnCreated() override;

    void Draw();
};
