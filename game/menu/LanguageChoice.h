#pragma once

#include <map>

#include "engine/panels/Button.h"

/// Puts a button for each language below its object; the one in use is lit.
class LanguageChoice : public Component {
public:
    static void Describe(ClassOf<LanguageChoice>& it);

    /// The template of the buttons.
    Ref<SceneObject> button;

private:
    void OnFirstFrame() override;
    void Refresh();

    /// By the id of their language.
    std::map<int, Ref<Button>> buttons;
};
