#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/panels/Dialog.h"

class MenuPage;

/// The hub of the main menu and of the lobby: which section is open, and what the player is told.
class MainMenuController : public Component {
public:
    static void Describe(ClassOf<MainMenuController>& it);

    static inline Instance<MainMenuController> instance;

    enum class Section {
        Home,
        Campaign,
        CreateCustom,
        Join,
        Editor,
        Waves,
        Weapons,
        Avatar,
        Research,
        Experience,
        Settings,
        Backup,
        FirstStart
    };

    static bool IsInLobby();

    // ---- Set by the scene

    /// Changed by `OpenSection`.
    Section currentSection = Section::Home;
    /// A title and a sentence, for results and errors.
    Ref<Dialog> genericPanel;
    Ref<Dialog> exitPanel;
    Ref<Text> playerName;
    /// The panel with the player and the entries; a first start does without.
    Ref<SceneObject> places;

    // ---- Sections and messages

    /// Shows the section's `MenuPage` and hides all others. Of several it is the one that was open last.
    void OpenSection(Section section);
    /// The page with this `tab`.
    void OpenTab(Section section, const std::string& tab);
    /// With that page the section opens next.
    void PrepareTab(Section section, const std::string& tab) { (*lastTabs)[section] = tab; }
    /// Leads to where one chooses a name, and back here once that is done.
    void AskForName();
    /// Stands the player before the panels, wherever in the room that one has gone.
    void CallPlayer();
    /// The player has done so.
    void NoteNewName();
    /// In the order of their tabs.
    static std::vector<Ref<MenuPage>> PagesOf(Section section);
    /// Fills the generic panel and opens it.
    void ShowMessage(const std::string& title, const std::string& description);

    Event<> SectionOpened;

    // ---- What its controls do

    void RefreshUserName();
    /// For the hangar's door: the first time, it leads to the campaign. A page that is open already stays.
    void SetCampaign();
    /// Travels to a scene alone.
    void Visit(const std::string& sceneName);
    /// Asks first.
    void ExitGame() { exitPanel->Open(); }
    void Quit();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    /// Who comes back from a match finds the page on which it was started, but is greeted after the
    /// campaign's last one.
    Section FirstSection() const;

    static inline PerGame<Section> lastInHangar{Section::Home};
    /// The hangar has greeted who has won the campaign.
    static inline PerGame<bool> knowsOfVictory{false};
    /// Also for who comes back from a match.
    static inline PerGame<std::map<Section, std::string>> lastTabs;
    /// Where the player wants to be with a name.
    std::optional<Section> needsName;
    /// In metres, of the panels' middle above the floor.
    float height = 0;
    bool hasLedToCampaign = false;
    bool wasWorn = false, wasTakenOff = false;
};
