#pragma once

#include <string>

#include "engine/panels/TextField.h"
#include "engine/time/Routine.h"

/// Where the player changes the name. The web service is asked whether it is free; without an answer it is
/// taken unchecked.
class NameField : public Component {
public:
    static void Describe(ClassOf<NameField>& it);

    Ref<TextField> userName;
    /// Says that the name is in use, and offers `RestoreRefusedName`.
    Ref<SceneObject> userNameAlert;

    /// The service has answered, or the player has the name without an answer.
    Event<> Checked;

    /// An empty name changes nothing.
    void SetUserName(const std::string& typed);
    bool IsChecking() const { return !check.IsDone(); }
    /// For who can't wait for the answer.
    void TakeUnchecked();
    /// The player's name, or what was typed for it last and is being checked or was refused.
    std::string Shown() const;
    /// Why that was refused, for a place where there is no `userNameAlert`; else empty.
    std::string Trouble() const;
    /// For who has the name on another installation: takes it, and leads to the page that restores backups.
    void RestoreRefusedName();

private:
    void OnFirstFrame() override;

    Routine CheckUserName(std::string name);
    void Refuse(const std::string& name);
    /// The name that the player has may be another's on the service in use.
    void ShowClaim();
    void ChangeUserName(const std::string& name);
    void ShowName();

    std::string askedName, refusedName;
    RoutineHandle check;
};
