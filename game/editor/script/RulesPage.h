#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class AllowedList;
class Button;
class Dialog;
class List;
class RuleLine;
class Selector;
class Switch;
class Tabs;
class Text;

/// The editor's page of the rules that a map has for its matches. It only shows them: each is changed in the
/// `MapDraft`, and nothing but a press does that.
class RulesPage : public Component {
public:
    static void Describe(ClassOf<RulesPage>& it);

    // ---- Set by the template

    Ref<Tabs> tabs;
    /// Names the map's mode.
    Ref<Text> modeTab;
    Ref<List> matchRules, playerRules, modeRules;
    Ref<RuleLine> players;
    Ref<Button> weapons, units;
    Ref<AllowedList> allowed;
    Ref<Selector> difficulty;
    /// Players may choose another difficulty; its waves are made by the game, or written by hand.
    Ref<Switch> severalDifficulties, automaticDifficulties;
    Ref<Text> aboutDifficulties;
    /// Asked before waves go that were written for other difficulties.
    Ref<Dialog> dropQuestion;
    // Of the mode: each is hidden where it has no use.
    Ref<Selector> gates, protectMode;
    Ref<Text> aboutMode;
    Ref<SceneObject> noRules;

    void OpenWeapons();
    void OpenUnits();
    void AllowAllWeapons();
    void AllowAllUnits();
    void DropWaves();
    void KeepWaves();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    void Show();
    void ShowDifficulties();
    void ShowMode();
    /// Above the menu, where it covers no other rule.
    void ExplainPointedAt() const;
    void SetSeveral(bool several);
    void SetAutomatic(bool automatic);
    /// What is to hold once those waves are gone.
    void AskToDrop(const std::string& part, bool value);

    std::string partAfterQuestion;
    bool valueAfterQuestion = false;
    int gatesShown = -1;
};
