/*
 * Shows a panel beside the thing that was selected last, or beside the place of deleted things
 * that can be brought back, with a line between the two. Each late frame decides whether it is
 * shown, fills its rows, chooses between screen and world and then places it, in this order,
 * because the rows decide how much room it needs. While someone points at it, `stays` keeps it
 * where it is, so that buttons don't slip away. `isFresh` tells the search for a place that the
 * panel is new or its thing has changed. Both, with `top` and `placedFor`, carry over from one
 * frame to the next.
 */
#include "game/editor/pages/ContextualActorUI.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/effects/WorldLine.h"
#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Control.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Camera.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/EscortPathVisualizerController.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ControlSign.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

/// With its group, until it is carried. Large things are covered in part.
PanelBeside::Subject SubjectOf(const EditorActor& thing) {
    // Half the diagonal of its flat size, but no more than this: 0.06 by 0.08 gives 0.05, and a
    // large building gives 0.25.
    constexpr float Most = 0.25f;
    Bounds reach = thing.Reach();
    if (thing.IsCarried())
        return {thing.transform.Position(), std::min(reach.Size().Flat().Length() / 2, Most), true};
    for (const Ref<EditorActor>& one : thing.Group())
        reach = reach.Joined(one->Reach());
    return {reach.Centre(), std::min(reach.Size().Flat().Length() / 2, Most), false};
}

/// Where it was.
PanelBeside::Subject SubjectOf(const MapThing& gone) {
    // Maps keep places relative to the table, so this one is turned into a place in the world.
    // Nothing stands there any more, hence no width.
    return {WorldEditor::instance->table->transform.PointToWorld(gone.actor.Position), 0, false};
}

/// From above, and beside the hand menu, which would hide a panel in the world.
bool BelongsOnScreen(Vector3 place) {
    const Ref<FPSController> flat = *FPSController::active;
    // Without a flat player the panel stays in the world; from above it goes on the screen.
    // Otherwise the menu must be open and the place in front of the camera.
    if (!flat || flat->IsFromAbove())
        return bool(flat);
    const Ref<Camera> view = Pointing::View();
    return ContextualUIController::instance->IsShown() && view && view->PixelOf(place).z > 0;
}

/// So many across that a panel on the land hides some of them.
std::vector<Vector3> SpotsOfLand() {
    // 4 steps to either side of the middle make 9 by 9 spots, from one edge of the land to the
    // other.
    constexpr int Steps = 4;
    const Vector2 limits = MapDraft::instance->Map().terrain.Limits();
    std::vector<Vector3> spots;
    for (int x = -Steps; x <= Steps; ++x)
        for (int z = -Steps; z <= Steps; ++z)
            spots.push_back(WorldEditor::instance->table->transform.PointToWorld(
                {limits.x * float(x) / Steps, 0, limits.y * float(z) / Steps}));
    return spots;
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
    it.Field("groupingKey", &ContextualActorUI::groupingKey);
    it.Field("grouping", &ContextualActorUI::grouping);
    it.Field("wayHint", &ContextualActorUI::wayHint);
    it.Field("notice", &ContextualActorUI::notice);
    it.Field("settings", &ContextualActorUI::settings);
    it.Field("deleted", &ContextualActorUI::deleted);
    it.Field("deletedKind", &ContextualActorUI::deletedKind);
    it.Field("closeDeleted", &ContextualActorUI::closeDeleted);
    it.Field("screenSize", &ContextualActorUI::screenSize);
    it.Method("BringBack", &ContextualActorUI::BringBack);
    it.Method("CloseDeleted", &ContextualActorUI::CloseDeleted);
}

// Kept because the canvas takes another size on the screen and needs this one back in the world.
void ContextualActorUI::OnCreated() {
    worldSize = canvas->size;
}

void ContextualActorUI::OnLateFrame() {
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    const std::vector<MapThing>* gone = *FPSController::active ? nullptr : DeletedThings::instance->Offered();
    // Who carries something at a screen needs the view.
    const bool isInTheWay = thing && thing->IsCarried() && *FPSController::active;
    // On the way to a match it would stay over the loading screen.
    const bool wasShown = canvas->object.IsActiveSelf();
    // `wasShown` has to be read before this line, which overwrites the state it comes from.
    canvas->object.SetActive((thing || gone) && !isInTheWay && !network->IsLoadingScene());
    lineRenderer->SetEnabled(canvas->object.IsActiveSelf() && !canvas->onScreen);
    // Hidden first, so that it is gone on each way out of here; PlaceInWorld shows it again where
    // it is needed.
    mark->object.SetActive(false);
    if (!canvas->object.IsActiveSelf())
        return;
    ShowRows(thing, gone);
    // One of the two is there, or the canvas would be hidden by now. Of several deleted things the
    // first gives the place.
    const PanelBeside::Subject subject = thing ? SubjectOf(*thing) : SubjectOf(gone->front());
    // Done just when it changes sides. The offset means something else on each side, so the old
    // one is dropped.
    if (const bool isOnScreen = BelongsOnScreen(subject.middle); isOnScreen != canvas->onScreen) {
        canvas->onScreen = isOnScreen;
        canvas->size = isOnScreen ? screenSize : worldSize;
        screenLine->object.SetActive(isOnScreen);
        corners->object.SetActive(isOnScreen);
        frame->SetOffset({});
        canvas->Touch();
    }
    // The exchange stands first so that it happens in each frame; behind `!wasShown` it could be
    // skipped and `placedFor` would go stale.
    isFresh |= std::exchange(placedFor, thing) != thing || !wasShown;
    stays = wasShown && IsPointedAt();
    // Its place depends on how large its rows make it.
    if (isFresh || stays)
        canvas->Update();
    // A line that comes or goes moves no button away from who points at it.
    if (stays)
        frame->SetOffset({frame->Offset().x, top - frame->Extent().y * 0.5f});
    canvas->onScreen ? PlaceOnScreen(subject) : PlaceInWorld(subject);
    // Lets the next frame hang the panel from the same upper edge. With the top at 100, a height
    // that grows from 60 to 80 moves the middle from 70 to 60.
    top = frame->Offset().y + frame->Extent().y * 0.5f;
    // A fresh panel that was held in place is still due for a new one, so it stays fresh until
    // nobody points at it.
    isFresh = isFresh && stays;
}

