#pragma once

#include <functional>
#include <vector>

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

/// Rows of one kind, one for each record that code has. It stands beside a Column or Grid, often below a
/// Scroll:
///
///     list->Fill(names, [](SceneObject& row, const std::string& name) {
///         row.Get<Text>()->SetPlainText(name);
///     });
///
/// Rows are copies of `row` and are used again for the next records, so the function sets all that differs. A
/// long list grows over some frames, and holds up none. With `perPage` it shows that many at once, and turns
/// pages.
class List : public PanelPart {
public:
    static void Describe(ClassOf<List>& it);

    /// The player pressed the button that a row is; its record counts from 0.
    Event<int> Pressed;
    /// A pointer came to it, or the last one went from it.
    Event<int> Pointed, Left;

    template <class Record, class Show>
    void Fill(std::vector<Record> records, Show show) {
        const int count = static_cast<int>(records.size());
        Fill(count, [records = std::move(records), show = std::move(show)](SceneObject& row, int record) {
            show(row, records[static_cast<std::size_t>(record)]);
        });
    }
    /// Page, place and chosen row stay, as when the same list is asked for again. `Clear` before another one.
    void Fill(int count, std::function<void(SceneObject& row, int record)> show);
    /// Leaves nothing, not even the word for an empty list, and goes back to the top.
    void Clear();
    /// Shows a record anew if it has a row now, as when its picture has come.
    void Refresh(int record);

    /// Lights that row alone; -1 is none.
    void Choose(int record);
    int Chosen() const { return chosen; }

    int Count() const { return count; }
    int Page() const { return page; }
    int Pages() const;
    void OpenPage(int page);

private:
    void OnCreated() override;
    void OnFrame() override;
    void ShowPage();
    void AddRows(int most);
    void ShowRow(std::size_t place);
    /// How many records the open page has.
    std::size_t Wanted() const;

    // ---- Set by the content
    Ref<SceneObject> row;      // a template, or a hidden object
    int perPage = 0;           // 0 shows all
    Ref<Button> before, next;  // turn the pages; unseen while there is only one
    Ref<Text> pageText;        // "2/5"
    Ref<SceneObject> ifEmpty;  // seen while a filled list has no records

    std::function<void(SceneObject&, int)> show;
    std::vector<Ref<SceneObject>> rows;
    std::size_t shown = 0;
    int count = 0, page = 0, chosen = -1;
};
