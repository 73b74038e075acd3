#pragma once

#include "engine/panels/List.h"

/// Fills the list beside it with all languages; the one in use is lit.
class LanguageChoice : public Component {
public:
    static void Describe(ClassOf<LanguageChoice>&) {}

private:
    void OnFirstFrame() override;
    void Show();
};
