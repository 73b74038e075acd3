#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

class Button;
class ContextualUIEditActor;
class ContextualUIEditStructure;
class MenuPlacement;
class Text;

/// The hand menu: tabs, read-outs, a line for hints, and one page at a time. The rig says when it opens and
/// closes; where it stands is up to the `MenuPlacement` beside it. Its own object is always active.
class ContextualUIController : public Component {
public:
    static void Describe(ClassOf<ContextualUIController>& it);

    /// None in scenes without a rig.
    static inline Instance<ContextualUIController> instance;

    /// A page that has a tab. The tab is hidden while there is no page, and that of the scores outside of
    /// matches.
    struct Tab {
        Ref<Button> button;
        Ref<SceneObject> page;
        /// The key of its heading; none for a page that shows its own.
        std::string title;

        static void Describe(ClassOf<Tab>& it);
    };

    // ---- Set by the template. The menu of the editor lacks much of it.

    /// All that is seen; active only while the menu shows.
    Ref<SceneObject> canvas;
    /// The first is what it opens with.
    Ref<SceneObject> inventoryPanel, mapPanel, scoreBoardPanel, gamePanel, settingsPanel;
    /// These two come with a selection, and have no tab.
    Ref<SceneObject> editActorPanel, editStructurePanel;
    Ref<SceneObject> tabs;
    std::vector<Tab> tabPages;
    Ref<Text> title, totalMinerals, currentSupply, banner;
    Ref<Button> pinButton;
    /// There while the player looks from above.
    Ref<Button> wayDown;
    /// Shows the player's standing by one of six icons, the lowest first. Rivals have none.
    Ref<Text> inventoryIcons;
    std::vector<std::string> inventoryIconsMeshes;
    /// Shown beside the map where players fight each other; none in all other matches.
    Ref<SceneObject> quickScoreBoard;

    /// The page that was shown last.
    Ref<SceneObject> lastPanel;
    /// It rides on a hand; otherwise it floats before the player.
    bool pinnedToHand = true;
    bool pinnedToRightHand = false;

    // ---- For the rig

    /// A floating menu comes before the player's eyes if asked to, and otherwise stays where it was.
    void OpenUI(bool placeAnew = true);
    void CloseUI();
    /// What the menu grows out of: the intercom.
    void FollowObject(Ref<SceneObject> target);
    void UnFollowObject() { FollowObject(nullptr); }

    // The other hand then has the pointer.
    void PinToSecondaryHand();
    void PinToMainHand();
    void PinToCharacther() { pinnedToHand = false; }
    /// From the hand to floating, or back.
    void TogglePinMode();
    /// A pause that came by itself opened it, so the player may not look for it on a hand.
    bool IsOpenForPause() const { return isOpenForPause; }

    /// From above the menu stays in a corner of the window, whether it is open or not.
    void Dock(bool docked);
    bool IsShown() const;
    /// Of the window of a player without a headset.
    bool Hides(Vector2 pixel) const;

    // ---- Pages

    void AddTab(const Tab& tab);
    /// Hides the others. None, as for a page that this menu lacks, changes nothing.
    void ShowPanel(Ref<SceneObject> panel);
    void HidePanels();
    void ShowTabs(bool show);
    void ShowQuickScorePanel(bool show);
    /// For pages without a tab. It never acts as tags.
    void SetTitle(const std::string& text);

    ContextualUIEditActor& UnitPage() const;
    ContextualUIEditStructure& StructurePage() const;

    /// The hint goes by itself after three seconds if asked to.
    void ShowBanner(const std::string& text, bool autoDeactivate);
    void DeactivateBanner();
    /// What a pointer rests on, in the same place while no hint stands there. An empty text ends it.
    void Explain(const std::string& text);
    /// Of what has changed since. One that doesn't go by itself stays.
    void EndHint();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void ShowBuildPage() const;
    void SetInventoryMesh() const;
    void Pin(bool toMainHand);
    void ShowFigures();
    void FitTitle();
    void GoDown();
    void ShowPause();
    void EndPause();

    Ref<MenuPlacement> placement;
    /// Its text and room, when its size was chosen.
    std::pair<std::string, float> fittedTitle;
    bool isOpen = false;
    bool isDocked = false;
    bool isOpenForPause = false;
    bool isHintBrief = false;
    /// The banner says what a pointer rests on.
    bool isExplaining = false;
};
