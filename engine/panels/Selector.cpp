/*
 * Keeps a list of titles and the index of the one shown. Arrows, keys, `Next` and `Previous` go
 * through `Step`, which picks the new index and hands it to `SetIndex`. That shows it by
 * `ShowIndex` and then raises the events of the item and of the selector. `ShowIndex` alone raises
 * neither, so it also serves to bring the text in line at creation and after new titles.
 */
#include "engine/panels/Selector.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Box.h"
#include "engine/panels/Text.h"

namespace {

constexpr Vector2 MarkSize{28, 8};
constexpr float MarkGap = 8;
/// From the middle of a low one, so that they stay clear of its word.
constexpr float MarksBelow = 40;

}  // namespace

void Selector::Item::Describe(ClassOf<Item>& it) {
    it.Field("title", &Item::title);
    it.Event("Chosen", &Item::Chosen);
}

void Selector::Describe(ClassOf<Selector>& it) {
    it.Inherits<Control>();
    it.Field("items", &Selector::items);
    it.Field("index", &Selector::index);
    it.Field("turns", &Selector::turns);
    it.Field("hasWordButton", &Selector::hasWordButton);
    it.Event("Changed", &Selector::Changed);
    it.Event("WordPressed", &Selector::WordPressed);
    it.Method("SetIndex", &Selector::SetIndex);
    it.Method("ShowIndex", &Selector::ShowIndex);
    it.Method("Next", &Selector::Next);
    it.Method("Previous", &Selector::Previous);
}

void Selector::SetIndex(int to) {
    ShowIndex(to);
    if (items.empty())
        return;
    // `index` is already clamped here, unlike `to`: with three items, `SetIndex(7)` raises
    // `Chosen` of the item at 2.
    std::next(items.begin(), index)->Chosen.Raise();
    Changed.Raise(index);
}

void Selector::ShowIndex(int to) {
    // The inner maximum keeps the upper bound at 0 for an empty list; `std::clamp` must not get -1
    // as its upper bound with 0 as its lower.
    index = std::clamp(to, 0, std::max(Count() - 1, 0));
    if (const Ref<Text> text = object.Get<Text>())
        text->SetText(Title());
    Touch();
}

void Selector::Step(int way) {
    // With three items, a step on from 2 gives 3, which becomes 0 if it turns. Otherwise nothing
    // changes and no event is raised.
    const int to = index + way;
    if (to >= 0 && to < Count())
        SetIndex(to);
    else if (turns && Count() > 1)
        SetIndex(to < 0 ? Count() - 1 : 0);
}

void Selector::SetTitles(const std::vector<std::string>& titles) {
    // The items are made anew, so whatever listened to `Chosen` of the old ones goes with them.
    // The index stays, clamped to the new count.
    items.clear();
    for (const std::string& title : titles)
        items.emplace_back().title = title;
    ShowIndex(index);
}

void Selector::OnCreated() {
    Control::OnCreated();
    ShowIndex(index);
}

void Selector::Release(Vector2 point, bool isOver) {
    // An arrow is meant by who points somewhere beside it, too.
    const float word = object.Get<Box>()->Extent().x / 4;
    // `point.x` counts from the middle. In a box 400 wide, less than 100 to either side is the
    // word; beyond that, or without a word button, the sign gives the direction.
    if (isOver && hasWordButton && std::abs(point.x) < word)
        WordPressed.Raise();
    else if (isOver)
        Step(point.x < 0 ? -1 : 1);
}

bool Selector::Press(PanelKey key) {
    if (key != PanelKey::Left && key != PanelKey::Right)
        return false;
    // The key counts as used even when the selector is at its end and stays there.
    Step(key == PanelKey::Left ? -1 : 1);
    return true;
}

Vector2 Selector::Sides() const {
    return {SignSize, SignSize};
}

void Selector::Draw(Painter& painter, const Box& box) {
    Control::Draw(painter, box);
    const Area area = box.Inside();
    const float side = 12, middle = -SignSize / 2;
    painter.Icon("previous", {area.low.x + side, middle}, SignSize, painter.ground.tone.icon);
    painter.Icon("next", {area.high.x - side - SignSize, middle}, SignSize, painter.ground.tone.icon);

    const float step = MarkSize.x + MarkGap;
    // With the lower edge at -50, 12 above it would be -38, too near the word, so -40 is taken. A
    // higher box puts the marks further down.
    const float low = std::min(area.low.y + 12, -MarksBelow);
    // Centres the row, which has no gap after its last mark: three marks take 3 * 36 - 8 = 100
    // units and start at -50.
    float left = -(step * static_cast<float>(Count()) - MarkGap) / 2;
    // So many would tell nothing.
    if (left < area.low.x + side + SignSize)
        return;
    for (int i = 0; i < Count(); ++i, left += step)
        painter.Rectangle({{left, low}, {left + MarkSize.x, low + MarkSize.y}},
                          painter.theme.ColourOf(i == index ? "own" : "line"));
}
