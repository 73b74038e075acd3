#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class AddressablesVideoLoader;
class Bar;
class Button;
class ControlSign;
class Tabs;
class Text;

/// The panel that hangs at each station of the training hall. One page opens the sections that were reached;
/// the other shows clips of what comes later.
class TutorialIndexController : public Component {
public:
    static void Describe(ClassOf<TutorialIndexController>& it);

    // ---- Set by the template

    /// Has a button for each section, of that name.
    Ref<SceneObject> basicPanel;
    /// What is to be done now.
    Ref<Text> basicPanelText;
    /// Says where one's own weapons are, while others are lent.
    Ref<Text> lentGuns;
    /// How far the player has come; hidden between the lessons.
    Ref<Bar> progressBar;
    /// Has the buttons of the clips.
    Ref<SceneObject> advancedPanel;
    Ref<Tabs> pages;
    Ref<AddressablesVideoLoader> videoLoader;
    /// Beside the words of a clip: what does that.
    Ref<ControlSign> clipControl;
    /// Its buttons lead away, and so are there only between the lessons.
    Ref<SceneObject> foot;
    /// Begins the lessons, and once more when they are over.
    Ref<Text> startButton;
    /// Leads to the range.
    Ref<SceneObject> rangeButton;
    /// Leads to the hangar.
    Ref<Button> leaveButton;

    void OpenSection(const std::string& section);
    /// From the first lesson on.
    void Begin();
    void OpenRange();
    void Leave();
    /// Plays the clip of the button with that name.
    void LoadTip(const std::string& name);
    /// The player has turned to that page.
    void ShowPage(int page);

    /// It hangs near enough before the player's eyes to be read.
    bool IsInView() const;

private:
    void OnFrame() override;
    /// Nobody needs its back, or has it stand in the way.
    void GiveWay() const;
    /// On the post at the entrance, which has a lid in its place while it would do nothing.
    static void OfferButton(bool offers);
    void ShowSections() const;

    /// As the page with the sections shows it.
    std::string section;
};
