#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/panels/IconAsset.h"

class LocalizationUIText;

/// A page of the `EditorMenu`, which shows it by a tab with this sign. One without a sign has no tab.
class EditorMenuPage : public Component {
public:
    static void Describe(ClassOf<EditorMenuPage>& it);

    IconAsset sign;
    /// The key of its heading.
    std::string title;
    Ref<LocalizationUIText> heading;
    /// Only the master takes all to a match.
    Ref<SceneObject> playButton;

    /// Saves the map, and starts a match on it.
    void Play();

private:
    void OnCreated() override;
    void OnEnabled() override;
};
