#include "game/editor/things/PointedPlace.h"

#include "engine/effects/WorldLine.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/MapTable.h"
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
    it.RunsAfter<VRInteractor>();
}

void PointedPlace::OnLateFrame() {
    const VRInteractor& hand = *ZelvorPlayerController::instance->MainHand();
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    // The multitool has a beam of its own.
    const bool isWanted = !AppSettings::instance->FPSMode && thing &&
                          (thing->object.Get<ThingInHand>()->IsHeldFromAfar() ||
                           (!hand.heldItem && !hand.overUI && WorldEditor::instance->IsJustAdded(*thing)));
    const MapTable& table = *WorldEditor::instance->table;
    const Camera::Ray way = isWanted ? hand.object.Get<VRPointer>()->Way() : Camera::Ray();
    const std::optional<Vector3> place =
        isWanted ? table.SurfaceAlong(way.origin, way.direction) : std::nullopt;
    beam->SetEnabled(place.has_value());
    ring->SetActive(place.has_value());
    if (!place)
        return;
    const Vector3 point = table.transform.PointToWorld(*place);
    beam->points = {way.origin, point};
    ring->transform.SetPosition(point);
}
