#include "game/editor/pages/PanelBeside.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <optional>

#include "engine/Game.h"
#include "engine/objects/SceneObject.h"
#include "engine/panels/Canvas.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/hands/HandSign.h"

namespace {

/// So small is a unit at any distance that its text can be read.
constexpr float UnitsAway = 2500;
/// Between the subject and the panel.
constexpr float Gap = 110 / UnitsAway;
constexpr float Nearest = 0.4f;

const Transform& Eyes() {
    return ZelvorPlayerController::instance->centerEyeAnchor->transform;
}

const MapTable& Table() {
    return *WorldEditor::instance->table;
}

}  // namespace

PanelBeside::Place PanelBeside::Find(const Subject& subject, Vector2 units, bool isFresh) {
    eyes = Eyes().Position();
    facing = Quaternion::Look(subject.middle - eyes);
    const float distance = std::max(Distance(subject.middle, eyes), Nearest), unit = distance / UnitsAway;
    const Vector2 wanted = FindWay(subject, units / UnitsAway, isFresh);
    constexpr float Swiftness = 12;
    way = isFresh ? wanted
                  : way + (wanted - way) * std::min(Game::Current()->clock.FrameTime() * Swiftness, 1.0f);

    const Vector3 place = eyes + facing * Vector3{way.x, way.y, 1}.Normalized() * distance;
    // A screen shows it upright, also where one looks down at the table.
    const Ref<Camera> view = *FPSController::active ? Pointing::View() : nullptr;
    const Quaternion turn = view ? view->transform.Rotation() : TurnToEyes(place);
    const Vector3 half = Vector3{units.x, units.y, 0} * (unit / 2);
    std::vector<Vector3> corners;
    for (const float x : {-half.x, half.x})
        for (const float y : {-half.y, half.y})
            corners.push_back(place + turn * Vector3{x, y, 0});
    const float share = std::min(std::max(NearestFree(corners), Nearest / Distance(place, eyes)), 1.0f);
    const auto nearer = [&](Vector3 point) { return eyes + (point - eyes) * share; };

    // Between the sides that look at each other.
    const Vector3 out =
        subject.isCarried ? Vector3{std::copysign(subject.side, way.x), 0, 0} : Vector3{0, subject.side, 0};
    const Vector3 in =
        subject.isCarried ? Vector3{std::copysign(half.x, way.x), half.y / 2, 0} : Vector3{0, half.y, 0};
    return {.position = nearer(place),
            .turn = turn,
            .unit = unit * share,
            .line = {subject.middle + facing * out, nearer(place - turn * in)}};
}

Vector2 PanelBeside::FindWay(const Subject& subject, Vector2 size, bool isFresh) {
    const float reach = subject.side / std::max(Distance(subject.middle, eyes), Nearest) + Gap;
    if (subject.isCarried) {
        height = 0;
        return {Aside(subject, reach + size.x / 2, 0, size), size.y / 2};
    }
    // Who bends over the land wouldn't see it up there, and who then looks up at it doesn't want to chase it.
    constexpr float InSight = 0.5f;
    const float sky = SkyAbove(reach, size.x), gaze = Seen(Eyes().Forward()).y;
    const float highest = gaze + InSight - size.y;
    const bool mayRise = isFresh || gaze > height + size.y || (gaze < height && highest >= sky);
    height = std::max(std::min({sky, highest, mayRise ? sky : height}), reach);
    return {Aside(subject, 0, height, size), height + size.y / 2};
}

Vector2 PanelBeside::Seen(Vector3 direction) const {
    const Vector3 local = facing.Inverse() * direction;
    return Vector2{local.x, local.y} / std::max(local.z, 0.1f);
}

float PanelBeside::SkyAbove(float reach, float width) {
    constexpr float Step = 0.05f, Highest = 0.8f;
    const std::array<float, 3> across{-width / 2, 0, width / 2};
    const auto isFree = [&](float height) {
        return std::ranges::none_of(across, [&](float x) {
            return Table().SurfaceAlong(eyes, (facing * Vector3{x, height, 1}).Normalized()).has_value();
        });
    };
    int needed = 0;
    while (reach + Step * float(needed) < Highest && !isFree(reach + Step * float(needed)))
        ++needed;
    // Not up and down at each move of the head.
    rise = std::clamp(rise, needed, needed + 1);
    return reach + Step * float(rise);
}

float PanelBeside::Aside(const Subject& subject, float usual, float low, Vector2 size) const {
    // Beside what a hand carries it may be out of sight at the right. Else it stays out of the way of a hand
    // that points somewhere.
    constexpr float InSight = 0.6f, Better = 0.1f;
    const float ahead = Seen(Eyes().Forward()).x;
    const auto hidden = [&](float middle) {
        return std::max(std::abs(middle - ahead) + size.x / 2 - InSight, 0.0f);
    };
    const bool isLeft = subject.isCarried && hidden(usual) - hidden(-usual) > (way.x < 0 ? -Better : Better);
    const float wanted = isLeft ? -usual : usual;

    // The hand menu would hide it, so it stands beside that.
    const Ref<SceneObject> menu = ContextualUIController::instance->canvas;
    if (!menu->IsActive())
        return wanted;
    const Canvas& canvas = *menu->Get<Canvas>();
    const Vector2 half = canvas.Extent() / 2;
    Vector2 from{std::numeric_limits<float>::max(), std::numeric_limits<float>::max()}, to = -from;
    for (const float x : {-half.x, half.x})
        for (const float y : {-half.y, half.y}) {
            const Vector2 corner = Seen(canvas.transform.PointToWorld({x, y, 0}) - eyes);
            from = {std::min(from.x, corner.x), std::min(from.y, corner.y)};
            to = {std::max(to.x, corner.x), std::max(to.y, corner.y)};
        }
    // So far from the middle of the view it spreads.
    const float room = size.x / 2 * (1 + wanted * wanted + to.x * to.x);
    if (wanted + room <= from.x || wanted - room >= to.x || low + size.y <= from.y || low >= to.y)
        return wanted;
    const float right = to.x + room, left = std::min(from.x - room, -usual);
    return hidden(right) <= hidden(left) ? right : left;
}

// What stands before a corner would hide the panel, so it comes nearer. It looks as large as before.
float PanelBeside::NearestFree(const std::vector<Vector3>& corners) {
    constexpr float Step = 0.85f;
    constexpr int MostSteps = 12;
    const MapTable& table = Table();
    float free = 1;  // so far along the way to them
    for (const Vector3 corner : corners)
        if (const std::optional<Vector3> met = table.SurfaceAlong(eyes, corner - eyes))
            free =
                std::min(free, Distance(table.transform.PointToWorld(*met), eyes) / Distance(corner, eyes));
    // At the rim one looks through the side of the land, which no ray meets.
    const auto isInLand = [&](Vector3 point) {
        const std::optional<Vector3> ground = table.GroundAt(table.transform.PointToLocal(point));
        return ground && table.transform.PointToWorld(*ground).y > point.y;
    };
    int needed = 0;
    while (needed < MostSteps &&
           (std::pow(Step, float(needed)) > free || std::ranges::any_of(corners, [&](Vector3 corner) {
                return isInLand(eyes + (corner - eyes) * std::pow(Step, float(needed)));
            })))
        ++needed;
    steps = std::clamp(steps, needed, needed + 1);
    return std::pow(Step, float(steps));
}
