/*
 * A timer and the late frame share the list `alone`. Twice a second the timer sorts the editor's
 * things by id into zones and triggers, paints the edges of the zones, and gives each trigger the
 * colour of a zone it touches. Triggers without one lose their colour and land in `alone`. Each
 * late frame then sets a sign above those, turned and sized for the current view.
 */
#include "game/editor/things/OcclusionColours.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Camera.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/ThingLook.h"

namespace {

/// The same for all players.
Colour ColourOfZone(const EditorActor& zone) {
    constexpr Colour Cyan{0, 0.9f, 1}, Violet{0.45f, 0, 1};
    // The lowest eight bits of the hash choose the mix: 51 of 255 is a fifth of the way from cyan
    // to violet. A zone thus keeps its colour while its UID stays, however many others come or go.
    const std::size_t hash = std::hash<std::string>()(zone.Thing().actor.UID);
    return Blend(Cyan, Violet, float(hash & 0xff) / 255);
}

bool Touch(const EditorActor& a, const EditorActor& b) {
    const Vector3 way = a.Thing().actor.Position - b.Thing().actor.Position;
    // Half of both sizes together is the farthest the middles may be apart: with widths of 4 and 2
    // that is 3, and exactly 3 still touches. All three axes have to agree.
    const Vector3 reach = (a.Thing().actor.Scale + b.Thing().actor.Scale) / 2;
    return std::abs(way.x) <= reach.x && std::abs(way.y) <= reach.y && std::abs(way.z) <= reach.z;
}

}  // namespace

void OcclusionColours::Describe(ClassOf<OcclusionColours>& it) {
    it.Field("words", &OcclusionColours::words);
}

void OcclusionColours::OnCreated() {
    constexpr float Pause = 0.5f;
    Repeat(Pause, Pause, &OcclusionColours::PaintAll);
}

void OcclusionColours::PaintAll() {
    std::vector<Ref<EditorActor>> zones, triggers;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
        const std::string& id = thing->Thing().actor.AddressableId;
        if (id == "OcclusionVolume_Runtime")
            zones.push_back(thing);
        else if (id == "OcclusionTrigger_Runtime")
            triggers.push_back(thing);
    }
    for (const Ref<EditorActor>& zone : zones)
        zone->object.Get<ThingLook>()->ColourEdges(ColourOfZone(*zone));
    alone.clear();
    for (const Ref<EditorActor>& trigger : triggers) {
        // The first zone found wins when a trigger touches several.
        const auto zone =
            std::ranges::find_if(zones, [&](const Ref<EditorActor>& one) { return Touch(*one, *trigger); });
        const bool isJoined = zone != zones.end();
        trigger->object.Get<ThingLook>()->ColourEdges(isJoined ? std::optional(ColourOfZone(**zone))
                                                               : std::nullopt);
        if (!isJoined)
            alone.push_back(trigger);
    }
}

void OcclusionColours::OnLateFrame() {
    // A unit is so small at any distance that its text can be read.
    constexpr float Above = 0.06f, UnitsAway = 3000;
    while (signs.size() < alone.size())
        signs.push_back(Create(*words, {.parent = object}));
    const Ref<Camera> view = Pointing::View();
    for (std::size_t number = 0; number < signs.size(); ++number) {
        // The list can be half a second old, so a trigger in it may be gone by now: hence the test
        // of the reference before it is read below. Signs beyond the list are hidden and kept for
        // later.
        signs[number]->SetActive(view && number < alone.size() && alone[number]);
        if (!signs[number]->IsActiveSelf())
            continue;
        const Vector3 place = alone[number]->transform.Position() + Vector3::Up * Above;
        const float distance = (place - view->transform.Position()).Length();
        // Scale grows with distance, so the text looks equally large everywhere: 0.01 at 30
        // metres, 0.02 at 60.
        signs[number]->transform.SetLocalScale(Vector3::One * (distance / UnitsAway));
        signs[number]->transform.SetPlace(place, FacingOf(view->transform));
    }
}
