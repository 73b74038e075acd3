/*
 * Turns events of the match into one large line of text, with stripes at its sides that tell good
 * news from bad. Calls end in ShowBanner, some through Announce, which first looks up the text by
 * its key. A new line replaces the old at once and cancels what was still scheduled, so the time
 * to hide counts from the latest call. The countdown is a chain of delayed calls, which any other
 * banner breaks off.
 */
#include "game/command_ui/hud/HudBanners.h"

#include "engine/panels/Text.h"
#include "engine/text/Utf8.h"
#include "game/command_ui/animators/UIAnimator.h"
#include "game/command_ui/hud/BannerStripes.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerProtect.h"

namespace {

/// In letters, which may be Russian and wide. What is longer is a sentence, and would cover the view in a
/// banner's size.
constexpr std::size_t LongestHeadline = 22;
constexpr float SentenceSize = 84;

// False without a controller too, and then ShowWaveStarted announces the enemies and doesn't count
// down.
bool IsFirstWave() {
    return GameControllerBase::instance && GameControllerBase::instance->waveManager->currentWaveIndex == 0;
}

}  // namespace

void HudBanners::Describe(ClassOf<HudBanners>& it) {
    it.Field("WaveClearPanel", &HudBanners::WaveClearPanel);
    it.Field("mainMessage", &HudBanners::mainMessage);
    it.Field("LeftPanel", &HudBanners::LeftPanel);
    it.Field("RightPanel", &HudBanners::RightPanel);
}

void HudBanners::ShowWaveStarted() {
    if (!AppSettings::instance->IsPlayingInVersusMode() || !IsFirstWave()) {
        Announce("ENEMIES INCOMING", News::Bad, 3);
        return;
    }
    countdown = 3;
    CountDown();
}

// Shows 3, 2 and 1 a second apart, then the start. Each number is given two seconds although the
// next comes after one, so the panel stays active in between and its effect doesn't start again
// with every number.
void HudBanners::CountDown() {
    if (countdown == 0) {
        Announce("Match started!", News::Bad, 3);
        return;
    }
    ShowBanner(std::to_string(countdown--), News::Bad, 2);
    // Has to come after ShowBanner, which cancels waiting calls of CountDown. The other way round,
    // the count would stop at 3.
    Delay(1, &HudBanners::CountDown);
}

// The first case that applies wins: the end of the match, nests that are left, nests that have
// fallen, and last the plain cleared wave.
void HudBanners::ShowWaveCleared() {
    if (AppSettings::instance->gameState == GameState::GameEnded && MatchMode::played) {
        const std::string why = MatchMode::played->WhyItEnded();
        // The reason goes through Announce, so it is looked up as a key, just as the mode's
        // victory text that replaces an empty one.
        return Announce(why.empty() ? ModeNow().victory : why, News::Good, 5);
    }
    // Without a controller both questions about nests drop out, and the plain line remains.
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    const std::string nests = hub ? NestsLine(*hub) : "";
    if (!nests.empty())
        return ShowBanner(nests, News::Bad, 4);
    // What nests have bred outlives them, and still bites.
    const bool haveNestsFallen = hub && hub->waveManager->haveNestsFallen;
    // The next stage has its own.
    const char* const ofNests = ModeNow().isStaged ? "NestsHereDestroyed" : "The last nest is destroyed";
    Announce(haveNestsFallen ? ofNests : "ENEMIES CLEARED", News::Good, 4);
}

void HudBanners::ShowNewObjective() {
    // Who walks ahead of what is escorted loses it.
    const Ref<GameControllerProtect> escort = GameControllerProtect::Escort();
    const std::string task = escort ? "<br>" + escort->Task() : "";
    // Only the first part is a key. The task is joined to its translation, hence ShowBanner and
    // not Announce.
    ShowBanner(LocalizationManager::GetText("GO TO THE NEXT POINT") + task, News::Good, 4);
}

void HudBanners::CheckPointReached() {
    Announce("Check point reached", News::Good, 4);
}

void HudBanners::ShowShipComing() {
    Announce("Gather at the ship", News::Good, 4);
}

void HudBanners::ShowSwarmBreaksOut() {
    Announce("SwarmBreaksOut", News::Bad, 4);
}

void HudBanners::ShowNestsLeft() {
    // Needs a running controller, unlike ShowWaveCleared. With no nests to name, the banner that
    // is up stays as it is.
    if (const std::string nests = NestsLine(*GameControllerBase::instance); !nests.empty())
        ShowBanner(nests, News::Bad, 4);
}

void HudBanners::ShowHelpArrived() {
    Announce("HelpHasArrived", News::Good, 4);
}

void HudBanners::ShowPayloadBurning() {
    Announce("The payload is about to explode", News::Bad, 4);
}

void HudBanners::ShowYouDied() {
    Announce("YouDead", News::Plain, 5);
}

void HudBanners::ShowNoRoomForWeapon() {
    Announce("NoRoomForWeapon", News::Bad, 4);
}

void HudBanners::ShowGotPowerUp(const std::string& msg) {
    ShowBanner(msg, News::Good, 4);
}

void HudBanners::ShowJetPackTrajectory(const std::string& msg) {
    ShowBanner(msg.empty() ? LocalizationManager::GetText("PATH BLOCKED") : msg, News::Bad, 2);
}

void HudBanners::ShowNewBaseCaptured() {
    Announce("BASE CAPTURED!", News::Good, 4);
}

void HudBanners::ShowNewBaseLost() {
    Announce("BASE LOST", News::Bad, 3);
}

void HudBanners::ShowAllBasesCaptured() {
    Announce("AllBases", News::Good, 4);
}

void HudBanners::ShowAllBasesCapturedByEnemy() {
    Announce("AllBasesEnemy", News::Bad, 4);
}

// The key is put together from the base's name: "A" gives "BaseACaptured", and
// "BaseACapturedEnemy" in the method below. A further base needs texts under both keys.
void HudBanners::ShowNewSpecificBaseCaptured(const std::string& baseName) {
    Announce("Base" + baseName + "Captured", News::Good, 4);
}

void HudBanners::ShowNewSpecificBaseCapturedByEnemy(const std::string& baseName) {
    Announce("Base" + baseName + "CapturedEnemy", News::Bad, 3);
}

void HudBanners::Announce(const std::string& key, News news, float seconds) {
    ShowBanner(LocalizationManager::GetText(key), news, seconds);
}

void HudBanners::ShowBanner(const std::string& text, News news, float seconds) {
    mainMessage->SetText(text);
    // 22 columns still get size 0, and 23 get 84.
    mainMessage->SetSize(CountColumns(text) > LongestHeadline ? SentenceSize : 0);
    for (const Ref<BannerStripes>& side : {LeftPanel, RightPanel}) {
        side->object.SetActive(news != News::Plain);
        side->Play(news == News::Good ? BannerStripes::Clip::WaveClear
                                      : BannerStripes::Clip::EnemiesIncomming);
    }
    // Who repeats a refusal in every frame must not keep it from fading in.
    if (!WaveClearPanel->IsActiveSelf()) {
        WaveClearPanel->SetActive(true);
        WaveClearPanel->Get<UIAnimator>()->TriggerEffect();
    }
    // Both must go before the new delay is set. If a banner of two seconds is followed by another
    // after one second, the old HideBanner would take the new one away after a single second. A
    // waiting CountDown would write its number over it.
    CancelDelays(&HudBanners::CountDown);
    CancelDelays(&HudBanners::HideBanner);
    Delay(seconds, &HudBanners::HideBanner);
}

void HudBanners::HideBanner() {
    WaveClearPanel->SetActive(false);
}
