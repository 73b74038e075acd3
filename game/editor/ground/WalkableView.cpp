/*
 * Bakes the walkable ways of the land and draws them as a mesh above it. Show starts or clears the
 * drawing at once, while Look checks at intervals whether the draft has changed since the last one
 * and has come to rest. Both go through Draw, which awaits Bake before it touches the mesh.
 */
#include "game/editor/ground/WalkableView.h"

#include <utility>

#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "engine/paths/WalkArea.h"
#include "engine/physics/Bounds.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/editor/MapTable.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/PlatformSizeController.h"
#include "game/world/map/HideOnBake.h"

void WalkableView::Describe(ClassOf<WalkableView>& it) {
    it.Field("table", &WalkableView::table);
    it.Field("area", &WalkableView::area);
}

void WalkableView::OnFirstFrame() {
    isShown = EditorOptions::instance->Now().showWalkable;
    constexpr float Pause = 2;
    Repeat(Pause, Pause, &WalkableView::Look);
    EditorOptions::instance->Changed.Add(*this, [this] {
        // The signal comes for other options as well, and those must not start a new bake.
        if (const bool wanted = EditorOptions::instance->Now().showWalkable; wanted != isShown)
            Show(wanted);
    });
    MapDraft::instance->Changed.Add(*this, [this](const std::string& part) {
        if (isShown && part == "terrain/size")
            Show(true);
    });
    // A guest's ground comes after the map, and is no change of it.
    GroundDraft::instance->Changed.Add(*this, [this] { changesSeen = changesDrawn = -1; });
}

// A land that is being changed waits until its maker pauses.
void WalkableView::Look() {
    const int changes = MapDraft::instance->Changes();
    // The count must be equal at two looks in a row, two seconds apart. Going from 7 to 9 is no
    // rest; 9 and again 9 is.
    const bool rests = std::exchange(changesSeen, changes) == changes;
    if (isShown && rests && changes != changesDrawn && drawing.IsDone() && MapDraft::instance->IsOpen())
        drawing = Start(Draw());
}

void WalkableView::Show(bool show) {
    isShown = show;
    // A drawing under way is stopped first, or it could fill the mesh after it has been cleared.
    drawing.Stop();
    object.Get<BuiltMesh>()->Edit() = {};
    if (show)
        drawing = Start(Draw());
}

Routine WalkableView::Bake() {
    constexpr float Margin = 4, Height = 120;
    std::vector<MapThing> things;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
        things.push_back(thing->Thing());
    LandAround::instance->PlaceThings(things);
    co_await Until([] { return LandAround::instance->HasPlacedAll(); });
    co_await NextFrame();
    const Vector2 limits = MapDraft::instance->Map().terrain.Limits();
    // The limits reach from the middle to the edge, so they count twice: 50 by 30 gives an area of
    // 104 by 64 with the margin.
    area->size = {2 * limits.x + Margin, Height, 2 * limits.y + Margin};
    // They hide where no match is being built. Nobody can see or touch them anyway.
    for (const Ref<HideOnBake>& zone : FindAll<HideOnBake>(Inactive::Include))
        zone->object.SetActive(true);
    co_await area->BakeInTurns();
}

Routine WalkableView::Draw() {
    constexpr float Above = 0.4f;
    // Noted before the bake, which takes several frames. A change during it then differs from this
    // count, and Look draws once more.
    changesDrawn = MapDraft::instance->Changes();
    co_await Bake();
    Mesh& mesh = object.Get<BuiltMesh>()->Edit();
    mesh = {};
    const WalkTriangles ways = Paths::instance->Shape(area->kind.name);
    // The makers' own platform hangs over the land.
    const WalkArea& platform = *PlatformSizeController::instance->ways;
    const Vector3 middle = platform.transform.Position() + platform.centre;
    const Bounds ofMakers{middle - platform.size * 0.5f, middle + platform.size * 0.5f};
    // Three corners make a triangle, and each is an index into the points. The first of them
    // decides whether the triangle belongs to the platform.
    for (std::size_t corner = 0; corner + 2 < ways.corners.size(); corner += 3)
        if (!ofMakers.Contains(ways.points[ways.corners[corner]]))
            mesh.corners.insert(mesh.corners.end(), &ways.corners[corner], &ways.corners[corner] + 3);
    // Points of left out triangles are copied too, because the corners count by their place in the
    // whole list.
    for (const Vector3 point : ways.points)
        mesh.positions.push_back(LandAround::instance->transform.PointToLocal(point) + Vector3::Up * Above);
}
