#include "game/editor/pages/ContextualActorUI.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Camera.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/EscortPathVisualizerController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

/// Between the thing and the panel, in units.
constexpr float Gap = 110;

/// Metres from the middle of the thing to its side; large ones are covered in part.
float SideOf(const EditorActor& thing) {
    constexpr float Most = 0.25f;
    return std::min(thing.Reach().Size().Flat().Length() / 2, Most);
}

/// From above, and beside the hand menu, which would hide a panel in the world.
bool BelongsOnScreen(const EditorActor& thing) {
    const Ref<FPSController> flat = *FPSController::active;
    if (!flat || flat->IsFromAbove())
        return bool(flat);
    const Ref<Camera> view = Pointing::View();
    return ContextualUIController::instance->IsShown() && view &&
           view->PixelOf(thing.transform.Position()).z > 0;
}

}  // namespace

void ContextualActorUI::Describe(ClassOf<ContextualActorUI>& it) {
    it.Field("canvas", &ContextualActorUI::canvas);
    it.Field("frame", &ContextualActorUI::frame);
    it.Field("screenLine", &ContextualActorUI::screenLine);
    it.Field("corners", &ContextualActorUI::corners);
    it.Field("mark", &ContextualActorUI::mark);
    it.Field("lineRenderer", &ContextualActorUI::lineRenderer);
    it.Field("handHints", &ContextualActorUI::handHints);
    it.Field("copyHint", &ContextualActorUI::copyHint);
    it.Field("addedHint", &ContextualActorUI::addedHint);
    it.Field("wayHint", &ContextualActorUI::wayHint);
    it.Field("screenSize", &ContextualActorUI::screenSize);
}

void ContextualActorUI::OnCreated() {
    worldSize = canvas->size;
}

void ContextualActorUI::OnLateFrame() {
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    // Who carries something at a screen needs the view.
    const bool isInTheWay = thing && thing->IsCarried() && *FPSController::active;
    // On the way to a match it would stay over the loading screen.
    canvas->object.SetActive(thing && !isInTheWay && !network->IsLoadingScene());
    lineRenderer->SetEnabled(canvas->object.IsActiveSelf() && !canvas->onScreen);
    mark->object.SetActive(false);
    if (!canvas->object.IsActiveSelf()) {
        placedFor = nullptr;
        return;
    }
    handHints->SetActive(thing->IsCarried() && !*FPSController::active);
    copyHint->SetActive(EditorOptions::instance->Now().fastClone);
    wayHint->SetActive(thing->Thing().list == MapThing::List::MinerWayPoints &&
                       !EscortPathVisualizerController::HasEscort(MapDraft::instance->Map()));
    addedHint->SetActive(!*FPSController::active && WorldEditor::instance->IsJustAdded(*thing));
    if (const bool isOnScreen = BelongsOnScreen(*thing); isOnScreen != canvas->onScreen) {
        canvas->onScreen = isOnScreen;
        canvas->size = isOnScreen ? screenSize : worldSize;
        screenLine->object.SetActive(isOnScreen);
        corners->object.SetActive(isOnScreen);
        frame->SetOffset({});
        canvas->Touch();
    }
    isFresh = std::exchange(placedFor, thing) != thing;
    canvas->onScreen ? PlaceOnScreen(*thing) : PlaceInWorld(*thing);
}

void ContextualActorUI::PlaceOnScreen(const EditorActor& thing) const {
    const Ref<Camera> view = Pointing::View();
    if (!view)
        return;
    const Vector2 window = Panels::Current().window, half = canvas->Extent() * 0.5f;
    const Vector2 size = frame->Extent() * 0.5f;
    const auto placeOf = [&](Vector3 point) {
        const Vector3 pixel = view->PixelOf(point);
        return (Vector2{pixel.x, pixel.y} - window * 0.5f) * (half.x * 2 / window.x);
    };
    const Vector3 middle = thing.transform.Position();
    const Vector2 place = placeOf(middle);
    const float reach = placeOf(middle + view->transform.Right() * SideOf(thing)).x - place.x;
    const float gap = Gap + reach;
    constexpr float LeastCorners = 70;
    corners->SetSize(std::round(std::max(reach * 2, LeastCorners)));
    corners->object.Get<Box>()->SetOffset(place);
    // The menu takes the left side.
    constexpr float Menu = 1600, Rim = 40, KeyHints = 190;
    const float left = ContextualUIController::instance->IsShown() ? Menu - half.x : Rim - half.x;
    const float side = place.x + gap + size.x * 2 < half.x || place.x < 0 ? 1 : -1;
    const Vector2 offset{std::max(place.x + side * (gap + size.x), left + size.x),
                         std::clamp(place.y, size.y + KeyHints - half.y, half.y - size.y - Rim)};
    frame->SetOffset(offset);
    screenLine->SetOffset(
        {place.x + side * (gap - Gap / 2), std::clamp(place.y, offset.y - size.y, offset.y + size.y)});
}

