#include "game/editor/ground/GroundTool.h"

#include "game/editor/MapTable.h"
#include "game/editor/ground/GroundDraft.h"

namespace {

std::optional<Vector2> PlaceAlong(const Camera::Ray& ray) {
    const GroundDraft& ground = *GroundDraft::instance;
    const std::optional<Vector3> place = ground.table->GroundAlong(ray.origin, ray.direction);
    return place ? std::optional(ground.ToSheet(*place)) : std::nullopt;
}

}  // namespace

void GroundTool::Describe(ClassOf<GroundTool>& it) {
    it.Method("UndoHole", &GroundTool::UndoHole);
}

void GroundTool::Choose(Kind newKind, int newLayer) {
    kind = newKind;
    layer = newLayer;
    Release();
    Chosen.Raise();
}

bool GroundTool::Point(const Camera::Ray& ray) {
    return bool(PlaceAlong(ray));
}

void GroundTool::Press(const Camera::Ray& ray) {
    const bool isFirst = !std::exchange(isPressed, true);
    const std::optional<Vector2> place = PlaceAlong(ray);
    if (!place || kind == Kind::Select || kind == Kind::Photo)
        return;
    GroundDraft& ground = *GroundDraft::instance;
    if (kind == Kind::Hole) {
        if (!ground.Sheet().IsHole(*place) && (cut.empty() || cut.back() != *place)) {
            ground.Touch({.kind = GroundDab::Kind::Cut, .place = *place});
            cut.push_back(*place);
        }
        return;
    }

    // So often that it looks steady; the room has others to tell, too.
    constexpr float Pause = 1.0f / 30;
    saved = isFirst ? Pause : saved + FrameTime();
    if (saved < Pause)
        return;
    const float seconds = std::exchange(saved, 0.0f);
    constexpr float RaisedInASecond = 0.4f, ComesInASecond = 6;
    using Dab = GroundDab::Kind;
    const bool isRaising = kind == Kind::Raise || kind == Kind::Lower;
    const float force = kind == Kind::Paint ? paintForce : shapeForce;
    ground.Touch({.kind = kind == Kind::Raise    ? Dab::Raise
                          : kind == Kind::Lower  ? Dab::Lower
                          : kind == Kind::Smooth ? Dab::Smooth
                          : kind == Kind::Level  ? Dab::Level
                                                 : Dab::Paint,
                  .place = *place,
                  .radius = size,
                  .force = force * seconds * (isRaising ? RaisedInASecond : ComesInASecond),
                  .height = height,
                  .layer = layer});
}

void GroundTool::Release() {
    isPressed = false;
    saved = 0;
}

void GroundTool::UndoHole() {
    if (cut.empty())
        return;
    GroundDraft::instance->Touch({.kind = GroundDab::Kind::Mend, .place = cut.back()});
    cut.pop_back();
}