bool ContextualActorUI::IsPointedAt() const {
    if (canvas->onScreen) {
        const Vector2 window = Panels::Current().window;
        // From pixels of the window to units of the canvas, both from the middle: on a canvas
        // twice as wide as the window, 100 pixels right of the middle become 200.
        return canvas->Pick((input->mouse.place - window * 0.5f) * (canvas->Extent().x / window.x));
    }
    // Also while the hand is between two of its buttons.
    const bool isOverSome = !isFresh && ZelvorPlayerController::instance->MainHand()->overUI;
    // For a flat player a panel in the world never counts as pointed at, so it is placed anew in
    // each frame. While it is fresh, `overUI` isn't enough: one of its own controls must be
    // hovered.
    return !*FPSController::active &&
           (isOverSome || std::ranges::any_of(canvas->object.GetAllBelow<Control>(),
                                              [](const Ref<Control>& one) { return one->IsHovered(); }));
}

void ContextualActorUI::ShowRows(const Ref<EditorActor>& thing, const std::vector<MapThing>* gone) const {
    const bool isByHand = !*FPSController::active;
    settings->SetActive(bool(thing));
    handHints->SetActive(thing && thing->IsCarried() && isByHand);
    copyHint->SetActive(EditorOptions::instance->Now().fastClone);
    wayHint->SetActive(thing && thing->Thing().list == MapThing::List::MinerWayPoints &&
                       !EscortPathVisualizerController::HasEscort(MapDraft::instance->Map()));
    const ContextualUIController& menu = *ContextualUIController::instance;
    // Repeats the menu's banner here while the menu is closed.
    notice->object.SetActive(menu.banner->object.IsActiveSelf() && !menu.IsShown());
    notice->SetText(menu.banner->Get());
    addedHint->SetActive(thing && isByHand && WorldEditor::instance->IsJustAdded(*thing));
    ShowGrouping(thing);
    deleted->SetActive(gone);
    // Beside a selected thing the offer comes without its own button to close it.
    closeDeleted->SetActive(!thing);
    if (gone)
        deletedKind->SetText(Catalogue::instance->TitleOf(*gone));
}

void ContextualActorUI::ShowGrouping(const Ref<EditorActor>& thing) const {
    const Ref<FPSController> flat = *FPSController::active;
    const bool mayGroup = flat || EditorOptions::instance->Now().advancedMode;
    // By hand this takes the advanced mode. A carried thing is left out, as is one whose group
    // can't be joined.
    const bool isShown = mayGroup && thing && !thing->IsCarried() && thing->Group().MayJoin();
    grouping->object.Parent()->SetActive(isShown);
    if (!isShown)
        return;
    using enum Controls::Deed;
    // Things are grouped from above, by the mouse beside an open menu, or in precision mode.
    const bool isReady = flat ? flat->IsFromAbove() || ZelvorPlayerController::instance->contextualUIOpen
                              : EditorOptions::instance->IsPrecise();
    // Names the control for the next step: the one that groups when all is ready, otherwise the
    // one that leads there, the view from above or the weapons.
    groupingKey->deed = isReady ? Fire : flat ? ViewFromAbove : Weapons;
    const char* const job = flat ? (isReady ? "HintGroup" : "HintGroupFromAbove")
                                 : (isReady ? "HintStroke" : "HintGroupPrecisely");
    // Translated again just when the hint changes, not in each frame.
    if (std::exchange(grouping->key, job) != job)
        grouping->TranslateText();
}

void ContextualActorUI::BringBack() {
    DeletedThings::instance->BringBack();
}

void ContextualActorUI::CloseDeleted() {
    DeletedThings::instance->LeaveOffer();
}

