/*
 * Keeps what was done in a list, the newest at the back and at most 100 of them. HasAny first
 * drops those at the back that are no longer there, and TakeBackLast calls it before it takes the
 * newest.
 */
#include "game/editor/Deeds.h"

#include <utility>

#include "game/editor/MapDraft.h"

void Deeds::OnFirstFrame() {
    MapDraft::instance->Opened.Add(*this, [this] { deeds.clear(); });
}

void Deeds::Note(Deed deed) {
    constexpr std::size_t Most = 100;
    deeds.push_back(std::move(deed));
    if (deeds.size() > Most)
        deeds.erase(deeds.begin());
}

bool Deeds::HasAny() {
    while (!deeds.empty() && !deeds.back().isThere())
        deeds.pop_back();
    return !deeds.empty();
}

void Deeds::TakeBackLast() {
    if (!HasAny())
        return;
    // It may note others.
    const Deed last = deeds.back();
    last.takeBack();
}
