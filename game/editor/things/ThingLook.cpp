#include "game/editor/things/ThingLook.h"

#include <algorithm>
#include <optional>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/effects/WorldLine.h"
#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Layers.h"
#include "engine/physics/MeshCollider.h"
#include "engine/scenery/Lamp.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/Shape.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/effects/glows/DoomGlow.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/movement/TeleportLadder.h"

namespace {

/// Around a box, as seen from it.
Ref<WorldLine> DrawEdges(Shape& box) {
    // Its corners, a bit for each axis. Some edges are passed twice.
    constexpr int Way[] = {0, 1, 3, 2, 0, 4, 5, 1, 5, 7, 3, 7, 6, 2, 6, 4};
    const Ref<WorldLine> edges = box.object.Add<WorldLine>();
    edges->isLocal = true;
    for (const int corner : Way)
        edges->points.push_back(
            Vector3{corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f}.Scaled(
                box.size));
    return edges;
}

}  // namespace

void ThingLook::Describe(ClassOf<ThingLook>& it) {
    it.Field("look", &ThingLook::look);
}

const EditorActor& ThingLook::Actor() const {
    return *object.Get<EditorActor>();
}

bool ThingLook::IsSign() const {
    return Actor().Thing().IsPlace() || Actor().IsZone();
}

void ThingLook::Show() {
    const Ref<SceneObject> original = Catalogue::instance->LookOf(Actor().Thing());
    if (!original)
        return;
    const Ref<SceneObject> copy =
        Create(*original, {.parent = look, .position = Vector3(), .rotation = Quaternion()});
    copy->SetName(original->Name());
    MakeSmall(*copy);
    if (const Ref<Shape> zone = Actor().IsZone() ? copy->GetBelow<Shape>() : nullptr) {
        edges = DrawEdges(*zone);
        ColourEdges({});
    }
    // No photo shows it, and it throws no shadow that would be saved.
    if (IsSign()) {
        object.layer = Game::Current()->content.Layer("EditorNonCollsion");
        for (const Ref<Drawn>& drawn : copy->GetAllBelow<Drawn>())
            drawn->object.layer = object.layer;
    }
}

void ThingLook::MakeSmall(SceneObject& copy) const {
    const float scale = WorldEditor::instance->table->transform.WorldScale().x;
    copy.transform.SetLocalPlace({}, {}, copy.transform.LocalScale() * scale);
    // Nobody climbs what is this small.
    for (const Ref<TeleportLadder>& ladder : copy.GetAllBelow<TeleportLadder>())
        ladder->Destroy();
    // So near to its small surroundings, a lamp would blind. Beams and halos have the world's metres.
    for (const Ref<Lamp>& lamp : copy.GetAllBelow<Lamp>()) {
        lamp->range *= scale;
        lamp->strength *= scale * scale;
    }
    for (const Ref<WorldLine>& beam : copy.GetAllBelow<WorldLine>()) {
        beam->startWidth *= scale;
        beam->endWidth *= scale;
    }
    for (const Ref<DoomGlow>& halo : copy.GetAllBelow<DoomGlow>())
        halo->pushDistance *= scale;
    // In a match, plants this small would be too far away to be seen.
    for (const Ref<Model>& model : copy.GetAllBelow<Model>())
        model->hiddenBelow = std::min(model->hiddenBelow, Detail().hiddenBelow);
}

// ---- Where it is met

// Before that, the colliders of its look take no space.
void ThingLook::OnFirstFrame() {
    const Vector3 position = transform.LocalPosition(), scale = transform.LocalScale();
    const Quaternion rotation = transform.LocalRotation();
    transform.SetLocalPlace({}, {}, Vector3::One);
    FitCollider();
    transform.SetLocalPlace(position, rotation, scale);
}

