#include "game/editor/things/SnapPointController.h"

#include "engine/objects/Find.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"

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
    const Transform& now = piece.transform;
    const Quaternion back = now.Rotation().Inverse(), about = Quaternion::Euler(0, 180, 0);
    float nearest = Reach;
    std::optional<Company::Place> joined;
    for (const Ref<SnapPointController>& other : FindAll<SnapPointController>()) {
        const Ref<EditorActor> neighbour = other->object.GetAbove<EditorActor>();
        // Those that are carried along keep their places.
        if (!neighbour || &neighbour->object == &piece || neighbour->IsCarried())
            continue;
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
    }
    return joined;
}
