#pragma once

#include <iterator>
#include <list>
#include <string>
#include <vector>

#include "engine/panels/Control.h"

/// A list whose entries never change their place, as events ask for it.
template <class T>
struct TypeFor<std::list<T>> : ListType {
    const Type& Element() const override { return TypeOf<T>(); }
    std::size_t Size(const void* list) const override {
        return static_cast<const std::list<T>*>(list)->size();
    }
    void Resize(void* list, std::size_t size) const override {
        static_cast<std::list<T>*>(list)->clear();
        static_cast<std::list<T>*>(list)->resize(size);
    }
    void* At(void* list, std::size_t index) const override {
        return &*std::next(static_cast<std::list<T>*>(list)->begin(), static_cast<std::ptrdiff_t>(index));
    }
};

/// One of a few words, with an arrow to each side. The left half of it goes back, the right half on.
class Selector : public Control {
public:
    static void Describe(ClassOf<Selector>& it);

    struct Item {
        static void Describe(ClassOf<Item>& it);

        std::string title;
        Event<> Chosen;
    };

    /// After the last item comes the first. Not on a scale: beyond its most there is not its least.
    bool turns = true;
    /// Only a quarter at each end chooses; the word between the arrows is a button.
    bool hasWordButton = false;

    /// Another item was chosen, by the player or by code.
    Event<int> Changed;
    Event<> WordPressed;

    int Index() const { return index; }
    std::string Title() const { return items.empty() ? "" : TitleOf(index); }
    int Count() const { return static_cast<int>(items.size()); }
    const std::string& TitleOf(int item) const { return std::next(items.begin(), item)->title; }
    /// As the player does, with the events of that item, also if it is chosen already. Past the end it is the
    /// last one.
    void SetIndex(int index);
    /// Only shows it.
    void ShowIndex(int index);
    void Next() { Step(1); }
    void Previous() { Step(-1); }
    /// Without events of their own; `Changed` tells which is chosen.
    void SetTitles(const std::vector<std::string>& titles);

    Vector2 Sides() const override;
    void Draw(Painter& painter, const Box& box) override;
    void Release(Vector2 point, bool isOver) override;
    bool Press(PanelKey key) override;

private:
    void OnCreated() override;
    void Step(int way);

    std::list<Item> items;
    int index = 0;
};
