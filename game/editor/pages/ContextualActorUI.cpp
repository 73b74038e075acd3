#include "game/editor/pages/ContextualActorUI.h"

#include <cmath>

#include "engine/effects/WorldLine.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "engine/scenery/Camera.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

/// Between the thing and the panel, in units.
constexpr float Gap = 150;

bool IsFromAbove() {
    const Ref<FPSController> flat = *FPSController::active;
    return flat && flat->IsFromAbove();
}

}  // namespace

void ContextualActorUI::Describe(ClassOf<ContextualActorUI>& it) {
    it.Field("canvas", &ContextualActorUI::canvas);
    it.Field("frame", &ContextualActorUI::frame);
    it.Field("screenLine", &ContextualActorUI::screenLine);
    it.Field("lineRenderer", &ContextualActorUI::lineRenderer);
    it.Field("handHints", &ContextualActorUI::handHints);
    it.Field("copyHint", &ContextualActorUI::copyHint);
    it.Field("screenSize", &ContextualActorUI::screenSize);
    it.Method("CloseEditCanvas", &ContextualActorUI::CloseEditCanvas);
}

void ContextualActorUI::OnCreated() {
    worldSize = canvas->size;
}

void ContextualActorUI::CloseEditCanvas() {
    EditorSelection::instance->Clear();
}

void ContextualActorUI::OnLateFrame() {
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    // Who carries something at a screen needs the view.
    const bool isInTheWay = thing && thing->IsCarried() && *FPSController::active;
    canvas->object.SetActive(thing && !isInTheWay);
    lineRenderer->SetEnabled(canvas->object.IsActiveSelf() && !canvas->onScreen);
    if (!canvas->object.IsActiveSelf())
        return;
    handHints->SetActive(thing->IsCarried() && !*FPSController::active);
    copyHint->SetActive(EditorOptions::instance->Now().fastClone);
    if (const bool isOnScreen = IsFromAbove(); isOnScreen != canvas->onScreen) {
        canvas->onScreen = isOnScreen;
        canvas->size = isOnScreen ? screenSize : worldSize;
        screenLine->object.SetActive(isOnScreen);
        frame->SetOffset({});
        canvas->Touch();
    }
    canvas->onScreen ? PlaceOnScreen(thing->transform.Position()) : PlaceInWorld(thing->transform.Position());
}

void ContextualActorUI::PlaceOnScreen(Vector3 thing) const {
    const Ref<Camera> view = Pointing::View();
    if (!view)
        return;
    const Vector2 window = Panels::Current().window, half = canvas->Extent() * 0.5f;
    const Vector2 size = frame->Extent() * 0.5f;
    const Vector3 pixel = view->PixelOf(thing);
    const Vector2 place = (Vector2{pixel.x, pixel.y} - window * 0.5f) * (half.x * 2 / window.x);
    // The menu takes the left side.
    constexpr float Menu = 1600, Rim = 40, KeyHints = 190;
    const float left = ContextualUIController::instance->IsShown() ? Menu - half.x : Rim - half.x;
    const float side = place.x + Gap + size.x * 2 < half.x || place.x < 0 ? 1 : -1;
    const Vector2 middle{std::max(place.x + side * (Gap + size.x), left + size.x),
                         std::clamp(place.y, size.y + KeyHints - half.y, half.y - size.y - Rim)};
    frame->SetOffset(middle);
    screenLine->SetOffset(
        {place.x + side * Gap * 0.6f, std::clamp(place.y, middle.y - size.y, middle.y + size.y)});
}

void ContextualActorUI::PlaceInWorld(Vector3 thing) {
    // A unit is so small at any distance that its text can be read.
    constexpr float UnitsAway = 2500, Nearest = 0.4f;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const Vector3 way = thing - eyes.Position();
    const float unit = std::max(way.Length(), Nearest) / UnitsAway;
    const Quaternion facing = Quaternion::Look(way);
    const Vector2 size = frame->Extent();
    const Vector3 place = thing + facing * Vector3{(Gap + size.x / 2) * unit, size.y / 2 * unit, 0};
    transform.SetPlace(place, Quaternion::Look(place - eyes.Position()));
    canvas->transform.SetLocalScale(Vector3::One * unit);
    lineRenderer->points = {thing, thing + facing * Vector3{Gap * unit, 0, 0}};
}
