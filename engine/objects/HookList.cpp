/*
 * Runs one hook on the components that are switched on, rank by rank. An entry is never taken out
 * when its component goes off; it merely stops being current, is skipped, and is erased after its
 * rank has run.
 */
#include "engine/objects/HookList.h"

#include "engine/objects/Component.h"
#include "engine/objects/Contain.h"

bool HookList::Entry::IsCurrent() const {
    // Switched off and on again, a component has a higher turn and a new entry. The old one stays
    // stale, so the hook doesn't run twice.
    return component->on && component->turn == turn;
}

void HookList::Add(Component& component) {
    const auto rank = static_cast<std::size_t>(component.Class().Rank());
    if (rank >= ranks.size())
        ranks.resize(rank + 1);
    ranks[rank].push_back({&component, component.turn});
}

void HookList::Run(Hook hook, const char* name) {
    for (std::size_t rank = 0; rank < ranks.size(); ++rank) {
        // Fixed before the loop, so additions to this rank wait, while ranks.size() is read anew
        // and lets in later ranks.
        const std::size_t count = ranks[rank].size();
        bool hasGaps = false;
        for (std::size_t i = 0; i < count; ++i) {
            // By value: the hook may add to the list.
            const Entry entry = ranks[rank][i];
            if (!entry.IsCurrent())
                hasGaps = true;
            else if (const int failures = Run(entry, hook, name); failures != entry.failures)
                ranks[rank][i].failures = failures;
        }
        if (hasGaps)
            std::erase_if(ranks[rank], [](const Entry& entry) { return !entry.IsCurrent(); });
    }
}

int HookList::Run(const Entry& entry, Hook hook, const char* name) {
    constexpr int MostFailures = 100;
    Component& component = *entry.component;
    try {
        (component.*hook)();
        return 0;
    } catch (...) {
        // Failures 2 to 99 are counted silently. At 99 earlier ones, 99 + 1 reaches the limit; a
        // single success returns 0 and starts the count again.
        if (entry.failures == 0) {
            LogFailure(component, name);
        } else if (entry.failures + 1 == MostFailures) {
            const std::string call = std::string(name) + ", which has failed " +
                                     std::to_string(MostFailures) + " times in a row and is switched off";
            LogFailure(component, call.c_str());
            component.SetEnabled(false);
        }
        return entry.failures + 1;
    }
}

void HookList::DropSwitchedOff() {
    // IsCurrent reads the component through a plain pointer, so the components must still be alive
    // here.
    for (std::vector<Entry>& rank : ranks)
        std::erase_if(rank, [](const Entry& entry) { return !entry.IsCurrent(); });
}
