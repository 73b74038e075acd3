#include "game/editor/pages/ContextualActorUI.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Camera.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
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

bool IsFromAbove() {
    const Ref<FPSController> flat = *FPSController::active;
    return flat && flat->IsFromAbove();
}

}  // namespace

void ContextualActorUI::Describe(ClassOf<ContextualActorUI>& it) {
    it.Field("canvas", &ContextualActorUI::canvas);
    it.Field("frame", &ContextualActorUI::frame);
    it.Field("screenLine", &ContextualActorUI::screenLine);
    it.Field("corners", &ContextualActorUI::corners);
    it.Field("lineRenderer", &ContextualActorUI::lineRenderer);
    it.Field("handHints", &ContextualActorUI::handHints);
    it.Field("copyHint", &ContextualActorUI::copyHint);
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
    if (!canvas->object.IsActiveSelf())
        return;
    handHints->SetActive(thing->IsCarried() && !*FPSController::active);
    copyHint->SetActive(EditorOptions::instance->Now().fastClone);
    if (const bool isOnScreen = IsFromAbove(); isOnScreen != canvas->onScreen) {
        canvas->onScreen = isOnScreen;
        canvas->size = isOnScreen ? screenSize : worldSize;
        screenLine->object.SetActive(isOnScreen);
        corners->object.SetActive(isOnScreen);
        frame->SetOffset({});
        canvas->Touch();
    }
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
    PlaceCorners(place, reach);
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

void ContextualActorUI::PlaceCorners(Vector2 place, float reach) const {
    constexpr float Least = 70, Step = 10;
    corners->SetSize(std::round(std::max(reach * 2, Least) / Step) * Step);
    corners->object.Get<Box>()->SetOffset(place);
}

void ContextualActorUI::PlaceInWorld(const EditorActor& thing) {
    // A unit is so small at any distance that its text can be read.
    constexpr float UnitsAway = 2500, Nearest = 0.4f;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const MapTable& table = *WorldEditor::instance->table;
    const Vector3 middle = thing.transform.Position(), way = middle - eyes.Position();
    const float unit = std::max(way.Length(), Nearest) / UnitsAway, side = SideOf(thing);
    const Quaternion facing = Quaternion::Look(way);
    const Vector2 size = frame->Extent();
    const float step = size.y * unit / 4;
    // The land between would hide its foot.
    const auto isHidden = [&](int steps, float slack) {
        for (const float across : {Gap, Gap + size.x}) {
            const Vector3 foot = middle + facing * Vector3{side + across * unit, float(steps) * step, 0};
            const Vector3 look = foot - eyes.Position();
            const std::optional<Vector3> met = table.SurfaceAlong(eyes.Position(), look);
            if (met && Distance(table.transform.PointToWorld(*met), eyes.Position()) < look.Length() - slack)
                return true;
            // At the rim one looks through the side of the land, which nothing meets.
            const std::optional<Vector3> ground = table.GroundAt(table.transform.PointToLocal(foot));
            if (ground && table.transform.PointToWorld(*ground).y > foot.y + slack)
                return true;
        }
        return false;
    };
    if (std::exchange(lifted, &thing) != &thing)
        lift = 0;
    constexpr int MostSteps = 12;
    constexpr float Covered = 0.03f, Free = 0.01f;
    while (lift < MostSteps && isHidden(lift, Covered))
        ++lift;
    // Not at each move of the head.
    if (lift > 0 && !isHidden(lift - 1, Free))
        --lift;
    const Vector3 place = middle + facing * Vector3{side + (Gap + size.x / 2) * unit,
                                                    size.y / 2 * unit + float(lift) * step, 0};
    transform.SetPlace(place, Quaternion::Look(place - eyes.Position()));
    canvas->transform.SetLocalScale(Vector3::One * unit);
    // Where the eyes see the thing through the canvas.
    const Vector3 from = canvas->transform.PointToLocal(eyes.Position());
    const Vector3 to = canvas->transform.PointToLocal(thing.Reach().Centre());
    const Vector3 met = from + (to - from) * (from.z / (from.z - to.z));
    PlaceCorners({met.x, met.y}, side / unit);
    // What is in a hand, or large, is found without.
    constexpr float Large = 100;
    corners->object.SetActive(!thing.IsCarried() && side / unit < Large);
    // It climbs, for the land beside the thing may be higher.
    lineRenderer->points = {
        middle + facing * Vector3{side, 0, 0},
        middle + facing * Vector3{side + Gap * unit, size.y / 4 * unit + float(lift) * step, 0}};
}
