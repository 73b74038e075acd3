#include "engine/objects/HookList.h"

#include "engine/objects/Component.h"
#include "engine/objects/Contain.h"

bool HookList::Entry::IsCurrent() const { return component->on && component->turn == turn; }

void HookList::Add(Component& component) {
    const auto rank = static_cast<std::size_t>(component.Class().Rank());
    if (rank >= ranks.size())
        ranks.resize(rank + 1);
    ranks[rank].push_back({&component, component.turn});
}

void HookList::Run(Hook hook, const char* name) {
    for (std::size_t rank = 0; rank < ranks.size(); ++rank) {
        const std::size_t count = ranks[rank].size();
        bool hasGaps = false;
        for (std::size_t i = 0; i < count; ++i) {
            // By value: the hook may add to the list.
            const Entry entry = ranks[rank][i];
            if (entry.IsCurrent())
                Contain(*entry.component, name, [&] { (entry.component->*hook)(); });
            else
                hasGaps = true;
        }
        if (hasGaps)
            std::erase_if(ranks[rank], [](const Entry& entry) { return !entry.IsCurrent(); });
    }
}

void HookList::DropSwitchedOff() {
    for (std::vector<Entry>& rank : ranks)
        std::erase_if(rank, [](const Entry& entry) { return !entry.IsCurrent(); });
}
