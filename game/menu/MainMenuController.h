#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/TextField.h"

/// The hub of the main menu and of the lobby: which section is open, and what the player is told.
class MainMenuController : public Component {
public:
    static void Describe(ClassOf<MainMenuController>& it);

    static inline Instance<MainMenuController> instance;

    enum class Section {
        Home,
        Campaign,
        Galaxy,
        CreateCustom,
        Join,
        Editor,
        Weapons,
        Avatar,
        Research,
        Experience,
        Settings
    };

    static bool IsInLobby();

    // ---- Set by the scene

    /// Changed by `OpenSection`.
    Section currentSection = Section::Home;
    /// A title and a sentence, for results and errors.
    Ref<Dialog> genericPanel;
    Ref<Dialog> exitPanel;
    Ref<Text> playerName;
    /// Where the player changes the name; the lobby has none.
    Ref<TextField> userName;

    // ---- Sections and messages

    /// Shows every `MenuPage` of this section and hides the others.
    void OpenSection(Section section);
    /// Fills the generic panel and opens it.
    void ShowMessage(const std::string& title, const std::string& description);

    Event<> SectionOpened;

    // ---- What its controls do

    /// An empty name changes nothing.
    void ChangeUserName(const std::string& name);
    /// Travels to a scene alone.
    void Visit(const std::string& sceneName);
    /// Asks first.
    void ExitGame() { exitPanel->Open(); }
    void Quit();

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;

    void RefreshUserName();
};
