#include "game/editor/ground/GroundFollowers.h"

#include <cmath>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/editor/MapDraft.h"

void GroundFollowers::OnFirstFrame() {
    MapDraft::instance->Opened.Add(*this, &GroundFollowers::Begin);
    GroundDraft::instance->Changed.Add(*this, &GroundFollowers::NoteGround);
}

void GroundFollowers::Begin() {
    known = GroundDraft::instance->Sheet();
    knownSize = MapDraft::instance->Map().terrain.size;
    waiting.clear();
    quiet = -1;
}

void GroundFollowers::OnFrame() {
    // Rocks are sunk into the ground, and bridges lie above it.
    constexpr float Pause = 0.5f, Above = 0.4f, Sunk = 2;
    constexpr int AFrame = 10;
    if (quiet < 0 || !network->Room().IsMaster() || (quiet += FrameTime()) < Pause)
        return;
    const GroundDraft& ground = *GroundDraft::instance;
    if (waiting.empty())
        waiting = FindAll<EditorActor>();
    for (int count = 0; count < AFrame && !waiting.empty(); ++count) {
        const Ref<EditorActor> thing = waiting.back();
        waiting.pop_back();
        if (!thing || thing->IsCarried())
            continue;
        MapThing moved = thing->Thing();
        float& height = moved.actor.Position.y;
        const float before = HeightBefore(moved.actor.Position),
                    now = ground.ToWorld(ground.ToSheet(moved.actor.Position)).y;
        if (height - before > Above || before - height > Sunk || before == now)
            continue;
        height += now - before;
        thing->Change(moved);
    }
    if (waiting.empty())
        Begin();
}

float GroundFollowers::HeightBefore(Vector3 place) const {
    // The land may have had another width, and with that another highest ground.
    return known.MetresAt(place, MapRecords::WorldTerrain{.size = knownSize}.Limits());
}
