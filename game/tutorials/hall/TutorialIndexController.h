#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Text;

/// The panel that hangs at each station of the training hall, and opens the sections that were reached.
class TutorialIndexController : public Component {
public:
    static void Describe(ClassOf<TutorialIndexController>& it);

    // ---- Set by the template

    /// Has a button for each section, of that name.
    Ref<SceneObject> basicPanel;
    /// What is to be done now.
    Ref<Text> basicPanelText;
    /// Its buttons lead away, and so are there only between the lessons.
    Ref<SceneObject> foot;
    /// Begins the lessons, and once more when they are over.
    Ref<Text> startButton;
    /// Leads to the range.
    Ref<SceneObject> rangeButton;

    void OpenSection(const std::string& section);
    /// From the first lesson on.
    void Begin();
    void OpenRange();
    void Leave();

private:
    void OnFrame() override;
    void ShowSections() const;
};
