/*
 * Sets the points, widths and colours of two lines and places the tip. ShowTip has to follow Show,
 * since it reads the ends of the beam from the line, and Show hides the tip again. The route is
 * independent of both: Hide leaves it alone. The beam flag of the WeaponNetManager is switched
 * together with the beam.
 */
#include "game/command_ui/multitool/MultitoolBeam.h"

#include <algorithm>

#include "engine/effects/WorldLine.h"
#include "game/command_ui/multitool/MultiToolPointer.h"
#include "game/weapons/carrying/WeaponNetManager.h"

void MultitoolBeam::Describe(ClassOf<MultitoolBeam>& it) {
    it.Field("lineRenderer", &MultitoolBeam::lineRenderer);
    it.Field("WaypointslineRenderer", &MultitoolBeam::WaypointslineRenderer);
    it.Field("tip", &MultitoolBeam::tip);
    it.Field("pointerColor", &MultitoolBeam::pointerColor);
    it.Field("outOfReachColor", &MultitoolBeam::outOfReachColor);
}

void MultitoolBeam::Show(Vector3 from, Vector3 to, bool isInReach) {
    constexpr float Width = 0.004f, Widening = 0.002f;
    lineRenderer->SetEnabled(true);
    object.Get<WeaponNetManager>()->hasBeam = true;
    lineRenderer->points = {from, to};
    lineRenderer->colour = isInReach ? pointerColor : outOfReachColor;
    // Beam and tip grow with the distance, so that they look the same near and far.
    lineRenderer->startWidth = Width * transform.WorldScale().x;
    // At 10 metres the far end is 0.02 wide. At a scale of 1 the start is 0.004, so up to 2 metres
    // the beam is equally wide throughout.
    lineRenderer->endWidth = std::max(lineRenderer->startWidth, Widening * Distance(from, to));
    tip->object.SetActive(false);
}

void MultitoolBeam::ShowTip(Vector3 normal) {
    constexpr float Smallest = 0.15f, Growth = 0.045f, Lift = 0.05f;
    const Vector3 from = lineRenderer->points.front(), to = lineRenderer->points.back();
    // The least size holds up to about 3.3 metres; at 10 it is 0.45.
    const float size = std::max(Smallest, Growth * Distance(from, to));
    tip->object.SetActive(true);
    tip->transform.SetPlace(to + normal * Lift, Quaternion::FromTo(Vector3::Up, normal));
    // Divided by the parent's scale, which would otherwise multiply it: 0.45 under a scale of 3
    // becomes 0.15.
    tip->transform.SetLocalScale(Vector3::One * (size / tip->object.Parent()->transform.WorldScale().x));
}

void MultitoolBeam::Hide() {
    lineRenderer->SetEnabled(false);
    object.Get<WeaponNetManager>()->hasBeam = false;
    tip->object.SetActive(false);
}

void MultitoolBeam::ShowRoute(std::vector<Vector3> points, float width) {
    // The list is this method's own copy, so the caller's points stay where they are.
    for (Vector3& point : points)
        point.y += 0.1f;
    WaypointslineRenderer->SetEnabled(points.size() > 1);
    WaypointslineRenderer->startWidth = WaypointslineRenderer->endWidth = width;
    WaypointslineRenderer->points = std::move(points);
}
