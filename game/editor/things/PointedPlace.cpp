/*
 * Each late frame asks where the main hand would put the last selected thing and draws a beam and
 * a ring there, or hides both. A thing held from afar follows the pointer to the table's surface;
 * one that was just added gets its place from the editor, and the mark goes to its foot. Without a
 * selection, or in FPS mode, there is no place.
 */
#include "game/editor/things/PointedPlace.h"

#include "engine/effects/WorldLine.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/ThingInHand.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

void PointedPlace::Describe(ClassOf<PointedPlace>& it) {
    it.Field("beam", &PointedPlace::beam);
    it.Field("ring", &PointedPlace::ring);
    // The beam starts at the hand, so what the hand holds and where it points must be settled for
    // this frame.
    it.RunsAfter<VRInteractor>();
}

void PointedPlace::OnLateFrame() {
    const std::optional<Vector3> place = Place();
    beam->SetEnabled(place.has_value());
    ring->SetActive(place.has_value());
    if (!place)
        return;
    // The place is in the table's own space, while beam and ring need the room's.
    const Vector3 point = WorldEditor::instance->table->transform.PointToWorld(*place);
    beam->points = {ZelvorPlayerController::instance->MainHand()->object.Get<VRPointer>()->Way().origin,
                    point};
    ring->transform.SetPosition(point);
}

std::optional<Vector3> PointedPlace::Place() const {
    const VRInteractor& hand = *ZelvorPlayerController::instance->MainHand();
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    if (AppSettings::instance->FPSMode || !thing)
        return {};
    const WorldEditor& editor = *WorldEditor::instance;
    const Camera::Ray way = hand.object.Get<VRPointer>()->Way();
    if (thing->object.Get<ThingInHand>()->IsHeldFromAfar())
        return editor.table->SurfaceAlong(way.origin, way.direction);
    // The multitool has a beam of its own.
    const std::optional<MapThing> added =
        !hand.heldItem && !hand.overUI && editor.IsJustAdded(*thing) ? editor.AddedAlong(way) : std::nullopt;
    if (!added)
        return {};
    // Its foot may be in a slope.
    const Vector3 foot = added->actor.Position - Vector3::Up * FeetOf(added->actor);
    const std::optional<Vector3> ground = editor.table->GroundAt(foot);
    // The higher of the two: with the foot at 2 and ground at 2.5 the ring lies at 2.5. Ground at
    // 1, or none at all, leaves it at the foot, as for a thing on top of another.
    return ground && ground->y > foot.y ? ground : foot;
}
