/*
 * Builds the keys from the texts in `rows` and sends what they type to the current `Typing`.
 * `OnCreated` makes one object per row and `AddKey` one per key, whose button calls `Press`.
 * Letter keys are also kept in `letters`, so that `Shift` can rewrite their texts without touching
 * the special keys.
 */
#include "engine/panels/Keyboard.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/panels/Button.h"
#include "engine/panels/Line.h"
#include "engine/panels/Text.h"
#include "engine/panels/Typing.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"

namespace {

constexpr float KeyGap = 8;

// Keys found here get an icon instead of their name and grow by `width`; all others count as
// letters.
constexpr struct {
    std::string_view key;
    const char* icon;
    float width;  // in letters
} Special[] = {
    {"shift", "upgrade", 1.6f}, {"erase", "back", 1.6f}, {"space", "", 5}, {"enter", "check", 1.6f}};

}  // namespace

void Keyboard::Describe(ClassOf<Keyboard>& it) {
    it.Field("rows", &Keyboard::rows);
}

void Keyboard::OnCreated() {
    PanelPart::OnCreated();
    for (const std::string& keys : rows) {
        const Ref<SceneObject> row = CreateEmpty(keys, {.parent = object});
        row->Add<Box>()->grow = 1;
        row->Add<Row>()->gap = KeyGap;
        for (const std::string& key : SplitList(keys, ' '))
            AddKey(row, key);
    }
}

void Keyboard::AddKey(const Ref<SceneObject>& row, const std::string& key) {
    const Ref<SceneObject> made = Create(*Template("Key"), {.parent = row});
    made->SetName(key);
    const auto special = std::ranges::find(Special, key, [](const auto& each) { return each.key; });
    if (special == std::end(Special)) {
        made->Get<Text>()->SetPlainText(key);
        letters.push_back({made, key});
    } else {
        made->Get<Text>()->SetIcon(special->icon);
        made->Get<Box>()->grow = special->width;
    }
    const Ref<Button> button = made->Get<Button>();
    button->keepsField = true;
    // The key is captured as a copy, since the reference ends with the loop in `OnCreated`.
    button->Pressed.Add(*this, [this, key] { Press(key); });
}

void Keyboard::Press(const std::string& key) {
    Typing& typing = Typing::Current();
    if (key == "shift")
        return Shift(!isShifted);
    if (key == "erase" || key == "enter") {
        typing.Press(key == "erase" ? PanelKey::Backspace : PanelKey::Enter);
        return;
    }
    typing.Type(key == "space" ? " " : isShifted ? UpperCase(key) : key);
    // Shift holds for one typed key; "erase" and "enter" return earlier and leave it as it is.
    Shift(false);
}

void Keyboard::Shift(bool on) {
    isShifted = on;
    for (const auto& [key, letter] : letters)
        key->Get<Text>()->SetPlainText(on ? UpperCase(letter) : letter);
}