void ContextualActorUI::PlaceOnScreen(const PanelBeside::Subject& subject) {
    const Ref<Camera> view = Pointing::View();
    if (!view)
        return;
    const Vector2 window = Panels::Current().window, half = canvas->Extent() * 0.5f;
    // The middle of the window becomes zero, and its left edge minus half the canvas.
    const auto placeOf = [&](Vector3 point) {
        const Vector3 pixel = view->PixelOf(point);
        return (Vector2{pixel.x, pixel.y} - window * 0.5f) * (half.x * 2 / window.x);
    };
    const Vector2 place = placeOf(subject.middle);
    // Measured by projecting a second point, moved sideways as the camera sees it, so the corners
    // shrink with distance. A reach of 50 gives a size of 100; one of 20 would give 40 and is
    // raised to 70.
    const float reach = placeOf(subject.middle + view->transform.Right() * subject.side).x - place.x;
    constexpr float LeastCorners = 70, Gap = 60;
    const float size = std::round(std::max(reach * 2, LeastCorners));
    corners->SetSize(size);
    corners->object.Get<Box>()->SetOffset(place);

    const Vector2 side = Vector2{size, size} * 0.5f, gap{Gap, Gap};
    // Beside the land it is in nobody's way, and on it where nothing stands.
    std::vector<Vector3> wanted = SpotsOfLand();
    // Zones are spaces and not things in the way, so the panel may cover them.
    for (const Ref<EditorActor>& other : FindAll<EditorActor>())
        if (!other->IsZone())
            wanted.push_back(other->transform.Position());
    PanelOnScreen::Subject seen{{place - side - gap, place + side + gap}, {}};
    // Points behind the camera would land on the screen where nothing is, so they are left out.
    for (const Vector3 point : wanted)
        if (view->PixelOf(point).z > 0)
            seen.others.push_back(placeOf(point));
    // The menu takes the left side.
    constexpr float Menu = 1600, Rim = 40, KeyHints = 190;
    // Counted from the middle of the canvas: with a half width of 1920 the left limit is -1880, or
    // -320 beside the open menu. The lower limit leaves room for the key hints.
    const Area room{{(ContextualUIController::instance->IsShown() ? Menu : Rim) - half.x, KeyHints - half.y},
                    half - Vector2{Rim, Rim}};
    // The menu may have opened over it meanwhile, or new rows lead out of the window.
    const Vector2 corner = frame->Offset() - frame->Extent() * 0.5f;
    // A held panel is checked at its left and lower edges alone: the menu comes from the left, and
    // new rows grow downwards because the top is kept. The 1 forgives rounding.
    if (!stays || corner.x < room.low.x - 1 || corner.y < room.low.y - 1)
        frame->SetOffset(placeOnScreen.Find(seen, frame->Extent(), room, isFresh));
    const Vector2 middle = frame->Offset();

    const Vector2 frameSide = frame->Extent() * 0.5f;
    // Clamping gives the point of a rectangle that is nearest to another point, or that point
    // itself if it lies inside.
    const auto nearest = [](Vector2 to, Vector2 middle, Vector2 side) {
        return Vector2{std::clamp(to.x, middle.x - side.x, middle.x + side.x),
                       std::clamp(to.y, middle.y - side.y, middle.y + side.y)};
    };
    // The line spans just the space between corners and frame. With corners reaching 50 from 0 and
    // a frame from 200 to 400 at the same height, it runs from 50 to 200.
    const Vector2 end = nearest(place, middle, frameSide), start = nearest(end, place, side),
                  way = end - start;
    screenLine->SetSize({way.Length(), screenLine->Size().y});
    screenLine->SetOffset((start + end) * 0.5f);
    // It turns about its own middle, which is why it was put halfway between the two ends.
    screenLine->transform.SetLocalRotation(Quaternion::Euler(0, 0, std::atan2(way.y, way.x) * ToDegrees));
}

void ContextualActorUI::PlaceInWorld(const PanelBeside::Subject& subject) {
    if (stays) {
        // The panel is held, but the thing may move, so that end of the line follows it.
        lineRenderer->points.front() = subject.middle;
    } else {
        // An offset left over from a held panel would shift it away from the place that is found
        // now.
        frame->SetOffset({});
        const PanelBeside::Place found = place.Find(subject, frame->Extent(), isFresh);
        transform.SetPlace(found.position, found.turn);
        canvas->transform.SetLocalScale(Vector3::One * found.unit);
        lineRenderer->points = found.line;
    }

    // Its outline hardly shows then, or it is gone.
    constexpr float Small = 0.05f;
    const float distance =
        Distance(subject.middle, ZelvorPlayerController::instance->centerEyeAnchor->transform.Position());
    // Shown for what is narrower than a twentieth of its distance from the eyes: at 2 away, below
    // 0.1. What is gone has no width and so gets the mark too.
    mark->object.SetActive(subject.side * 2 < Small * distance);
    mark->transform.SetPlace(subject.middle, transform.Rotation());
    // Grows with the distance, so it looks equally large from near and far. At 2 away, a mark of
    // size 100 is scaled by 0.001 and becomes 0.1 wide.
    mark->transform.SetLocalScale(Vector3::One * (Small * distance / mark->size.x));
}
