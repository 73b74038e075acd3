#pragma once

#include <string>

#include "engine/classes/ClassOf.h"
#include "game/foundation/settings/MatchSettings.h"
#include "game/foundation/settings/VehicleModes.h"

/// How the player likes to play. A part of `AppSettings`. Whoever changes one of the saved options also saves
/// it, under its name in `PreferenceKeys`.
class PlayerOptions {
public:
    static void Describe(ClassOf<PlayerOptions>& it);

    enum class TeleportType { Instantaneous, Dash };
    enum class JetPackMode { Disabled, Tunnel, Enabled };
    enum class TurnMode { Snap, Smooth, Disabled };
    enum class GripType { Toggle, Hold, Permanent };
    enum class MainHand { Right, Left };
    enum class OrderTypes { AttackMove, Defend, Move, Patrol, AttackEnemy };
    enum class PreferredReloadMethod { SemiAutomatic, Manual };
    enum class LocomotionType { Teleport, Smooth };
    /// How much the displays on weapons tell.
    enum class Config { Simple, Advanced };

    // ---- Saved

    /// The number of a language, as `LocalizationManager` has them.
    int LanguageCode = 0;
    MatchSettings::Difficulty defaultDifficulty = MatchSettings::Difficulty::Normal;

    // Sound; levels go from 0, silent, to 1.
    float masterVolumeLevel = 1;
    float musicLevel = 1;
    float sfxLevel = 1;
    bool audioMuted = false;
    bool pushToTalk = false;
    bool playersMuted = false;
    /// At a flat screen; a headset has some.
    bool headphones = false;

    // Moving.
    LocomotionType locomotionType = LocomotionType::Smooth;
    TeleportType teleportType = TeleportType::Instantaneous;
    bool TeleportEffect = true;
    bool joystickTeleport = false;
    bool controllerForward = false;
    bool alwaysRun = true;
    /// Stick and jet pack reach their speed little by little.
    bool softStart = false;
    TurnMode turnMode = TurnMode::Snap;
    /// The seconds of a step of a smooth turn: the shorter, the faster.
    float turnRate = 0.0025f;
    /// How fast the view follows the mouse, beside the usual.
    float mouseSpeed = 1;
    JetPackMode jetPackMode = JetPackMode::Enabled;
    /// The view narrows while the player moves.
    bool TunnelVision = false;
    float tunnelEffectCoverage = 0.75f;
    float tunnelEffectFeather = 0.1f;
    FlyingMode defaultFlyingMode = FlyingMode::flyingPlatform;
    BlindersMode defaultBlindersMode = BlindersMode::On;

    // The body.
    bool SeatedMode = false;
    float playerScale = 1;
    /// The height at which the player's floor lies, in metres.
    float playerOffset = 0;

    // Hands and weapons.
    MainHand mainHand = MainHand::Right;
    bool swapControlsInLeftHandedMode = false;
    GripType gripType = GripType::Toggle;
    bool TriggerCanGrabItems = true;
    bool VibrationActive = false;
    PreferredReloadMethod preferredReloadMethod = PreferredReloadMethod::SemiAutomatic;
    /// Seconds until a dropped weapon is back on the body.
    float weaponRestoreTime = 1;
    bool preloadWeapon = false;
    bool WeaponSelectorPosition = false;
    bool MultitoolWithMenu = true;

    // Commanding.
    OrderTypes preferredOrder = OrderTypes::Defend;
    bool spawnRotateWithJoystick = false;
    bool minmapShowsTacticalView = false;
    float tacticalViewSpeed = 2;

    // What is shown.
    bool ShowPermanentHUD = false;
    bool showKillPoints = true;
    bool showLevelTips = true;
    bool LowGlowShots = false;

    bool ironManMode = false;
    bool alwaysNotifyPvPGames = false;

    /// Samples a pixel; more give smoother edges.
    int msaaOverride = 4;
    /// How wide and high the headset's pictures are beside what it recommends.
    float superSamplingOverride = 1;
    /// The window takes the whole screen.
    bool fullScreen = false;
    /// Panels are there at once; the button of the weapon selector opens the hand menu.
    bool disableContextualTween = false, ContextualRight = false;

    // ---- For this run only

    bool teamChat = false;
    Config ControlConfiguration = Config::Simple;
    bool contextualShowsLastTab = false;
    bool autoHideIntercom = true;
    bool hapticsEnabled = false;
    float automaticReloadDelay = 0;
    bool disableCommentator = false;
    bool RotateOnTeleport = false;
    bool ShowSpectatorHUD = true;
    float spectatorCamRotationLerp = 4;
    bool weaponsMenuEnabled = true;
    bool contextualMenuEnabled = true;
    bool contextualBasicStructuresEnabled = true;
    bool showDamageTextOnHit = true;
    bool ShowEnemyHealthBar = true;
    bool useAlternativeBlood = false;
    float playerHeadPos = 0;
    bool calibratedOnce = false;
    bool FirstTimePlaying = false;

    void EnableHaptics(bool enable) { hapticsEnabled = enable; }

protected:
    void LoadOptions();

private:
    void LoadSound();
    void LoadMoving();
    void LoadHands();
    void LoadCommanding();
    void LoadDisplay();
};
