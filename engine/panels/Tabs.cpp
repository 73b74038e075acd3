/*
 * Keeps one page of several active and its button selected. A press on a button and both searches
 * end in Open with a number, which sets the index, brings buttons and pages into line through Show
 * and then raises Changed.
 */
#include "engine/panels/Tabs.h"

#include <algorithm>

#include "engine/log/Log.h"

void Tabs::Page::Describe(ClassOf<Page>& it) {
    it.Field("tab", &Page::tab);
    it.Field("page", &Page::page);
}

void Tabs::Describe(ClassOf<Tabs>& it) {
    it.Field("pages", &Tabs::pages);
    it.Field("index", &Tabs::index);
    it.Event("Changed", &Tabs::Changed);
    it.Method("Open", static_cast<void (Tabs::*)(int)>(&Tabs::Open));
    it.Method("Open", static_cast<void (Tabs::*)(const std::string&)>(&Tabs::Open));
}

void Tabs::OnCreated() {
    PanelPart::OnCreated();
    for (std::size_t i = 0; i < pages.size(); ++i)
        if (pages[i].tab)
            pages[i].tab->Pressed.Add(*this, [this, i] { Open(static_cast<int>(i)); });
    // Not Open, so that Changed stays silent at the start.
    Show();
}

void Tabs::Open(int page) {
    // Of three pages, 7 opens the last (2) and -1 the first. The inner max keeps the upper bound
    // at 0 when there are no pages, as clamp needs it no lower than the other.
    index = std::clamp(page, 0, std::max(static_cast<int>(pages.size()) - 1, 0));
    Show();
    Changed.Raise(index);
}

void Tabs::Open(const std::string& page) {
    const auto found =
        std::ranges::find_if(pages, [&](const Page& each) { return each.page && each.page->Name() == page; });
    if (found == pages.end())
        LogError(Path() + " has no page " + page);
    else
        Open(static_cast<int>(found - pages.begin()));
}

void Tabs::OpenPageWith(Ref<SceneObject> part) {
    // Climbs from the object itself to its parents, so the nearest page wins; without one nothing
    // changes.
    for (; part; part = part->Parent())
        for (std::size_t i = 0; i < pages.size(); ++i)
            if (pages[i].page == part)
                return Open(static_cast<int>(i));
}

void Tabs::Show() const {
    for (std::size_t i = 0; i < pages.size(); ++i) {
        const bool isOpen = static_cast<int>(i) == index;
        if (pages[i].tab)
            pages[i].tab->SetSelected(isOpen);
        if (pages[i].page)
            pages[i].page->SetActive(isOpen);
    }
}
