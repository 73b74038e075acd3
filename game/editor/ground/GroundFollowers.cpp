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
    waiting.clear();
    quiet = -1;
}

void GroundFollowers::OnFrame() {
    constexpr float Pause = 0.5f, Beside = 0.4f;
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
        const Vector2 place = ground.ToSheet(moved.actor.Position);
        const float before = known.HeightAt(place) * ground.Highest(), now = ground.ToWorld(place).y;
        if (std::abs(height - before) > Beside || before == now)
            continue;
        height += now - before;
        thing->Change(moved);
    }
    if (waiting.empty())
        Begin();
}
