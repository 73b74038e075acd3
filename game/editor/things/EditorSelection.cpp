#include "game/editor/things/EditorSelection.h"

#include <algorithm>
#include <ranges>
#include <utility>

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

void EditorSelection::Select(const Ref<EditorActor>& thing, bool besides) {
    std::vector<Ref<EditorActor>> wanted = besides ? Things() : std::vector<Ref<EditorActor>>();
    const ThingGroup group = thing->Group();
    // The one that was meant is the last, whose page is shown.
    for (const Ref<EditorActor>& one : std::views::reverse(group)) {
        std::erase(wanted, one);
        wanted.push_back(one);
    }
    Set(std::move(wanted));
}

void EditorSelection::Clear() {
    Set({});
}

void EditorSelection::Set(std::vector<Ref<EditorActor>> wanted) {
    if (wanted == things)
        return;
    for (const Ref<EditorActor>& thing : Things())
        thing->ShowSelected(false);
    things = std::move(wanted);
    for (const Ref<EditorActor>& thing : things)
        thing->ShowSelected(true);
    Changed.Raise();
}

// Others may delete what is selected here.
void EditorSelection::OnFrame() {
    if (std::ranges::any_of(things, [](const Ref<EditorActor>& thing) { return !thing; }))
        Set(Things());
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
