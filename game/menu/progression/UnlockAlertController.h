#pragma once

#include "game/menu/AlertManager.h"

/// The button on its object tells the oldest notice of one kind, and dismisses it. Without any it is hidden.
class UnlockAlertController : public Component {
public:
    static void Describe(ClassOf<UnlockAlertController>& it);

    AlertManager::AlertType type = AlertManager::AlertType::Experience;

    void Ok();

private:
    void OnFirstFrame() override;

    void Show();
};
