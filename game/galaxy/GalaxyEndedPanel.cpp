/*
 * Shows how the player's last joined campaign stands once it is over or another is fought, and
 * hands out its reward. Title and reward come from `Ended()`, while the countdown comes from the
 * controller's `config`, which may be a different campaign. `IsNeeded` must hold before `Show` is
 * called, because `Ended()` takes for granted that a campaign was joined. After a claim the panel
 * shows itself again; after joining, `Joined` lets its owner do so.
 */
#include "game/galaxy/GalaxyEndedPanel.h"

#include <algorithm>

#include "engine/text/Date.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/tables/AvatarsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/menu/AlertManager.h"
#include "game/menu/MainMenuController.h"

namespace {

/// Its reward goes by its own numbers, whatever is fought now.
const GalaxyConfiguration& Ended() {
    return *GalaxyGameController::instance->joined.Last();
}

// Whether it has ended is asked first, since an empty winner would otherwise announce the end of a
// campaign that still runs at another service. A winner other than "Keltars" or none counts as the
// bugs.
const char* TitleOf(const std::string& winner) {
    if (!GalaxyGameController::instance->HasEnded())
        return "GalaxyElsewhere";
    return winner.empty()                    ? "GalaxyLastOver"
           : winner == GalaxyPlanet::Keltars ? "GalaxyKeltarsWon"
                                             : "GalaxyBugsWon";
}

}  // namespace

void GalaxyEndedPanel::Describe(ClassOf<GalaxyEndedPanel>& it) {
    it.Field("title", &GalaxyEndedPanel::title);
    it.Field("timeToNextCampaign", &GalaxyEndedPanel::timeToNextCampaign);
    it.Field("claimRewardButton", &GalaxyEndedPanel::claimRewardButton);
    it.Field("joinNewCampaign", &GalaxyEndedPanel::joinNewCampaign);
}

// While the service doesn't answer, there is no telling what is fought now, so the panel isn't
// needed. With an answer, it is needed if `config` is another campaign than the joined one, or the
// same with a winner.
bool GalaxyEndedPanel::IsNeeded() {
    const GalaxyGameController& galaxy = *GalaxyGameController::instance;
    return galaxy.IsLive() && galaxy.joined.Last() && (!galaxy.HasJoined() || !galaxy.config.winner.empty());
}

void GalaxyEndedPanel::OnFirstFrame() {
    claimRewardButton->Pressed.Add(*this, &GalaxyEndedPanel::ClaimGalaxyReward);
    // Joining comes before the event, as its listener asks anew which campaign the player is in.
    joinNewCampaign->Pressed.Add(*this, [this] {
        GalaxyGameController::instance->JoinNewCampaign();
        Joined.Raise();
    });
}

// If the joined campaign is still the one in `config`, there is nothing new to join, and the time
// until the next is shown instead of the button. The button to join is the main one unless a
// reward waits to be claimed.
void GalaxyEndedPanel::Show() {
    title->SetText(LocalizationManager::GetText(TitleOf(Ended().winner)));
    claimRewardButton->object.SetActive(CanClaim());
    joinNewCampaign->object.SetActive(!GalaxyGameController::instance->HasJoined());
    joinNewCampaign->SetMain(!CanClaim());
    timeToNextCampaign->object.SetActive(GalaxyGameController::instance->HasJoined());
}

void GalaxyEndedPanel::OnFrame() {
    const Date next = Date::Read(GalaxyGameController::instance->config.nextCampaign).value_or(Date());
    // Once the date has passed, the difference would be negative; the clock then stays at zero.
    const TimeSpan left = std::max(next - Date::Now(), TimeSpan());
    timeToNextCampaign->SetText(ClockText({left.Days(), left.Hours(), left.Minutes(), left.Seconds()}));
}

// The contribution must be exceeded: with a minimum of 100, 100 points don't suffice and 101 do.
// The last condition makes the reward a single one.
bool GalaxyEndedPanel::CanClaim() {
    const AppSettings& settings = *AppSettings::instance;
    return GalaxyGameController::instance->HasEnded() && Ended().achievementId > 0 &&
           settings.totalInfluencePoints > Ended().minContribution &&
           !Contains(settings.acquiredAchievements, Ended().achievementId);
}

// The achievement is noted and saved before anything is announced. The closing `Show` then finds
// it among the acquired ones and takes the button away.
void GalaxyEndedPanel::ClaimGalaxyReward() {
    AppSettings& settings = *AppSettings::instance;
    settings.acquiredAchievements.push_back(Ended().achievementId);
    Saved::Write(AppSettings::acquiredAchievementsPrefKey, settings.acquiredAchievements);
    // If an avatar hangs on this achievement, it is also listed as new, saved as such, and the
    // menu's alerts are told.
    if (const auto* avatar =
            FindIn(settings.avatarsConfig.avatars, &AvatarsConfiguration::AvatarData::achievementId,
                   Ended().achievementId)) {
        AlertManager::instance->newAvatarsAvailable.push_back(avatar->id);
        Saved::Write(AppSettings::newAvatarsUnlocked, AlertManager::instance->newAvatarsAvailable);
        AlertManager::instance->AlertsUpdated.Raise();
    }
    SoundManager::instance->PlayLootHealth();
    MainMenuController::instance->ShowMessage(LocalizationManager::GetText("CONGRATULATIONS"),
                                              LocalizationManager::GetText("Reward claimed!"));
    Show();
}
