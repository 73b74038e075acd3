#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "game/foundation/settings/AppSettings.h"

/// What the player plays with: a headset and its controllers, or a flat screen with mouse and keys. It
/// changes at any time, when a headset comes or goes and when the player presses F6. Who depends on it asks
/// here. What was fitted to it once is fitted anew on `Changed`.
///
///     if (playerGear->Uses(&AppSettings::jetPackMode) == AppSettings::JetPackMode::Disabled)
///     playerGear->Changed.Add(*this, &TunnelVisionController::Fit);
class PlayerGear {
public:
    /// The controls have been switched, and `AppSettings::FPSMode` tells the new gear.
    Event<> Changed;

    /// An option that is offered in a headset only. At a flat screen, whose menus don't show it, it is as a
    /// newcomer has it.
    template <class T>
    T Uses(T PlayerOptions::*option) const {
        const Ref<AppSettings> settings = AppSettings::instance;
        return !settings || settings->FPSMode ? PlayerOptions().*option : (*settings).*option;
    }

    /// The headset has come or gone since this was asked last, in whichever scene.
    bool HasHeadsetComeOrGone();
    static bool HasHeadset();

private:
    std::optional<bool> hadHeadset;
};

inline PerGame<PlayerGear> playerGear;
