#pragma once

#include <string>
#include <vector>

#include "engine/panels/Control.h"

/// Shows the chosen one of many options; pressing it opens the list of all.
class DropDown : public Control {
public:
    static void Describe(ClassOf<DropDown>& it);

    /// The player has chosen.
    Event<int> Changed;

    int Index() const { return index; }
    /// The chosen option, or nothing when there are none.
    std::string Option() const;
    /// Only shows it; no event is raised.
    void SetIndex(int index);
    void SetOptions(std::vector<std::string> options);

    void Open();
    void Close();

    Vector2 Sides() const override;
    void Draw(Painter& painter, const Box& box) override;
    void Release(Vector2 point, bool isOver) override;
    bool Press(PanelKey key) override;

private:
    void OnCreated() override;
    void Choose(int option);

    std::vector<std::string> options;
    int index = 0;
    Ref<SceneObject> list;    // shown while it is open
    Ref<SceneObject> option;  // within the list; copied for each
    std::vector<Ref<SceneObject>> shown;
};
