/*
 * Puts a raider into each lane on the first frame, already some way along, and later sends a new
 * one from the start into any lane whose reference has gone empty. A raider that is dead but still
 * dissolving keeps its lane.
 */
#include "game/gallery/look/Horde.h"

#include "engine/objects/Create.h"
#include "game/gallery/look/Raider.h"
#include "game/gallery/look/ShowDice.h"

void Horde::Describe(ClassOf<Horde>& it) {
    it.Field("kind", &Horde::kind);
    it.Field("count", &Horde::count);
    it.Field("scale", &Horde::scale);
    it.Field("goal", &Horde::goal);
    it.Field("goalWidth", &Horde::goalWidth);
    it.Field("width", &Horde::width);
}

void Horde::OnFirstFrame() {
    // The visitor comes into the middle of the battle.
    lanes.resize(std::max(count, 0));
    for (std::size_t lane = 0; lane < lanes.size(); ++lane)
        lanes[lane] = Send(lane, showDice->Float(0.1f, 0.9f));
}

void Horde::OnFrame() {
    for (std::size_t lane = 0; lane < lanes.size(); ++lane)
        if (!lanes[lane])
            lanes[lane] = Send(lane, 0);
}

Ref<Raider> Horde::Send(std::size_t lane, float done) {
    // Runs from -1 to 1 across the field: of 5 lanes, lane 2 with a draw of 0.5 gives 2.5 / 5 * 2
    // - 1 = 0, the middle. Start and end share it, so a raider keeps to its side.
    const Vector3 aside = transform.Right() * ((lane + showDice->Float()) / lanes.size() * 2 - 1);
    const Vector3 end = goal + aside * goalWidth + showDice->InSphere().Flat() * 3;
    const Ref<Raider> raider =
        Create(*kind, {.position = Blend(transform.Position() + aside * width, end, done)})->Get<Raider>();
    raider->transform.SetLocalScale(Vector3::One * scale.Draw(*showDice));
    raider->SetOut(end);
    return raider;
}
