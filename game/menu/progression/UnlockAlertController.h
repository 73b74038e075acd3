#pragma once

#include "game/menu/AlertManager.h"

/// The button on its object names the newest of what is new of one kind, and counts the others that came
/// without being asked for. Pressing it dismisses them all, and whoever leaves its page has seen them. Only
/// that a weapon can be afforded stays, as long as it is true. Without any it is hidden.
class UnlockAlertController : public Component {
public:
    static void Describe(ClassOf<UnlockAlertController>& it);

    AlertManager::AlertType type = AlertManager::AlertType::Experience;

    void Ok();

private:
    void OnFirstFrame() override;

    void Show();
    void NoteOpenPage();

    bool isPageOpen = true;
};
