/*
 * Fills the player's options from the saved preferences and names the fields that the class
 * description offers. LoadOptions reads a few general options itself and leaves the rest to five
 * loaders, one for each group. Each loader hands a key from PreferenceKeys and the member itself
 * to Saved::Read, so the two are paired here and nowhere else in this code. Two options are saved
 * in another form than the member has, weaponRestoreTime and tacticalViewSpeed, and go through a
 * local variable. Nothing here writes a preference.
 */
#include "game/foundation/settings/PlayerOptions.h"

#include "engine/Game.h"
#include "engine/data/Preferences.h"
#include "game/foundation/settings/PreferenceKeys.h"
#include "game/foundation/settings/Saved.h"

namespace {

using Keys = PreferenceKeys;

// Reads a switch and also logs the number that is stored for it, not the bool that came of it. The
// label goes straight before the number, so callers end it with a space: a stored 1 gives
// "alwaysRunPrefKey 1".
void ReadAndLog(const char* key, bool& value, const std::string& label) {
    Saved::Read(key, value);
    // Without a saved value there is no number to tell, so nothing is logged.
    if (Saved::Has(key))
        LogInfo(label + std::to_string(Game::Current()->preferences.GetInt(key)));
}

}  // namespace

// Ties each text to a member; renaming a member leaves its text as it was, so whatever refers to
// the text still finds it. Four of these are also read from the preferences in LoadDisplay:
// msaaOverride, superSamplingOverride, disableContextualTween and ContextualRight. The others have
// no key and last for this run.
void PlayerOptions::Describe(ClassOf<PlayerOptions>& it) {
    it.Field("msaaOverride", &PlayerOptions::msaaOverride);
    it.Field("superSamplingOverride", &PlayerOptions::superSamplingOverride);
    it.Field("ControlConfiguration", &PlayerOptions::ControlConfiguration);
    it.Field("ContextualRight", &PlayerOptions::ContextualRight);
    it.Field("contextualShowsLastTab", &PlayerOptions::contextualShowsLastTab);
    it.Field("disableContextualTween", &PlayerOptions::disableContextualTween);
    it.Field("autoHideIntercom", &PlayerOptions::autoHideIntercom);
    it.Field("automaticReloadDelay", &PlayerOptions::automaticReloadDelay);
    it.Field("disableCommentator", &PlayerOptions::disableCommentator);
    it.Field("RotateOnTeleport", &PlayerOptions::RotateOnTeleport);
    it.Field("ShowSpectatorHUD", &PlayerOptions::ShowSpectatorHUD);
    it.Field("spectatorCamRotationLerp", &PlayerOptions::spectatorCamRotationLerp);
    it.Field("weaponsMenuEnabled", &PlayerOptions::weaponsMenuEnabled);
    it.Field("contextualMenuEnabled", &PlayerOptions::contextualMenuEnabled);
    it.Field("contextualBasicStructuresEnabled", &PlayerOptions::contextualBasicStructuresEnabled);
    it.Field("showDamageTextOnHit", &PlayerOptions::showDamageTextOnHit);
    it.Field("ShowEnemyHealthBar", &PlayerOptions::ShowEnemyHealthBar);
    it.Field("useAlternativeBlood", &PlayerOptions::useAlternativeBlood);
    it.Field("FirstTimePlaying", &PlayerOptions::FirstTimePlaying);
}

// Protected, so a class that derives from this one has to call it. The loaders may run in any
// order, since none uses a member that another one fills.
void PlayerOptions::LoadOptions() {
    Saved::Read(Keys::playerLangPrefKey, LanguageCode);
    // Options of an enum type pass a text as well. It need not match the name of the key: gripType
    // goes with "holdTypePrefKey" and jetPackMode with "jetpackMode".
    Saved::Read(Keys::difficultyPrefKey, defaultDifficulty, "difficultyPrefKey");
    Saved::Read(Keys::ironManModePrefKey, ironManMode);
    Saved::Read(Keys::notifyPvPGamesPrefKey, alwaysNotifyPvPGames);
    LoadSound();
    LoadMoving();
    LoadHands();
    LoadCommanding();
    LoadDisplay();
}

void PlayerOptions::LoadSound() {
    Saved::Read(Keys::masterVolumePrefKey, masterVolumeLevel);
    Saved::Read(Keys::musicVolumePrefKey, musicLevel);
    Saved::Read(Keys::sfxVolumePrefKey, sfxLevel);
    Saved::Read(Keys::mutedPrefKey, audioMuted);
    Saved::Read(Keys::pushToTalkPrefKey, pushToTalk);
    Saved::Read(Keys::mutePlayersPrefKey, playersMuted);
    Saved::Read(Keys::headphonesPrefKey, headphones);
}

