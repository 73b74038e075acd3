/*
 * Keeps the chosen things and the outlined ones, and tells the things themselves when either
 * changes. Select widens a choice to the whole group, and Set swaps the lists and raises Changed.
 * Each frame drops things that are gone, looks up the group again if the map has changed, and then
 * updates the outlines from what PointAt was given.
 */
#include "game/editor/things/EditorSelection.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "game/editor/draft/MapDraft.h"
#include "game/editor/things/EditorActor.h"

void EditorSelection::Describe(ClassOf<EditorSelection>&) {}

std::vector<Ref<EditorActor>> EditorSelection::Things() const {
    std::vector<Ref<EditorActor>> living = things;
    std::erase_if(living, [](const Ref<EditorActor>& thing) { return !thing; });
    return living;
}

Ref<EditorActor> EditorSelection::Last() const {
    const std::vector<Ref<EditorActor>> living = Things();
    return living.empty() ? nullptr : living.back();
}

bool EditorSelection::Has(const EditorActor& thing) const {
    return std::ranges::any_of(things, [&](const Ref<EditorActor>& one) { return one.Get() == &thing; });
}

void EditorSelection::Select(const Ref<EditorActor>& thing) {
    const ThingGroup group = thing->Group();
    // The one that was meant is the last, whose page is shown.
    Set({std::make_reverse_iterator(group.end()), std::make_reverse_iterator(group.begin())});
}

void EditorSelection::Clear() {
    Set({});
}

void EditorSelection::Set(std::vector<Ref<EditorActor>> wanted) {
    // Choosing the same things again raises nothing, so OnFrame can select anew after each change
    // of the map.
    if (wanted == things)
        return;
    // Goes through Things(), as some of the old ones may be gone. All old marks are removed before
    // new ones are set, so a thing in both lists ends up marked.
    for (const Ref<EditorActor>& thing : Things())
        thing->ShowSelected(false);
    things = std::move(wanted);
    for (const Ref<EditorActor>& thing : things)
        thing->ShowSelected(true);
    Changed.Raise();
}

// Others may delete or group what is selected here, and so does who takes a deed back.
void EditorSelection::OnFrame() {
    if (std::ranges::any_of(things, [](const Ref<EditorActor>& thing) { return !thing; }))
        Set(Things());
    // The count is stored even if nothing is chosen, so an old change doesn't set off a new choice
    // later.
    if (const int now = MapDraft::instance->Changes(); std::exchange(changes, now) != now && Last())
        Select(Last());
    // Emptied in each frame, so outlines vanish as soon as nobody calls PointAt.
    std::vector<Ref<EditorActor>> now = std::exchange(wouldChoose, {});
    if (now == pointedAt)
        return;
    for (const Ref<EditorActor>& thing : pointedAt)
        if (thing)
            thing->ShowPointedAt(false);
    for (const Ref<EditorActor>& thing : now)
        if (thing)
            thing->ShowPointedAt(true);
    pointedAt = std::move(now);
}
