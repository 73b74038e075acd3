#pragma once

#include <string>

#include "engine/objects/Component.h"

/// Shows the text of its object in the player's language.
class LocalizationUIText : public Component {
public:
    static void Describe(ClassOf<LocalizationUIText>& it);

    std::string key;
    /// The key is what the content has written on the label.
    bool autoRecoverKey = true;

    void TranslateText();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
};
