/*
 * Keeps a pool of row objects and shows one page of records in it. Fill stores the count and the
 * show function and goes to OpenPage, which limits the page, sets the buttons and calls ShowPage.
 * That fills the rows at hand and leaves the missing ones to AddRows, which goes on in OnFrame.
 * Throughout, shown counts the rows filled for the open page, and a record is page * perPage plus
 * its place.
 */
#include "engine/panels/List.h"

#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/panels/Scroll.h"

namespace {

/// About what a page shows at first sight; a row of a picture and some texts takes a tenth of a millisecond.
constexpr int RowsAFrame = 12;

void SetSeen(const Ref<Component>& part, bool isSeen) {
    if (part)
        part->object.SetActive(isSeen);
}

}  // namespace

void List::Describe(ClassOf<List>& it) {
    it.Field("row", &List::row);
    it.Field("perPage", &List::perPage);
    it.Field("before", &List::before);
    it.Field("next", &List::next);
    it.Field("pageText", &List::pageText);
    it.Field("ifEmpty", &List::ifEmpty);
    it.Event("Pressed", &List::Pressed);
}

void List::OnCreated() {
    PanelPart::OnCreated();
    if (before)
        before->Pressed.Add(*this, [this] { OpenPage(page - 1); });
    if (next)
        next->Pressed.Add(*this, [this] { OpenPage(page + 1); });
    // Below a hidden object it may have been filled before.
    if (!show)
        Clear();
}

void List::Fill(int newCount, std::function<void(SceneObject&, int)> newShow) {
    count = newCount;
    show = std::move(newShow);
    if (chosen >= count)
        chosen = -1;
    if (ifEmpty)
        ifEmpty->SetActive(count == 0);
    OpenPage(page);
}

void List::Clear() {
    // With no records no row is shown, so the empty function is not called.
    Fill(0, {});
    // Comes after Fill, which has just made it visible for a count of 0.
    if (ifEmpty)
        ifEmpty->SetActive(false);
    chosen = -1;
    if (const Ref<SceneObject> parent = object.Parent())
        if (const Ref<Scroll> scroll = parent->Get<Scroll>())
            scroll->SetPosition(0);
}

// Rounds up: 7 records at 3 a page give (7 + 2) / 3 = 3 pages. No records still count as one page,
// which keeps the range in OpenPage valid.
int List::Pages() const {
    return perPage > 0 ? std::max((count + perPage - 1) / perPage, 1) : 1;
}

void List::OpenPage(int to) {
    page = std::clamp(to, 0, Pages() - 1);
    SetSeen(before, Pages() > 1);
    SetSeen(next, Pages() > 1);
    SetSeen(pageText, Pages() > 1);
    if (before)
        before->SetUsable(page > 0);
    if (next)
        next->SetUsable(page < Pages() - 1);
    if (pageText)
        pageText->SetText(std::to_string(page + 1) + "/" + std::to_string(Pages()));
    ShowPage();
}

// On page 2 of 7 records at 3 a page this is min(7 - 6, 3) = 1.
std::size_t List::Wanted() const {
    return static_cast<std::size_t>(perPage > 0 ? std::min(count - page * perPage, perPage) : count);
}

void List::ShowPage() {
    // Rows beyond this number stay in the pool, hidden, for a fuller page.
    shown = std::min(Wanted(), rows.size());
    for (std::size_t place = 0; place < rows.size(); ++place) {
        rows[place]->SetActive(place < shown);
        if (place < shown)
            ShowRow(place);
    }
    AddRows(RowsAFrame);
}

void List::OnFrame() {
    AddRows(RowsAFrame);
}

void List::AddRows(int most) {
    for (; most > 0 && shown < Wanted(); --most) {
        const Ref<SceneObject> made = Create(*row, {.parent = object});
        made->SetActive(true);
        if (const Ref<Button> button = made->Get<Button>()) {
            // The place is fixed for a row, while the page is read at the press, so a row used
            // again reports its new record.
            const int place = static_cast<int>(shown);
            button->Pressed.Add(*this, [this, place] { Pressed.Raise(page * perPage + place); });
            button->Entered.Add(*this, [this, place] { Pointed.Raise(page * perPage + place); });
            button->Left.Add(*this, [this, place] { Left.Raise(page * perPage + place); });
        }
        // Stored first, since ShowRow looks the row up by its place.
        rows.push_back(made);
        ShowRow(shown++);
    }
}

void List::ShowRow(std::size_t place) {
    const int record = page * perPage + static_cast<int>(place);
    if (const Ref<Button> button = rows[place]->Get<Button>())
        button->SetSelected(record == chosen);
    show(*rows[place], record);
}

void List::Refresh(int record) {
    // Negative for earlier pages and for -1, so Choose can refresh both rows without asking where
    // they are.
    const int place = record - page * perPage;
    if (place >= 0 && static_cast<std::size_t>(place) < shown)
        ShowRow(static_cast<std::size_t>(place));
}

void List::Choose(int record) {
    const int old = std::exchange(chosen, record);
    Refresh(old);
    Refresh(chosen);
}