void ThingLook::FitCollider() {
    constexpr float Smallest = 0.03f;
    std::optional<Bounds> whole;
    for (const Ref<Collider>& collider : look->GetAllBelow<Collider>()) {
        const Bounds bounds = collider->WorldBounds();
        whole = whole ? whole->Joined(bounds) : bounds;
        // What is solid stays, for the shadows that are baked on the ground.
        if (IsSign() || collider->IsTrigger() ||
            !(LayerBit(collider->object.layer) & LayersNamed({"Default", "Ground", "NotWalkable"})))
            collider->Destroy();
        else
            collider->object.layer = Game::Current()->content.Layer("EditedThings");
    }
    BoxCollider& box = *object.Get<BoxCollider>();
    if (const Ref<Shape> zone = Actor().IsZone() ? object.GetBelow<Shape>() : nullptr) {
        box.SetSize(zone->size.Scaled(zone->transform.WorldScale()));
        return box.SetCentre(transform.PointToLocal(zone->transform.Position()));
    }
    if (!whole)
        return GiveSurface();
    const Vector3 size = whole->Size();
    box.SetSize({std::max(size.x, Smallest), std::max(size.y, Smallest), std::max(size.z, Smallest)});
    box.SetCentre(transform.PointToLocal(whole->Centre()));
    // Hands take it wherever they touch it.
    object.Get<VRInteractableItem>()->triggerColliders = {box};
}

// Most levels let all through it, but here hands and pointers have to meet it.
void ThingLook::GiveSurface() {
    const bool isSolid = Contains(LandAround::instance->solidOnMaps, Actor().Thing().actor.AddressableId);
    for (const Ref<Model>& model : look->GetAllBelow<Model>()) {
        const Ref<MeshCollider> surface = model->object.Add<MeshCollider>();
        surface->SetMesh(SurfaceOf(model->name));
        if (isSolid)
            model->object.layer = Game::Current()->content.Layer("EditedThings");
        object.Get<VRInteractableItem>()->triggerColliders.push_back(surface);
    }
    // Posts and leaves of doors, not the discs that only mark a place.
    constexpr float FlatSign = 0.3f;
    for (const Ref<Shape>& shape : look->GetAllBelow<Shape>())
        if (shape->size.y > FlatSign) {
            const Ref<BoxCollider> body = shape->object.Add<BoxCollider>();
            body->SetSize(shape->size);
            object.Get<VRInteractableItem>()->triggerColliders.push_back(body);
        }
}

void ThingLook::MoveTo(const Company::Place& place) {
    look->transform.SetPlace(place.position, place.rotation);
}

void ThingLook::MoveBack() {
    look->transform.SetLocalPlace({}, {}, Vector3::One);
}

// ---- Its outline

void ThingLook::ShowSelected(bool on) {
    isSelected = on;
    ShowOutline();
}

void ThingLook::ShowPointedAt(bool on) {
    isPointedAt = on;
    ShowOutline();
}

void ThingLook::ColourEdges(std::optional<Colour> colour) {
    // Another player may have made a zone of what was none.
    if (!edges)
        return;
    edgeColour = colour.value_or(edges->object.Get<Shape>()->Wears().colour);
    edgeColour.a = 1;
    ShowOutline();
}

void ThingLook::ShowOutline() {
    constexpr Colour Line{1, 1, 1}, None{0, 0, 0, 0};
    const Colour colour = isSelected    ? Line
                          : isPointedAt ? object.Get<VRInteractableItem>()->hoverOutline
                                        : None;
    if (edges) {
        constexpr float Width = 0.01f, MarkedWidth = 0.02f;
        const bool isMarked = colour.a > 0;
        edges->colour = isMarked ? colour : edgeColour;
        edges->glow = isMarked ? 1 : 0;
        edges->startWidth = edges->endWidth = isMarked ? MarkedWidth : Width;
        return;
    }
    for (const Ref<Drawn>& drawn : object.GetAllBelow<Drawn>())
        drawn->outline = colour;
}
