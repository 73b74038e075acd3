/*
 * Lays touches on the sheet and notes them in order, with a copy of the whole ground from before
 * each stroke. Taking a stroke back returns to that copy and lays down again everything else done
 * since, through the same Add that took it first, so later strokes are opened anew with fresh
 * copies. The touches taken out wait in a second list until they are done again or crowded out.
 * Limits on strokes and effort bound both the memory and the time for such a replay.
 */
#include "game/editor/ground/GroundHistory.h"

#include <algorithm>
#include <utility>

#include "engine/rooms/Wire.h"

namespace {

/// Of all touches.
constexpr int MostEffort = 1'000'000;

/// About how many microseconds it takes to do it again; at least some, since it also has to be kept.
int EffortOf(const GroundDab& dab) {
    // Painting grows with the area: a radius of 0.5 costs 50 + 0.25 * 4000 = 1050, where a Raise
    // costs 50 at any radius.
    constexpr int Least = 50;
    constexpr float PaintingAll = 4000;
    constexpr int Resizing = 20'000;
    if (dab.kind == GroundDab::Kind::Resize)
        return Resizing;
    return Least + (dab.kind == GroundDab::Kind::Paint ? int(dab.radius * dab.radius * PaintingAll) : 0);
}

}  // namespace

void GroundHistory::Apply(const GroundTouch& touch) {
    if (touch.dab.kind == GroundDab::Kind::TakeBack)
        TakeBack(touch.player, touch.stroke);
    else if (touch.dab.kind == GroundDab::Kind::DoAgain)
        DoAgain(touch.player, touch.stroke);
    else
        Add(touch);
}

void GroundHistory::Add(const GroundTouch& touch) {
    // Of each stroke a whole ground is kept, half a megabyte.
    constexpr std::size_t MostStrokes = 50;
    // The copy has to be taken before the touch is applied, and `first` before it is appended, or
    // taking the stroke back would leave its first touch in the ground.
    if (touch.stroke && !Has(touch.player, touch.stroke))
        strokes.push_back(
            {touch.player, touch.stroke, touches.size(), std::make_shared<const GroundSheet>(sheet)});
    sheet.Apply(touch.dab);
    // While no stroke is kept, a touch without a number goes into the sheet alone, since no older
    // copy exists from which it would have to be laid down again.
    if (!strokes.empty()) {
        touches.push_back(touch);
        effort += EffortOf(touch.dab);
    }
    // Forgetting the last stroke drops all touches and brings the effort to 0, so this never asks
    // for the front of an empty list.
    while (strokes.size() > MostStrokes || effort > MostEffort)
        ForgetFirst();
}

std::vector<GroundHistory::Stroke>::const_iterator GroundHistory::Find(int player, int stroke) const {
    return std::ranges::find_if(
        strokes, [&](const Stroke& known) { return known.player == player && known.number == stroke; });
}

bool GroundHistory::HasUndone(int player, int stroke) const {
    return std::ranges::any_of(undone, [&](const GroundTouch& touch) { return touch.IsOf(player, stroke); });
}

double GroundHistory::SecondsFor(const GroundTouch& touch) const {
    constexpr double Microsecond = 1e-6;
    int sum = 0;
    const auto add = [&](const GroundTouch& one) { sum += EffortOf(one.dab); };
    if (touch.dab.kind == GroundDab::Kind::TakeBack) {
        // Counts from the stroke's first touch to the newest, its own included. An unknown stroke
        // costs 0, as TakeBack then does nothing.
        if (const auto gone = Find(touch.player, touch.stroke); gone != strokes.end())
            std::for_each(touches.begin() + std::ptrdiff_t(gone->first), touches.end(), add);
    } else if (touch.dab.kind == GroundDab::Kind::DoAgain) {
        for (const GroundTouch& one : undone)
            if (one.IsOf(touch.player, touch.stroke))
                add(one);
    } else {
        add(touch);
    }
    return sum * Microsecond;
}

