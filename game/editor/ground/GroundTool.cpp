/*
 * Turns a ray from the player's hand or mouse into touches of the ground, according to the chosen
 * job. Pointing draws a rim where the tool would work, and pressing sends touches to the draft,
 * which owns the sheet. Both find their place in the same way, so neither does anything to the
 * ground while the land changes its size. A pull lasts from the first press to the release, which
 * ends the stroke in the draft and forgets the saved time and the holes of that pull.
 */
#include "game/editor/ground/GroundTool.h"

#include <algorithm>
#include <cmath>

#include "engine/effects/WorldLine.h"
#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "game/editor/MapTable.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/things/EditorSelection.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

std::optional<Vector2> PlaceAlong(const Camera::Ray& ray) {
    const GroundDraft& ground = *GroundDraft::instance;
    // On the land that comes, it would be somewhere else.
    if (ground.IsChangingSize())
        return {};
    const std::optional<Vector3> place = ground.table->GroundAlong(ray.origin, ray.direction);
    return place ? std::optional(ground.ToSheet(*place)) : std::nullopt;
}

}  // namespace

void GroundTool::Describe(ClassOf<GroundTool>& it) {
    it.Field("rim", &GroundTool::rim);
}

void GroundTool::Choose(std::string_view name, int newLayer) {
    job = &GroundJob::Named(name);
    layer = newLayer;
    // A pull that is still held ends here, so its stroke doesn't go on with the new tool.
    Release();
    // Its panel would hide the land.
    if (!IsResting())
        EditorSelection::instance->Clear();
    Chosen.Raise();
}

// Gives a reference, so whoever sets the strength writes straight into the value of the tool in
// use.
float& GroundTool::Force() {
    return job->asksForHeight ? height : job->kind == GroundJob::Kind::Paint ? paintForce : shapeForce;
}

bool GroundTool::Point(const Camera::Ray& ray) {
    const std::optional<Vector2> place = PlaceAlong(ray);
    if (place && job->NeedsGround())
        ShowRim(*place);
    // True on any ground, even for a job that needs none and therefore shows no rim.
    return bool(place);
}

void GroundTool::ShowRim(Vector2 place) {
    constexpr int Corners = 40;
    constexpr float Above = 0.25f, Cell = 1.0f / GroundSheet::Cells;
    const GroundDraft& ground = *GroundDraft::instance;
    const bool isCell = job->kind == GroundJob::Kind::Hole;
    rim->points.clear();
    // The last corner repeats the first to close the line. A cell takes the offsets (0,0), (1,0),
    // (1,1), (0,1) and (0,0); a circle takes 41 points.
    for (int corner = 0; corner <= (isCell ? 4 : Corners); ++corner) {
        const float turn = float(corner) * 2 * Pi / Corners;
        const Vector2 point =
            isCell ? Vector2{std::floor(place.x / Cell) + float(corner % 4 == 1 || corner % 4 == 2),
                             std::floor(place.y / Cell) + float(corner % 4 >= 2)} *
                         Cell
                   : place + Vector2{std::cos(turn), std::sin(turn)} * size;
        // Lengths are shares of the width, so the land reaches to 2 with its right half and to 1
        // without. Points beyond are drawn on the edge.
        const float south = ground.table->right->object.IsActive() ? 2.0f : 1.0f;
        rim->points.push_back(ground.table->transform.PointToWorld(
            ground.ToWorld({std::clamp(point.x, 0.0f, 1.0f), std::clamp(point.y, 0.0f, south)}) +
            Vector3::Up * Above));
    }
    rim->SetEnabled(true);
    isPointing = true;
}

void GroundTool::OnFrame() {
    if (input->Get(Key::N).wentDown)
        Rest();
}

void GroundTool::OnLateFrame() {
    // The rim lasts only for frames in which it was pointed, so nobody has to say that pointing
    // has ended.
    if (rim && !std::exchange(isPointing, false))
        rim->SetEnabled(false);
}

void GroundTool::Press(const Camera::Ray& ray) {
    // Noted even if the ray misses the ground, so a photo is taken once per pull wherever it
    // points.
    const bool isFirst = !std::exchange(isPressed, true);
    const std::optional<Vector2> place = PlaceAlong(ray);
    if (job->kind == GroundJob::Kind::Photo && isFirst)
        MapPhotos::instance->Take();
    if (!place || !job->NeedsGround())
        return;
    GroundDraft& ground = *GroundDraft::instance;
    if (job->kind == GroundJob::Kind::Hole)
        return Cut(ray, *place);

    // So often that it looks steady; the room has others to tell, too.
    constexpr float Pause = 1.0f / 30;
    // The first press starts with a full pause and so works at once. Later, at 0.01 seconds a
    // frame, the fourth frame reaches the pause and its touch counts for 0.04 seconds, so the
    // strength doesn't depend on the frame rate.
    saved = isFirst ? Pause : saved + FrameTime();
    if (saved < Pause)
        return;
    const float seconds = std::exchange(saved, 0.0f);
    // Not taken from Force(), which gives the height for jobs that ask for one; the touch needs
    // both.
    const float force = job->kind == GroundJob::Kind::Paint ? paintForce : shapeForce;
    ground.Touch({.kind = job->touch,
                  .place = *place,
                  .radius = size,
                  .force = force * seconds * job->speed,
                  .height = height,
                  .number = layer});
}

void GroundTool::Cut(const Camera::Ray& ray, Vector2 place) {
    GroundDraft& ground = *GroundDraft::instance;
    // The ray goes on through a hole that this press has cut, but it means the land around that.
    const std::optional<Vector2> first = ground.SurfaceAlong(ray.origin, ray.direction);
    const auto isSameCell = [](Vector2 a, Vector2 b) {
        return GroundSheet::CellAt(a) == GroundSheet::CellAt(b);
    };
    if (ground.Sheet().IsHole(place) || std::ranges::any_of(cut, [&](Vector2 hole) {
            return isSameCell(hole, place) || (first && isSameCell(hole, *first));
        }))
        return;
    ground.Touch({.kind = GroundDab::Kind::Cut, .place = place});
    cut.push_back(place);
}

void GroundTool::Release() {
    isPressed = false;
    saved = 0;
    cut.clear();
    GroundDraft::instance->EndStroke();
}

void GroundTool::MendAll() {
    // Ends a running stroke first and its own afterwards, so that closing the holes is a stroke by
    // itself.
    Release();
    GroundDraft::instance->Touch({.kind = GroundDab::Kind::MendAll});
    Release();
}
