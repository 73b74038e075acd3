/*
 * Shows hurt, freezing, death and the wait for a respawn, and dulls the sound while the player is
 * dead. The Show methods switch panels on and set delays that end them, while OnFrame keeps the
 * numbers, the countdown, the low health warning and the arc toward the attacker up to date. From
 * a death until ResetHUD, isMuffled keeps hits and freezes from drawing over the dark rim. The rim
 * and the arc serve both hits and deaths, so each state clears the one before it and its delays.
 */
#include "game/command_ui/hud/PlayerHUDController.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/maths/Numbers.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "engine/sound/SoundSource.h"
#include "engine/sound/Sounds.h"
#include "engine/text/Strings.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/hud/HitArc.h"
#include "game/command_ui/hud/HudRim.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/foundation/user/ShortName.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/objects/VictorySight.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

constexpr float HurtSeconds = 1.5f;
/// So long who doesn't return reads who did it.
constexpr float LastDeathSeconds = 5;
/// After that, who stays dead gets a free view of the fight.
constexpr float LastScoreSeconds = 5;
constexpr float MuffledHertz = 750, OpenHertz = 22000;

}  // namespace

void PlayerHUDController::Describe(ClassOf<PlayerHUDController>& it) {
    it.Inherits<HudFeed>();
    it.Field("playerController", &PlayerHUDController::playerController);
    it.Field("isSpectatorHud", &PlayerHUDController::isSpectatorHud);
    it.Field("permanentHud", &PlayerHUDController::permanentHud);
    it.Field("debugHud", &PlayerHUDController::debugHud);
    it.Field("micImage", &PlayerHUDController::micImage);
    it.Field("LowHealthIndicator", &PlayerHUDController::LowHealthIndicator);
    it.Field("HitPanel", &PlayerHUDController::HitPanel);
    it.Field("hitColour", &PlayerHUDController::hitColour);
    it.Field("deadColour", &PlayerHUDController::deadColour);
    it.Field("HitDirection", &PlayerHUDController::HitDirection);
    it.Field("damageText", &PlayerHUDController::damageText);
    it.Field("FreezePanel", &PlayerHUDController::FreezePanel);
    it.Field("DiePanel", &PlayerHUDController::DiePanel);
    it.Field("killerText", &PlayerHUDController::killerText);
    it.Field("respawnText", &PlayerHUDController::respawnText);
    it.Field("respawnSeconds", &PlayerHUDController::respawnSeconds);
    it.Field("progressBar", &PlayerHUDController::progressBar);
    it.Field("HUDScoreboardPanel", &PlayerHUDController::HUDScoreboardPanel);
}

Ref<PlayerHUDController> PlayerHUDController::Current() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return rig ? rig->HUD : nullptr;
}

void PlayerHUDController::OnFirstFrame() {
    if (!playerController)
        playerController = ZelvorPlayerController::instance;
}

void PlayerHUDController::OnDestroyed() {
    // The mixer outlives the level.
    if (isMuffled)
        ConfigureLowPass(OpenHertz);
}

void PlayerHUDController::OnFrame() {
    ShowNumbers();
    // The end board has the last word, and the standings lie where banners are.
    const Ref<MultiplayerScoreBoardController> board = MultiplayerScoreBoardController::instance;
    // The wave banner may outlast the end of the game only while there is still time to see the
    // end and the score board is closed. Otherwise it is taken away in every frame, as it is while
    // the standings are open.
    const bool isEndSeen = VictorySight::SecondsToSeeTheEnd() > 0 && !(board && board->IsScoreBoardOpened());
    if ((AppSettings::instance->gameState == GameState::GameEnded && !isEndSeen) ||
        HUDScoreboardPanel->IsActive())
        WaveClearPanel->SetActive(false);
    // On a flat screen the hand menu would lie over them, and has them on a page of its own.
    const Ref<ContextualUIController> menu = ContextualUIController::instance;
    HUDScoreboardPanel->Children().front()->SetActive(
        !(AppSettings::instance->FPSMode && menu && menu->IsShown()));
    // In a headset the news would lie across them.
    playerNotifications.front()->object.Parent()->SetActive(AppSettings::instance->FPSMode ||
                                                            !HUDScoreboardPanel->IsActive());
    if (DiePanel->IsActiveSelf()) {
        respawnCounter -= FrameTime();
        ShowRespawnTime();
    }
    // ShowLowHealth, PointAtAttacker and IsKillerOutOfView use the character without asking
    // whether there is one.
    if (!Character())
        return;
    secondsSinceHit += FrameTime();
    ShowLowHealth();
    // Then it leaves the middle to what the fallen read.
    constexpr float SecondsToLookRound = 3;
    // A death switches the arc off. In a headset this brings it back for the first three seconds,
    // for as long as the killer is outside the view.
    if (DiePanel->IsActiveSelf() && !AppSettings::instance->FPSMode)
        HitDirection->object.SetActive(secondsSinceHit < SecondsToLookRound && IsKillerOutOfView());
    if (HitDirection->object.IsActiveSelf())
        PointAtAttacker();
}

