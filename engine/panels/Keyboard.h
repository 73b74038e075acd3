#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/panels/PanelPart.h"

/// Types into the text field that is being edited. Its keys stand in rows, with blanks between them; "shift",
/// "erase", "space" and "enter" are keys too.
class Keyboard : public PanelPart {
public:
    static void Describe(ClassOf<Keyboard>& it);

    /// As the player does.
    void Press(const std::string& key);

private:
    void OnCreated() override;
    void AddKey(const Ref<SceneObject>& row, const std::string& key);
    void Shift(bool on);

    std::vector<std::string> rows;
    bool isShifted = false;
    struct Letter {
        Ref<SceneObject> key;
        std::string letter;
    };
    std::vector<Letter> letters;
};
