/*
 * Each late frame, OnLateFrame decides whether the sign is wanted, lets ShowLines choose its
 * lines, and then places it beside the second hand in precision mode or else over the table.
 * ShowLines and Show share `known`, the lines whose deed has been seen once. Such a line is not
 * shown again, and with no line left to show the sign is hidden.
 */
#include "game/editor/pages/HandMenuHint.h"

#include <cmath>

#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Plate.h"
#include "engine/panels/Typing.h"
#include "game/command_ui/hud/SeenPlate.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/ContextualActorUI.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/MultiSelector.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/hands/HandSign.h"

void HandMenuHint::Describe(ClassOf<HandMenuHint>& it) {
    it.Field("sign", &HandMenuHint::sign);
    it.Field("adding", &HandMenuHint::adding);
    it.Field("taking", &HandMenuHint::taking);
    it.Field("precisely", &HandMenuHint::precisely);
    it.Field("takingFinely", &HandMenuHint::takingFinely);
    it.Field("holdingLand", &HandMenuHint::holdingLand);
    it.Field("stroking", &HandMenuHint::stroking);
    it.Field("leaving", &HandMenuHint::leaving);
    // What the interactors do in a frame is then already counted when the lines ask whether a
    // thing is carried.
    it.RunsAfter<VRInteractor>();
}

// ShowLines runs only if isWanted holds, so nothing is learned during FPSMode, loading or typing.
// With the menu open in precision mode it does run, so that opening the menu counts as done
// although the sign is hidden.
void HandMenuHint::OnLateFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    // Before the eyes of who types it would hide keys.
    const bool isWanted = !AppSettings::instance->FPSMode && rig.myCharacter &&
                          !(loading && loading->IsVisible()) && !Typing::Current().Field();
    // Beside the hand, it would cover the menu there.
    sign->SetActive(isWanted && ShowLines(rig) && !(rig.climbingEnabled && rig.contextualUIOpen));
    if (!sign->IsActiveSelf())
        return;
    if (rig.climbingEnabled)
        PlaceBesideHand(sign->transform, *rig.SecondaryHand(),
                        sign->GetBelow<Plate>()->object.Get<Box>()->Extent().x);
    else
        PlaceAtTable(rig.centerEyeAnchor->transform.Position());
}

bool HandMenuHint::ShowLines(const ZelvorPlayerController& rig) {
    // `precisely` enters `known` in the first frame of precision mode. So wasFine without isFine
    // means that the player was in that mode and has left it.
    const bool isFine = rig.climbingEnabled, wasFine = Contains(known, precisely);
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    const bool carries = thing && thing->IsCarried();
    const bool strokes = MultiSelector::instance->SelectedItems.size() > 1;
    // Its button does nothing else.
    const bool mayBeFine = EditorOptions::instance->Now().advancedMode;
    // `|=` calls Show for each line, whatever `says` is by then. With `||` the first line shown
    // would keep the rest from being updated.
    bool says = false;
    says |= Show(adding, !isFine, rig.contextualUIOpen);
    says |= Show(taking, !isFine, carries && !isFine);
    says |= Show(precisely, !isFine && mayBeFine, isFine);
    says |= Show(takingFinely, isFine, carries && isFine);
    says |= Show(holdingLand, isFine, isFine && rig.transform.LocalScale() != Vector3::One);
    says |= Show(stroking, isFine, strokes);
    says |= Show(leaving, isFine, wasFine && !isFine);
    return says;
}

// A deed counts even where its line is not possible: `precisely` is offered outside precision mode
// but done within it. A line is hidden in the same frame in which it is done.
bool HandMenuHint::Show(const Ref<SceneObject>& line, bool isPossible, bool isDone) {
    if (isDone && !Contains(known, line))
        known.push_back(line);
    const bool isShown = isPossible && !Contains(known, line);
    line->SetActive(isShown);
    return isShown;
}

void HandMenuHint::PlaceAtTable(Vector3 eyes) const {
    // The scale grows with the distance, so the sign looks equally large from everywhere: 0.00096
    // for each unit at 2 away, 0.00192 at 4.
    constexpr float Above = 0.6f, ForUnit = 0.00048f;
    const Transform& table = WorldEditor::instance->table->transform;
    const Vector2 half = MapDraft::instance->Map().terrain.Limits() * table.WorldScale().x;
    // Over its far side, where no hand is in the way.
    const Vector3 way = table.Position() - eyes;
    // Compares how far the eyes are beyond the border on each axis. With half = (2, 1) and way =
    // (3, -1, 1.5) that is 1 against 0.5, so the sign goes to x = +2, the side away from the eyes.
    const bool isBeside = std::abs(way.x) - half.x > std::abs(way.z) - half.y;
    const Vector3 edge = isBeside ? Vector3{std::copysign(half.x, way.x), Above, 0}
                                  : Vector3{0, Above, std::copysign(half.y, way.z)};
    const Vector3 place = table.Position() + edge;
    sign->transform.SetLocalScale(Vector3::One * (ForUnit * Distance(place, eyes)));
    sign->transform.SetPlace(place, TurnToEyes(place));

    // The panel of a thing would hide half of it.
    const Ref<ContextualActorUI> panel = FindFirst<ContextualActorUI>();
    if (!panel || !panel->canvas->object.IsActive() || panel->canvas->onScreen)
        return;
    const Transform& viewer = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // The sign has to stand at its place by now, as its own plate is taken from its box there.
    const SeenPlate own(*sign->GetBelow<Plate>()->object.Get<Box>(), viewer);
    const float lift = own.LiftOver(SeenPlate(*panel->frame, viewer)) * Distance(place, eyes);
    // Moves along the viewer's up and not the world's, so that the sign also clears the panel for
    // a tilted head.
    const Vector3 clear = place + viewer.Up() * lift;
    sign->transform.SetPlace(clear, TurnToEyes(clear));
}
