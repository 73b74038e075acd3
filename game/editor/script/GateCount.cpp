/*
 * Counts the gates among the editor's things, and adds or deletes some until a wanted number is
 * reached. Both start from one list sorted by stage, so the gates of the last stages go first and
 * a new one can find a free stage.
 */
#include "game/editor/script/GateCount.h"

#include <algorithm>
#include <vector>

#include "engine/objects/Find.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"

namespace {

/// Those of the first stages first.
std::vector<Ref<EditorActor>> GatesOnTable() {
    std::vector<Ref<EditorActor>> gates;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
        if (thing->Thing().list == MapThing::List::Targets)
            gates.push_back(thing);
    // Stable, so gates of the same stage stay in the order they were found.
    std::ranges::stable_sort(gates, {}, [](const Ref<EditorActor>& gate) { return gate->Thing().stage; });
    return gates;
}

void AddGate() {
    // Taken before the new gate is added, or its own stage would count as used.
    const std::vector<Ref<EditorActor>> gates = GatesOnTable();
    const Ref<EditorActor> gate = WorldEditor::instance->Add("Editor_WarpGate");
    if (!gate || MapDraft::instance->Map().mainGameMode != "Supremacy")
        return;
    // There, each is the base of a stage.
    MapThing wanted = gate->Thing();
    wanted.stage = 0;
    // Finds the lowest free stage in one pass, which needs the list sorted: with 0, 1 and 3 used,
    // it stops at 2.
    for (const Ref<EditorActor>& other : gates)
        wanted.stage += other->Thing().stage == wanted.stage;
    gate->Change(wanted);
}

}  // namespace

int CountGates() {
    return int(GatesOnTable().size());
}

void ChangeGateCount(int count) {
    const std::vector<Ref<EditorActor>> gates = GatesOnTable();
    for (int more = int(gates.size()); more < count; ++more)
        AddGate();
    std::vector<Ref<EditorActor>> going;
    // The first gate stays even for a count of 0. Of 4 gates with a count of 2, those at 3 and 2
    // go, in one call.
    for (int last = int(gates.size()) - 1; last >= std::max(count, 1); --last)
        going.push_back(gates[std::size_t(last)]);
    // Also those that the match would need if there were fewer.
    if (!going.empty())
        DeletedThings::instance->Delete(going);
}