void ContextualActorUI::PlaceInWorld(const EditorActor& thing) {
    // A unit is so small at any distance that its text can be read.
    constexpr float UnitsAway = 2500, Nearest = 0.4f;
    const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    const Vector3 middle = thing.transform.Position(), way = middle - eyes;
    const float distance = std::max(way.Length(), Nearest), unit = distance / UnitsAway;
    const float side = SideOf(thing);
    const Quaternion facing = Quaternion::Look(way);
    const Vector3 size = Vector3{frame->Extent().x, frame->Extent().y, 0} * unit;
    const float right =
        Aside(facing, (side + Gap * unit) / distance, Vector2{size.x, size.y} / distance) * distance;
    const Vector3 place = middle + facing * Vector3{right, size.y / 2, 0};
    // A screen shows it upright, also where one looks down at the table.
    const Ref<Camera> view = *FPSController::active ? Pointing::View() : nullptr;
    const Quaternion turn = view ? view->transform.Rotation() : Quaternion::Look(place - eyes);

    // What stands before a corner would hide it, so the panel comes nearer. It looks as large as before.
    constexpr float Step = 0.85f;
    constexpr int MostSteps = 12;
    const MapTable& table = *WorldEditor::instance->table;
    std::array<Vector3, 4> ends;
    float free = 1;  // so far along the way to it
    for (std::size_t i = 0; i < ends.size(); ++i) {
        const Vector3 half = Vector3{i % 2 ? size.x : -size.x, i / 2 ? size.y : -size.y, 0} / 2;
        ends[i] = place + turn * half - eyes;
        if (const std::optional<Vector3> met = table.SurfaceAlong(eyes, ends[i]))
            free = std::min(free, Distance(table.transform.PointToWorld(*met), eyes) / ends[i].Length());
    }
    // At the rim one looks through the side of the land, which no ray meets.
    const auto isInLand = [&](Vector3 point) {
        const std::optional<Vector3> ground = table.GroundAt(table.transform.PointToLocal(point));
        return ground && table.transform.PointToWorld(*ground).y > point.y;
    };
    int needed = 0;
    while (needed < MostSteps &&
           (std::pow(Step, float(needed)) > free || std::ranges::any_of(ends, [&](Vector3 end) {
                return isInLand(eyes + end * std::pow(Step, float(needed)));
            })))
        ++needed;
    // Not back and forth at each move of the head.
    steps = std::clamp(steps, needed, needed + 1);
    const float share = std::max(std::pow(Step, float(steps)), Nearest / (place - eyes).Length());
    const auto nearer = [&](Vector3 point) { return eyes + (point - eyes) * std::min(share, 1.0f); };

    transform.SetPlace(nearer(place), turn);
    canvas->transform.SetLocalScale(Vector3::One * (unit * std::min(share, 1.0f)));
    lineRenderer->points = {middle + facing * Vector3{std::copysign(side, right), 0, 0},
                            nearer(place - turn * Vector3{std::copysign(size.x / 2, right), size.y / 4, 0})};

    // Its outline hardly shows then.
    constexpr float Small = 0.05f;
    mark->object.SetActive(side * 2 < Small * distance);
    mark->transform.SetPlace(middle, turn);
    mark->transform.SetLocalScale(Vector3::One * (Small * distance / mark->size.x));
}

float ContextualActorUI::Aside(const Quaternion& facing, float reach, Vector2 size) {
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const auto seen = [&](Vector3 way) {
        const Vector3 local = facing.Inverse() * way;
        return Vector2{local.x, local.y} / std::max(local.z, 0.1f);
    };
    const float usual = reach + size.x / 2;

    // Beside what a hand carries it may be out of sight at the right. Else it stays out of the way of a hand
    // that points somewhere.
    constexpr float InSight = 0.6f, Better = 0.1f;
    const float ahead = seen(eyes.Forward()).x;
    const auto hidden = [&](float middle) {
        return std::max(std::abs(middle - ahead) + size.x / 2 - InSight, 0.0f);
    };
    const bool wasLeft = !isFresh && aside < 0;
    const bool isLeft =
        placedFor->IsCarried() && hidden(usual) - hidden(-usual) > (wasLeft ? -Better : Better);
    float wanted = isLeft ? -usual : usual;

    // The hand menu would hide it, so it stands beside that.
    const Ref<SceneObject> menu = ContextualUIController::instance->canvas;
    if (menu->IsActive()) {
        const Canvas& canvas = *menu->Get<Canvas>();
        const Vector3 half = Vector3{canvas.Extent().x, canvas.Extent().y, 0} / 2;
        const Vector2 low = seen(canvas.transform.PointToWorld(-half) - eyes.Position());
        const Vector2 high = seen(canvas.transform.PointToWorld(half) - eyes.Position());
        if (wanted + size.x / 2 > low.x && wanted - size.x / 2 < high.x && size.y > low.y && 0 < high.y) {
            const float right = high.x + size.x / 2, left = std::min(low.x - size.x / 2, -usual);
            wanted = hidden(right) <= hidden(left) ? right : left;
        }
    }
    constexpr float Swiftness = 12;
    aside = isFresh ? wanted : aside + (wanted - aside) * std::min(FrameTime() * Swiftness, 1.0f);
    return aside;
}
