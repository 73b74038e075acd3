/*
 * Turns a record that comes over the network into a thing on the map table, and gives the record a
 * new position when a hand lets go of the thing. OnNetworkCreated reads the record, names the
 * object, shows its look and listens for drops; OnDropped then leads to StandOnGround. Positions
 * in the record are local to the table, so they go through its transform on their way to and from
 * the scene.
 */
#include "game/editor/EditorActor.h"

#include <algorithm>

#include "engine/data/Records.h"
#include "engine/log/Log.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/scenery/Model.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/flat/FPSController.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapObjects.h"

void EditorActor::Look::Describe(ClassOf<Look>& it) {
    it.Field("kind", &Look::kind);
    it.Field("model", &Look::model);
    it.Field("scale", &Look::scale);
}

void EditorActor::Describe(ClassOf<EditorActor>& it) {
    it.Field("looks", &EditorActor::looks);
}

void EditorActor::OnNetworkCreated(const ValueList& data) {
    const std::string* text = data.empty() ? nullptr : std::get_if<std::string>(&data[0]);
    try {
        // A missing text and an answer of FromJson that isn't empty are refused alike. The catch
        // below then switches the object off before it gets a name, a look or a listener for
        // drops.
        if (!text || !FromJson(thing, *text, "A thing of the map").empty())
            throw MapRefused(MapRefused::Damaged);
        TameActor(thing.actor);
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return object.SetActive(false);
    }
    object.SetName(thing.actor.UID.empty() ? std::string(NameOf(thing.list)) : thing.actor.UID);
    ShowLook();
    object.Get<VRInteractableItem>()->dropEvent.Add(*this, &EditorActor::OnDropped);
    VRInteractableItem::FreezeItem(object);
}

void EditorActor::ShowLook() {
    const MapTable& table = *WorldEditor::instance->table;
    const Ref<SceneObject> holder = object.FindChild("Look");
    const Vector3 size = thing.actor.Scale;
    const float toTable = table.transform.WorldScale().x;
    if (const Ref<SceneObject> prop =
            thing.actor.isAddressable ? PropOfMaps(thing.actor.AddressableId) : nullptr) {
        const Ref<SceneObject> look =
            Create(*prop, {.parent = holder, .position = Vector3(), .rotation = Quaternion()});
        for (const Ref<Collider>& collider : look->GetAllBelow<Collider>())
            collider->Destroy();
        // Three scales come together: a prop of scale 2 with a size of 1.5 in the map, on a table
        // of 0.02, gets 2 * 0.02 * 1.5 = 0.06. The models further down take the scale of their
        // look instead of the table's.
        const Vector3 own = look->transform.LocalScale() * toTable;
        look->transform.SetLocalPlace({}, {}, {own.x * size.x, own.y * size.y, own.z * size.z});
        return;
    }
    const std::string kind = thing.actor.Type.empty() ? std::string(NameOf(thing.list)) : thing.actor.Type;
    const auto found = std::ranges::find(looks, kind, &Look::kind);
    // A kind without a look of its own gets the first, so the template has to set at least one.
    const Look& look = found == looks.end() ? looks.front() : *found;
    CreateEmpty("Model", {.parent = holder, .prepare = [&](SceneObject& model) {
                              model.transform.SetLocalPlace({}, {}, size * look.scale);
                              model.Add<Model>()->name = look.model;
                          }});
}

void EditorActor::OnDropped() {
    // The hand gives it back to physics after this.
    Delay(0, &EditorActor::StandOnGround);
}

std::optional<Vector3> EditorActor::GroundBelow() const {
    const MapTable& table = *WorldEditor::instance->table;
    // At a screen the hand stays beside the body, and the crosshair says where things go.
    if (const Ref<FPSController> flat = *FPSController::active) {
        const Camera::Ray aim = flat->AimRay();
        return table.GroundAlong(aim.origin, aim.direction);
    }
    return table.GroundAt(table.transform.PointToLocal(transform.Position()));
}

void EditorActor::StandOnGround() {
    // Another hand may have taken it during the delay, and then its drop will settle the place.
    if (object.Get<VRInteractableItem>()->heldBy)
        return;
    // Beside the land it goes back to where it was.
    if (const std::optional<Vector3> ground = GroundBelow())
        thing.actor.Position = *ground;
    VRInteractableItem::FreezeItem(object);
    // The turn comes from the record too, so it doesn't matter how the hand held the thing.
    transform.SetPlace(WorldEditor::instance->table->transform.PointToWorld(thing.actor.Position),
                       Quaternion::Euler(thing.actor.Rotation));
    MapDraft::instance->NoteChange();
}
