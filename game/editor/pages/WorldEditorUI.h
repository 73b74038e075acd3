#pragma once

#include <string>

#include "engine/objects/Component.h"

class Button;
class Picture;
class Text;
class TextField;

/// The editor's page about the map as a whole: its name, and what it is about. Who may play it
/// is up to the `SharingUI` on it.
class WorldEditorUI : public Component {
public:
    static void Describe(ClassOf<WorldEditorUI>& it);

    // ---- Set by the template

    Ref<TextField> mapName;
    /// The text on its button, and the field in their place while it is written.
    Ref<Text> mapDescription;
    Ref<Button> descriptionButton;
    Ref<TextField> descriptionField;
    Ref<Picture> thumbnail;
    /// The mode that it is made for.
    Ref<Text> gameType;
    Ref<Button> saveButton;
    /// For who flies, or looks from above.
    Ref<Button> tableButton;

    void EditDescription();
    /// What this player sees becomes the map's picture.
    void TakeSnapShot();
    void Save();
    void BackToPlatform();
    void BackToMainMenu();

private:
    void OnCreated() override;
    void OnEnabled() override { Show(); }
    void OnFirstFrame() override;
    void OnFrame() override;

    void Show();
    void ShowThumbnail();
    /// The button tells whether all is on the disk.
    void ShowSaving();
    void ChangeText(const std::string& part, const std::string& before, const std::string& text) const;
};
