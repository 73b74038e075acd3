#pragma once

#include "engine/panels/Text.h"

/// Stays before the eyes of a player whose session was lost in a match, says why if it can tell, and leads
/// back to the main menu. The launcher creates it from the template "DisconnectAlert".
class DisconnectAlertUIController : public Component {
public:
    static void Describe(ClassOf<DisconnectAlertUIController>& it);

    Ref<Text> alertTxt;

    void MainMenu();

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;
};
