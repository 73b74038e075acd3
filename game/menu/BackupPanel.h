#pragma once

#include "engine/panels/Button.h"
#include "engine/panels/TextField.h"
#include "engine/time/Routine.h"

/// The page on which players save and restore their progress by hand, and say which server keeps it.
class BackupPanel : public Component {
public:
    static void Describe(ClassOf<BackupPanel>& it);

    Ref<TextField> identifier;
    Ref<TextField> host;
    /// Says that no server answers, so that nobody relies on it.
    Ref<SceneObject> silence;
    /// What a copy is good for, if this computer has it itself and if another one has.
    Ref<SceneObject> helpHere, helpElsewhere;
    /// The one that helps stands out.
    Ref<Button> save, restore;

    void Save();
    void Restore();
    void SendLogs();
    /// Back to the settings.
    void Leave();

private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    void SetHost();
    void ShowHost();
    Routine AskHost();
    /// Under a name that is somebody else's, as far as the service knows, nothing can be saved.
    void ShowWhatHelps();

    /// Also if it is the same as before.
    bool isTyped = false;
    RoutineHandle asking;
};