void GroundHistory::TakeBack(int player, int stroke) {
    const auto gone = Find(player, stroke);
    if (gone == strokes.end())
        return;
    const auto first = touches.begin() + std::ptrdiff_t(gone->first);
    // A copy, since Add appends to the list that is cut here. When A is taken back from A1, B1,
    // A2, the sheet returns to before A1, B1 is added again, and A1 and A2 are kept as undone.
    const std::vector<GroundTouch> later(first, touches.end());
    for (const GroundTouch& touch : later)
        effort -= EffortOf(touch.dab);
    touches.erase(first, touches.end());
    sheet = *gone->before;
    // Strokes that began later go too, because their copies still contain this one. `gone` is
    // invalid from here on.
    strokes.erase(gone, strokes.end());
    // On which land it was made: somebody may choose another size before it is done again.
    std::vector<GroundTouch> own{{player, stroke, {.kind = GroundDab::Kind::Resize, .number = sheet.Size()}}};
    for (const GroundTouch& touch : later)
        if (touch.IsOf(player, stroke))
            own.push_back(touch);
        else
            Add(touch);
    KeepUndone(own);
}

void GroundHistory::KeepUndone(const std::vector<GroundTouch>& stroke) {
    undone.insert(undone.end(), stroke.begin(), stroke.end());
    int all = 0;
    for (const GroundTouch& touch : undone)
        all += EffortOf(touch.dab);
    while (all > MostEffort) {
        // A copy, as erasing moves other touches to the front while they are still being compared.
        // Strokes go whole, the longest undone first, so that none is done again in part.
        const GroundTouch first = undone.front();
        std::erase_if(undone, [&](const GroundTouch& touch) {
            const bool goes = touch.IsOf(first.player, first.stroke);
            all -= goes ? EffortOf(touch.dab) : 0;
            return goes;
        });
    }
}

void GroundHistory::DoAgain(int player, int stroke) {
    // Stable, because touches must be laid down in the order in which they were made, and
    // KeepUndone drops from the front.
    const auto own = std::ranges::stable_partition(
        undone, [&](const GroundTouch& touch) { return !touch.IsOf(player, stroke); });
    const std::vector<GroundTouch> again(own.begin(), own.end());
    undone.erase(own.begin(), own.end());
    const GroundTouch back{player, stroke, {.kind = GroundDab::Kind::Resize, .number = sheet.Size()}};
    for (const GroundTouch& touch : again)
        if (touch.dab.kind != GroundDab::Kind::Resize || touch.dab.number != sheet.Size())
            Add(touch);
    if (sheet.Size() != back.dab.number)
        Add(back);
}

// Touches up to the beginning of the next stroke go: with strokes at 0, 4 and 9, four are dropped
// and the others then begin at 0 and 5. A later touch that kept the forgotten number would open
// that stroke again when replayed.
void GroundHistory::ForgetFirst() {
    const Stroke first = std::move(strokes.front());
    strokes.erase(strokes.begin());
    const std::size_t gone = strokes.empty() ? touches.size() : strokes.front().first;
    for (std::size_t touch = 0; touch < gone; ++touch)
        effort -= EffortOf(touches[touch].dab);
    touches.erase(touches.begin(), touches.begin() + std::ptrdiff_t(gone));
    for (Stroke& stroke : strokes)
        stroke.first -= gone;
    // What lies between later strokes stays for good.
    for (GroundTouch& touch : touches)
        if (touch.IsOf(first.player, first.number))
            touch.stroke = 0;
}

// The undone ones go along, or a later DoAgain would change the ground for the others but not for
// the newcomer.
std::string GroundHistory::Touches() const {
    std::string bytes;
    WireWriter writer(bytes);
    writer.Write(touches);
    writer.Write(undone);
    return bytes;
}

// The sheet must be the sender's `Oldest()`, since Add rebuilds strokes, copies and effort on top
// of it. Both lists are read before anything is added, so a message that fails to be read changes
// nothing.
void GroundHistory::AddTouches(std::string_view bytes) {
    std::vector<GroundTouch> known, gone;
    WireReader reader(bytes);
    reader.Read(known);
    reader.Read(gone);
    const auto isWild = [](GroundTouch& touch) { return !touch.dab.Tame(); };
    std::erase_if(known, isWild);
    std::erase_if(gone, isWild);
    for (const GroundTouch& touch : known)
        Add(touch);
    KeepUndone(gone);
}
