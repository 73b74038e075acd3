#pragma once

#include "game/menu/AlertManager.h"

/// The button on its object names the newest of what is new of one kind, counts the others, and dismisses
/// them all. Without any it is hidden.
class UnlockAlertController : public Component {
public:
    static void Describe(ClassOf<UnlockAlertController>& it);

    AlertManager::AlertType type = AlertManager::AlertType::Experience;

    void Ok();

private:
    void OnFirstFrame() override;

    void Show();
};
