#pragma once

#include "engine/objects/Component.h"
#include "engine/panels/Text.h"

/// Writes the word for loading, and a tip, on a panel of the loading screen.
class TipGeneratorController : public Component {
public:
    static void Describe(ClassOf<TipGeneratorController>& it);

    Ref<Text> loadingText;
    Ref<Text> tipText;
    /// How many the language files have: "Tip0", "Tip1" and so on.
    int tips = 0;

    /// Any of them. The world editor gets none.
    void GenerateTip();
};
