#pragma once

#include <vector>

#include "engine/maths/Colour.h"
#include "engine/objects/Component.h"

class MultiToolPointer;
class WorldLine;

/// All that the multitool draws: its beam, the tip, and a line on the ground for lasso and patrol.
class MultitoolBeam : public Component {
public:
    static void Describe(ClassOf<MultitoolBeam>& it);

    // Set by the template.
    Ref<WorldLine> lineRenderer, WaypointslineRenderer;
    Ref<MultiToolPointer> tip;
    Colour pointerColor, outOfReachColor;

    /// Without a tip, until that is shown too.
    void Show(Vector3 from, Vector3 to, bool isInReach);
    /// At the beam's end, lying on a surface with this normal.
    void ShowTip(Vector3 normal);
    void Hide();

    /// Just above these points; none hide it.
    void ShowRoute(std::vector<Vector3> points, float width);
};
