#pragma once

#include <optional>

#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/Tabs.h"
#include "engine/panels/Text.h"
#include "game/menu/progression/ResearchTree.h"

class TechUpgrade;

/// The page of research: the tree's buttons stand below it, and one of them is told about.
class ResearchController : public Component {
public:
    static void Describe(ClassOf<ResearchController>& it);

    /// Each page of them has its part of the tree.
    Ref<Tabs> tabs;
    /// What is told about.
    Ref<TechUpgrade> currentButton;
    Ref<Text> sign, titleTxt, infoTxt, costTxt, timeTxt, totalResearchPoints;
    /// Names that without which it does nothing, while the player lacks it.
    Ref<Text> missingTxt;
    /// Why there is no `researchButton`.
    Ref<Text> statusTxt;
    Ref<Button> researchButton;
    /// Shown while any research runs.
    Ref<SceneObject> timeCounter;
    Ref<Text> remainingTimeTxt;
    Ref<Bar> progress;

    /// Points were paid, or a research is complete.
    Event<> Changed;

    /// Also a short one, which holds up all others on this page.
    std::optional<ResearchTree::Running> Running() const;

    void SetResearchInfo(const Ref<TechUpgrade>& thisButton);
    void Research();

private:
    void OnFirstFrame() override;
    void OnEnabled() override { Show(); }
    void OnFrame() override;

    /// What is told about always stands on the open page.
    void ChooseOnOpenPage();
    void EndShortResearch();
    /// Empty when the chosen one can begin.
    std::string Status() const;
    void Show();

    /// It is the player's already; this is for the eye.
    std::optional<ResearchTree::Running> shortResearch;
    double shortSince = 0;
    bool wasRunning = false;
};
