#include "game/menu/campaign/OthersMayJoin.h"

#include "engine/panels/Switch.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/multiplayer/sessions/ServerChoice.h"

namespace {

/// From here on a player who has not said otherwise lets others join.
constexpr int ExperienceToHost = 38400;

}  // namespace

void OthersMayJoin::OnEnabled() {
    bool isAllowed = AppSettings::instance->totalExpPoints >= ExperienceToHost;
    Saved::Read(AppSettings::allowOtherPlayersPrefKey, isAllowed);
    // Each mission would begin with a vain wait for a server.
    object.Get<Switch>()->SetOn(isAllowed && ServerChoice::HasAnswered());
}

void OthersMayJoin::OnFirstFrame() {
    object.Get<Switch>()->Changed.Add(
        *this, [](bool isOn) { Saved::Write(AppSettings::allowOtherPlayersPrefKey, isOn); });
}
