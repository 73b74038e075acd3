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

    /// An empty name changes nothing.
    void SetUserName(const std::string& typed);
    /// For who has the name on another installation: takes it, and leads to the page that restores backups.
    void RestoreRefusedName();

private:
    void OnFirstFrame() override;

    Routine CheckUserName(std::string name);
    void ChangeUserName(const std::string& name);
    void ShowName();

    std::string refusedName;
    RoutineHandle check;
};