void PlayerOptions::LoadMoving() {
    Saved::Read(Keys::locomotionTypePrefKey, locomotionType, "locomotionTypePrefKey");
    Saved::Read(Keys::teleportTypePrefKey, teleportType, "teleportTypePrefKey");
    Saved::Read(Keys::teleportEffectPrefKey, TeleportEffect);
    Saved::Read(Keys::joystickTeleportPrefKey, joystickTeleport);
    Saved::Read(Keys::controllerForwardPrefKey, controllerForward);
    ReadAndLog(Keys::alwaysRunPrefKey, alwaysRun, "alwaysRunPrefKey ");
    Saved::Read(Keys::softStartPrefKey, softStart);
    Saved::Read(Keys::turnModePrefKey, turnMode, "turnModePrefKey");
    Saved::Read(Keys::turnRatePrefKey, turnRate);
    Saved::Read(Keys::mouseSpeedPrefKey, mouseSpeed);
    Saved::Read(Keys::jetpackModePrefKey, jetPackMode, "jetpackMode");
    Saved::Read(Keys::tunnelVisionPrefKey, TunnelVision);
    Saved::Read(Keys::tunnelEffectCoveragePrefKey, tunnelEffectCoverage);
    Saved::Read(Keys::tunnelEffectFeatherPrefKey, tunnelEffectFeather);
    Saved::Read(Keys::defaultFlyingModePrefKey, defaultFlyingMode, "defaultFlyingModePrefKey");
    Saved::Read(Keys::defaultBlindersModePrefKey, defaultBlindersMode, "defaultBlindersModePrefKey");
    Saved::Read(Keys::seatedModePrefKey, SeatedMode);
    Saved::Read(Keys::avatarScaleFactor, playerScale);
    Saved::Read(Keys::playerOffsetPrefKey, playerOffset);
}

void PlayerOptions::LoadHands() {
    Saved::Read(Keys::mainHandPrefKey, mainHand, "mainHandPrefKey");
    Saved::Read(Keys::swapControlsInLeftHandedPrefKey, swapControlsInLeftHandedMode);
    Saved::Read(Keys::gripTypePrefKey, gripType, "holdTypePrefKey");
    Saved::Read(Keys::triggerGrabsPrefKey, TriggerCanGrabItems);
    Saved::Read(Keys::vibrationActivePrefKey, VibrationActive);
    Saved::Read(Keys::preferredReloadMehthodPrefKey, preferredReloadMethod, "preferredReloadPrefKey");
    Saved::Read(Keys::isBackWeaponPreloaded, preloadWeapon);
    Saved::Read(Keys::weaponSelectorPositionPrefKey, WeaponSelectorPosition);
    Saved::Read(Keys::multiWithMenuPrefKey, MultitoolWithMenu);

    // What is saved is a yes or no, while the member holds seconds: true becomes 0.1 and false
    // becomes 1. The member is set in either case, so a value it had before doesn't outlast this
    // call.
    bool restoresAtOnce = false;
    Saved::Read(Keys::inmediatRestoreWeaponsPrefKey, restoresAtOnce);
    weaponRestoreTime = restoresAtOnce ? 0.1f : 1;
}

void PlayerOptions::LoadCommanding() {
    Saved::Read(Keys::unitsDefaultOrderPrefKey, preferredOrder, "unitsDefaultOrder");
    Saved::Read(Keys::rotateWithJoystickKey, spawnRotateWithJoystick);
    ReadAndLog(Keys::minmapShowsTacticalViewPrefKey, minmapShowsTacticalView, "minmapShowsTacticalView ");

    // The speed is saved as a whole number. The local starts from the present speed, so that a
    // read which leaves it alone gives that speed back. The cast drops a fraction: 2.5 would come
    // back as 2.
    int speed = static_cast<int>(tacticalViewSpeed);
    Saved::Read(Keys::tacticalViewSpeedPrefKey, speed);
    tacticalViewSpeed = static_cast<float>(speed);
}

void PlayerOptions::LoadDisplay() {
    Saved::Read(Keys::permanentHUDPrefKey, ShowPermanentHUD);
    Saved::Read(Keys::showKillPointsPrefKey, showKillPoints);
    Saved::Read(Keys::showLevelTipsPrefKey, showLevelTips);
    Saved::Read(Keys::lowGlowKey, LowGlowShots);
    Saved::Read(Keys::msaaPrefKey, msaaOverride);
    // Key and member have different names here and in the last two reads below, so a search for
    // one doesn't find the other.
    Saved::Read(Keys::sharpnessPrefKey, superSamplingOverride);
    Saved::Read(Keys::fullScreenPrefKey, fullScreen);
    Saved::Read(Keys::noMenuAnimationsPrefKey, disableContextualTween);
    Saved::Read(Keys::selectorOnRightPrefKey, ContextualRight);
}
