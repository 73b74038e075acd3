#include "game/editor/things/SnapPointController.h"

#include "engine/objects/Find.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"

namespace {

/// Those of other pieces. What is carried along keeps its place.
std::vector<Ref<SnapPointController>> PointsAround(const SceneObject& piece) {
    std::vector<Ref<SnapPointController>> points = FindAll<SnapPointController>();
    std::erase_if(points, [&](const Ref<SnapPointController>& point) {
        const Ref<EditorActor> neighbour = point->object.GetAbove<EditorActor>();
        return !neighbour || &neighbour->object == &piece || neighbour->IsCarried();
    });
    return points;
}

}  // namespace

void SnapPointController::OnFirstFrame() {
    if (!WorldEditor::instance)
        object.Destroy();
}

std::optional<Company::Place> SnapPointController::JoinFrom(const SceneObject& piece,
                                                            const Company::Place& wanted) {
    constexpr float Reach = 0.05f;
    const std::vector<Ref<SnapPointController>> own = piece.GetAllBelow<SnapPointController>();
    if (own.empty())
        return {};
    // While it is in a hand, its look shows where it would go.
    const Transform& now = piece.FindChild("Look")->transform;
    const Quaternion back = now.Rotation().Inverse(), about = Quaternion::Euler(0, 180, 0);
    float nearest = Reach;
    std::optional<Company::Place> joined;
    for (const Ref<SnapPointController>& other : PointsAround(piece))
        for (const Ref<SnapPointController>& point : own) {
            const Vector3 arm = back * (point->transform.Position() - now.Position());
            const Vector3 there = wanted.position + wanted.rotation * arm;
            const float distance = Distance(there, other->transform.Position());
            if (distance >= nearest)
                continue;
            nearest = distance;
            const Quaternion turn =
                other->transform.Rotation() * about * (back * point->transform.Rotation()).Inverse();
            joined = {other->transform.Position() - turn * arm, turn, wanted.scale};
        }
    return joined;
}

SnapPointController::Meeting SnapPointController::MeetingOf(const SceneObject& piece) {
    constexpr float Near = 0.1f, Touching = 0.001f;
    const std::vector<Ref<SnapPointController>> own = piece.GetAllBelow<SnapPointController>();
    Meeting meeting;
    if (own.empty())
        return meeting;
    for (const Ref<SnapPointController>& other : PointsAround(piece))
        for (const Ref<SnapPointController>& point : own) {
            const float distance = Distance(point->transform.Position(), other->transform.Position());
            if (distance > Near)
                continue;
            meeting.isJoined |= distance < Touching;
            meeting.points.push_back(other->transform.Position());
            break;
        }
    return meeting;
}