Ref<ZelvorCharacter> PlayerHUDController::Character() const {
    return playerController ? playerController->myCharacter : nullptr;
}

void PlayerHUDController::ShowNumbers() const {
    const AppSettings& settings = *AppSettings::instance;
    const Ref<FPSController> flat = *FPSController::active;
    // A spectator's HUD has a setting of its own. Otherwise the flat controller decides if there
    // is one, and in its absence the setting for the permanent HUD.
    const bool isWanted = isSpectatorHud ? settings.ShowSpectatorHUD
                          : flat         ? flat->ShowsNumbers()
                                         : settings.ShowPermanentHUD;
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    permanentHud->SetActive(isWanted && hub && PlaceRules::Here().hasMatch && Character() &&
                            !(loading && loading->IsVisible()) && settings.gameState != GameState::GameEnded);
    debugHud->SetActive(settings.GodMode);
}

void PlayerHUDController::ShowLowHealth() const {
    const bool isLow = !Character()->IsDead && Character()->HealthShare() < LowHealthShare &&
                       AppSettings::instance->gameState != GameState::GameEnded;
    // The indicator still holds the state of the frame before, so the sound starts only when
    // health drops below the limit. This has to come before SetActive.
    if (isLow && !LowHealthIndicator->IsActiveSelf())
        object.Get<SoundSource>()->Play();
    LowHealthIndicator->SetActive(isLow);

    // Who gets away would else look through it until the next death.
    constexpr float WarningSeconds = 5, FadingSeconds = 2, PulseSeconds = 1.2f, PulseDepth = 0.2f;
    // Full for 5 seconds after a hit, then gone by 7: at 6 seconds it is 1 - (6 - 5) / 2 = 0.5.
    // Only the alpha falls to 0 and the indicator stays active, so a further hit at low health
    // brings it back without the sound.
    const float warning = Clamp01(1 - (secondsSinceHit - WarningSeconds) / FadingSeconds);
    // Swings between 1 and 0.6 every 1.2 seconds: at 0.6 seconds the cosine is -1, which gives 1 -
    // 0.2 * 2 = 0.6.
    const float pulse = 1 - PulseDepth * (1 - std::cos(secondsSinceHit / PulseSeconds * 2 * Pi));
    LowHealthIndicator->Get<Group>()->SetAlpha(warning * pulse);
}

void PlayerHUDController::PointAtAttacker() const {
    const float bearing =
        BearingOf(Character()->LastHitByPosition, playerController->centerEyeAnchor->transform);
    // Worked out anew in each frame in which the arc is seen, so that it keeps pointing there
    // while the head turns.
    HitDirection->transform.SetLocalRotation(Quaternion::Euler(0, 0, -bearing));
}

bool PlayerHUDController::IsKillerOutOfView() const {
    constexpr float InView = 30, Beside = 1;
    const Transform& eyes = playerController->centerEyeAnchor->transform;
    const Vector3 killer = Character()->LastHitByPosition;
    // Height is ignored. A killer 3 metres off at a bearing of 45 to either side counts as out of
    // view, one at 20 doesn't, and one within a metre never does.
    return Distance(killer.Flat(), eyes.Position().Flat()) > Beside &&
           std::abs(BearingOf(killer, eyes)) > InView;
}

void PlayerHUDController::ShowMic(bool show) {
    micImage->SetActive(show);
}

void PlayerHUDController::ShowDamage(Vector3) {
    // Set even for the dead, before the return, because the arc in OnFrame goes by it too.
    secondsSinceHit = 0;
    if (isMuffled)
        return;
    HitPanel->Show(hitColour);
    HitDirection->object.SetActive(true);
    damageText->SetActive(AppSettings::instance->showDamageTextOnHit);
    // A new hit starts the time again; the delay of the one before would end it too soon.
    CancelDelays(&PlayerHUDController::EndHit);
    Delay(HurtSeconds, &PlayerHUDController::EndHit);
}

void PlayerHUDController::EndHit() {
    // Death shows its dark rim on the same HitPanel. A delay left from the last hit would take
    // that rim away.
    CancelDelays(&PlayerHUDController::EndHit);
    HitPanel->object.SetActive(false);
    HitDirection->object.SetActive(false);
    damageText->SetActive(false);
}

void PlayerHUDController::ShowPlayerFrozen() {
    if (isMuffled)
        return;
    // A freeze replaces the signs of a hit and doesn't lie over them.
    EndHit();
    FreezePanel->SetActive(true);
    CancelDelays(&PlayerHUDController::EndFreeze);
    Delay(HurtSeconds, &PlayerHUDController::EndFreeze);
}

void PlayerHUDController::EndFreeze() {
    FreezePanel->SetActive(false);
}

void PlayerHUDController::EndDeath() {
    // Ended early by a reset, the delay would otherwise close the panel of a later death.
    CancelDelays(&PlayerHUDController::EndDeath);
    DiePanel->SetActive(false);
    HitDirection->object.SetActive(false);
}

