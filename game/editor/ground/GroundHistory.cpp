#include "game/editor/ground/GroundHistory.h"

#include <algorithm>
#include <utility>

#include "engine/rooms/Wire.h"

void GroundHistory::Apply(const GroundTouch& touch) {
    if (touch.dab.kind == GroundDab::Kind::TakeBack)
        TakeBack(touch.player, touch.stroke);
    else
        Add(touch);
}

void GroundHistory::Add(const GroundTouch& touch) {
    // Of each stroke a whole ground is kept, half a megabyte; and a stroke is taken back by doing again what
    // came after it.
    constexpr std::size_t MostStrokes = 50, MostTouches = 5000;
    if (touch.stroke && !Has(touch.player, touch.stroke))
        strokes.push_back({touch.player, touch.stroke, touches.size(), sheet});
    sheet.Apply(touch.dab);
    if (!strokes.empty())
        touches.push_back(touch);
    while (strokes.size() > MostStrokes || touches.size() > MostTouches)
        ForgetFirst();
}

bool GroundHistory::Has(int player, int stroke) const {
    return std::ranges::any_of(strokes, [&](const Stroke& known) {
        return known.player == player && known.number == stroke;
    });
}

void GroundHistory::TakeBack(int player, int stroke) {
    const auto gone = std::ranges::find_if(strokes, [&](const Stroke& known) {
        return known.player == player && known.number == stroke;
    });
    if (gone == strokes.end())
        return;
    const auto first = touches.begin() + std::ptrdiff_t(gone->first);
    const std::vector<GroundTouch> later(first, touches.end());
    touches.erase(first, touches.end());
    sheet = std::move(gone->before);
    strokes.erase(gone, strokes.end());
    for (const GroundTouch& touch : later)
        if (!touch.IsOf(player, stroke))
            Add(touch);
}

void GroundHistory::ForgetFirst() {
    const Stroke first = std::move(strokes.front());
    strokes.erase(strokes.begin());
    const std::size_t gone = strokes.empty() ? touches.size() : strokes.front().first;
    touches.erase(touches.begin(), touches.begin() + std::ptrdiff_t(gone));
    for (Stroke& stroke : strokes)
        stroke.first -= gone;
    // What lies between later strokes stays for good.
    for (GroundTouch& touch : touches)
        if (touch.IsOf(first.player, first.number))
            touch.stroke = 0;
}

std::string GroundHistory::Touches() const {
    std::string bytes;
    WireWriter(bytes).Write(touches);
    return bytes;
}

void GroundHistory::AddTouches(std::string_view bytes) {
    std::vector<GroundTouch> known;
    WireReader(bytes).Read(known);
    for (GroundTouch& touch : known)
        if (touch.dab.Tame())
            Add(touch);
}
