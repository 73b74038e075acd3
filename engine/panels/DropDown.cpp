/*
 * Shows one option and, while open, a row for each of them. `Open` copies the template `option`
 * into rows and keeps them in `shown`; `Close` destroys them, and an empty `shown` also stands for
 * a closed list. A pressed row goes through `Choose`, which raises `Changed`, while `SetIndex` and
 * `SetOptions` change the display silently.
 */
#include "engine/panels/DropDown.h"

#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

void DropDown::Describe(ClassOf<DropDown>& it) {
    it.Inherits<Control>();
    it.Field("options", &DropDown::options);
    it.Field("index", &DropDown::index);
    it.Field("list", &DropDown::list);
    it.Field("option", &DropDown::option);
    it.Event("Changed", &DropDown::Changed);
    it.Method("SetIndex", &DropDown::SetIndex);
    it.Method("Open", &DropDown::Open);
    it.Method("Close", &DropDown::Close);
}

void DropDown::OnCreated() {
    Control::OnCreated();
    SetIndex(index);
}

std::string DropDown::Option() const {
    return options.empty() ? "" : options[static_cast<std::size_t>(index)];
}

void DropDown::SetIndex(int to) {
    // Without options the upper limit is 0, not -1, so `clamp` gets a valid range and `index`
    // becomes 0; `Option` checks for that case itself.
    index = std::clamp(to, 0, std::max(static_cast<int>(options.size()) - 1, 0));
    if (const Ref<Text> text = object.Get<Text>())
        text->SetText(Option());
}

void DropDown::SetOptions(std::vector<std::string> to) {
    Close();
    options = std::move(to);
    SetIndex(index);
}

void DropDown::Open() {
    // Rows of an earlier opening go first, or they would stand there twice.
    Close();
    for (std::size_t i = 0; i < options.size(); ++i) {
        const Ref<SceneObject> row = Create(*option, {.parent = option->Parent()});
        row->SetActive(true);
        row->Get<Text>()->SetText(options[i]);
        const Ref<Button> button = row->Get<Button>();
        button->SetSelected(static_cast<int>(i) == index);
        button->Pressed.Add(*this, [this, i] { Choose(static_cast<int>(i)); });
        shown.push_back(row);
    }
    list->SetActive(true);
    const Ref<Box> box = list->Get<Box>();
    box->SetSize({object.Get<Box>()->Extent().x, 0});
    box->Float(Vertical::Bottom);
}

void DropDown::Close() {
    list->SetActive(false);
    // `shown` is emptied before the rows are destroyed; a row that is already gone is passed over.
    for (const Ref<SceneObject>& row : std::exchange(shown, {}))
        if (row)
            row->Destroy();
}

void DropDown::Choose(int to) {
    Close();
    SetIndex(to);
    Changed.Raise(index);
}

void DropDown::Release(Vector2, bool isOver) {
    if (isOver)
        Open();
}

bool DropDown::Press(PanelKey key) {
    if (key != PanelKey::Escape || shown.empty())
        return false;
    Close();
    return true;
}

Vector2 DropDown::Sides() const {
    return {0, SignSize + 12};
}

void DropDown::Draw(Painter& painter, const Box& box) {
    Control::Draw(painter, box);
    // The arrow that points to the right elsewhere, turned down.
    const Painter::Ground ground = painter.ground;
    // The origin moves to the middle of the arrow, so that it turns about itself.
    painter.ground.place = ground.place * Matrix::Place({box.Content().high.x - SignSize / 2, 0, 0},
                                                        Quaternion::Euler(0, 0, -90), Vector3::One);
    painter.Icon("next", {-SignSize / 2, -SignSize / 2}, SignSize, ground.tone.icon);
    // What is drawn after this must not be turned as well.
    painter.ground = ground;
}
