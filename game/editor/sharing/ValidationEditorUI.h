#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

class Box;
class Button;
class List;
class Text;

/// The panel beside the editor's map page that tells what a map still needs before all may play it, and then
/// offers it to them. The `MapChecks` stand beside it.
class ValidationEditorUI : public Component {
public:
    static void Describe(ClassOf<ValidationEditorUI>& it);

    /// None outside of the editor.
    static inline Instance<ValidationEditorUI> instance;

    // ---- Set by the template
    /// All that is seen; active only while it is open.
    Ref<Box> frame;
    Ref<Text> title;
    Ref<List> lines;
    /// Why it has not worked.
    Ref<Text> trouble;
    Ref<Button> saveButton;
    /// Where who has no name yet may choose one, under which others then find the map.
    Ref<SceneObject> maker;

    /// For a map that is to have this status: 1 is for all to play, 2 also to copy.
    void Open(int status);
    void Close();
    bool IsOpen() const;
    /// It was opened or closed.
    Event<> Changed;
    int Status() const { return status; }
    /// Only what has passed, as it was then.
    void SaveToCloud();

private:
    void OnCreated() override;
    void OnFrame() override;

    void RunValidation();
    void ShowResults();
    void ShowEnd(bool isPublished, const std::string& problem);

    int status = 1;
    /// Of the map, when it was checked.
    int changes = 0;
};