void PlayerHUDController::ShowKillerOf(const ZelvorCharacter& character) const {
    // The name goes into up to two templates. A bot of the alien team that bears the name of a
    // structure is first put into the "Hostile" text, and the result into "Killed by". With no
    // name left, the text only says that the player is dead.
    std::string killer = WithoutTags(ShortName(NameOfKiller(character.KilledById)));
    const Ref<ZelvorActor> unit = ZelvorActor::Find(character.KilledById);
    // A player's own machine may have that name too.
    if (unit && unit->actorType == ZelvorActor::ActorType::Bot && unit->teamId == ZelvorActor::AlienTeam &&
        AppSettings::instance->structuresConfig.FindByName(unit->actorName))
        killer = Replaced(LocalizationManager::GetText("Hostile"), "$WHO$", killer);
    killerText->SetText(killer.empty()
                            ? LocalizationManager::GetText("YouDead")
                            : Replaced(LocalizationManager::GetText("Killed by"), "$WHO$", killer));
}

void PlayerHUDController::ShowRespawnTime() const {
    // With 10 seconds to wait and 2.5 left, the bar stands at 0.75 and the text at 3. A wait of 0
    // gives a full bar without dividing by it, and a counter that has run below 0 still reads 0.
    progressBar->SetValue(respawnTime > 0 ? 1 - respawnCounter / respawnTime : 1);
    respawnSeconds->SetText(std::to_string(std::max(static_cast<int>(std::ceil(respawnCounter)), 0)));
}

void PlayerHUDController::ShowPlayerDied() {
    // First, so that the rim and the muffled sound come even where there is no match to ask about
    // lives.
    ShowPlayerDiedWithOutRespawns();
    if (Character())
        ShowKillerOf(*Character());
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub)
        return;
    // This death is counted next.
    const std::optional<int> lives = hub->LivesLeft();
    // No value means that lives aren't limited. Since this death is still included, 2 means one
    // more return, shown below as 1 left, and 1 means that this was the last.
    const bool returns = !lives || *lives > 1;
    // The last death has a banner in that place first. Any other is over soon.
    if (AppSettings::instance->IsPlayingInVersusMode())
        Delay(returns ? HurtSeconds : LastDeathSeconds, &PlayerHUDController::ShowScore);
    DiePanel->SetActive(true);
    respawnText->object.SetActive(returns);
    progressBar->object.Parent()->SetActive(returns);
    if (!returns) {
        // In versus mode the standings open just as this panel closes, at 5 seconds, and close at
        // 10. The dark rim and the muffled sound stay.
        Delay(LastDeathSeconds, &PlayerHUDController::EndDeath);
        Delay(LastDeathSeconds + LastScoreSeconds, &PlayerHUDController::HideScore);
        return;
    }

    std::string text = LocalizationManager::GetText("Respawning...");
    if (lives)
        text += " " + LocalizationManager::GetText("Lives left:") + " " + std::to_string(*lives - 1);
    respawnText->SetText(text);
    respawnCounter = respawnTime = hub->GetPlayerRespawnTime(false);
    // Fills in the bar and the seconds at once, so that the panel doesn't open with those of the
    // last death.
    ShowRespawnTime();
}

void PlayerHUDController::ShowPlayerDiedWithOutRespawns() {
    // Has to come before the dark rim is shown, since EndHit hides the same panel.
    EndHit();
    EndFreeze();
    HitPanel->Show(deadColour);
    // The low health sound, which shares this object.
    object.Get<SoundSource>()->Stop();
    isMuffled = true;
    ConfigureLowPass(MuffledHertz);
}

void PlayerHUDController::ShowScore() {
    HUDScoreboardPanel->SetActive(true);
}

void PlayerHUDController::HideScore() {
    HUDScoreboardPanel->SetActive(false);
}

void PlayerHUDController::ShowRespawned() {
    ResetHUD();
    // The fallen also rise for the end board.
    if (AppSettings::instance->gameState != GameState::GameEnded)
        Announce("RESPAWNED!", News::Plain, 3);
}

void PlayerHUDController::ResetHUD() {
    EndHit();
    EndFreeze();
    EndDeath();
    // A respawn can come before the standings have opened. Without this they would open over the
    // living player.
    CancelDelays(&PlayerHUDController::ShowScore);
    CancelDelays(&PlayerHUDController::HideScore);
    HideScore();
    // From here on, ShowDamage and ShowPlayerFrozen draw again.
    isMuffled = false;
    ConfigureLowPass(OpenHertz);
}

void PlayerHUDController::ResetPlayerDiedDelayed() {
    Delay(5, &PlayerHUDController::ResetPlayerDied);
}

void PlayerHUDController::ConfigureLowPass(float lowpassValue) {
    // All five are set together, so music, units, weapons, effects and interface sound equally
    // dull or clear.
    for (const char* name :
         {"LowPassMusic", "LowPassUnits", "LowPassWeapons", "LowPassSoundEffect", "LowPassUI"})
        sounds->mixer.Set(name, lowpassValue);
}
