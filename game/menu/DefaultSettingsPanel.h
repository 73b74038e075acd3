#pragma once

#include "engine/panels/Button.h"
#include "engine/time/Routine.h"

class ContextualUISettings;

/// What a first start asks before the wall appears: the terms, and then the few settings that matter most,
/// sheet by sheet.
class DefaultSettingsPanel : public Component {
public:
    static void Describe(ClassOf<DefaultSettingsPanel>& it);

    /// One of them is shown at a time.
    Ref<SceneObject> EULAPanel, settingsPanel;
    Ref<ContextualUISettings> tabs;
    Ref<Button> prevBtn, nextBtn, closeBtn;
    /// Offers `ConfigureArcade`; then the other asks for the name in its place.
    Ref<SceneObject> easiest, nameWanted;
    /// What else that sets for a headset.
    Ref<SceneObject> aboutEasiest;

    Event<> onSettingsCompleted;

    /// The player has yet to accept the terms, or to choose.
    static bool IsNeeded();
    /// As if the player had done both, changed nothing, and knew how to play.
    static void Skip();

    void AcceptEditorEULA();
    void SetDefaultSettingsNextTab();
    void SetDefaultSettingsPrevTab();
    /// What makes the game easiest, in place of all further choices. Who has no name yet is asked for that
    /// first.
    void ConfigureArcade();
    /// If the name that was just typed turns out to be taken, the player reads that first.
    void ClosePanel();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Show();
    void AskForName();
    void FitGrip();
    Routine CloseOnceNamed();
    void Finish();

    RoutineHandle closing;
    bool isEasy = false;
};
