#pragma once

#include "engine/Game.h"
#include "engine/classes/ClassOf.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"

/// Lets the button on its object rest for a while after it was used, also while the menu is closed.
class ActionsCooldownController : public Component {
public:
    static void Describe(ClassOf<ActionsCooldownController>& it) {
        it.Field("radialBar", &ActionsCooldownController::radialBar);
        it.Field("coolDown", &ActionsCooldownController::coolDown);
    }

    /// Fills meanwhile.
    Ref<Bar> radialBar;
    /// In seconds.
    float coolDown = 10;

    bool canUse = true;

    void StartCooldown() {
        began = Game::Current()->clock.Now();
        SetUsable(false);
        Delay(coolDown, &ActionsCooldownController::Activate);
    }
    void Activate() { SetUsable(true); }

private:
    void OnFrame() override {
        if (!canUse)
            radialBar->SetValue(float(Game::Current()->clock.Now() - began) / coolDown);
    }

    void SetUsable(bool usable) {
        canUse = usable;
        object.Get<Button>()->SetUsable(usable);
        radialBar->object.SetActive(!usable);
    }

    double began = 0;
};
