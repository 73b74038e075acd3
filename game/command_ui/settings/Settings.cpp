/*
 * Builds the sheets of the settings page afresh on each call, from rows whose closures read and
 * write the stored settings when they are used. A row made by Choice stores its value first and
 * then runs an effect that carries it to rig, sound, display or voice. SettingsSheets takes off
 * the rows that IsOfNoUse names, then the sheets left empty, and FirstStartSheets picks from that
 * result by title. Conditions and explanations are read while building, so after a change the
 * sheets must be built again to be right.
 */
#include "game/command_ui/settings/Settings.h"

#include <set>

#include "engine/data/Preferences.h"
#include "engine/input/GameWindow.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/scenery/GameScreen.h"
#include "engine/sound/Sounds.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/settings/SettingRows.h"
#include "game/effects/cameras/CameraFlyByController.h"
#include "game/effects/cameras/SpectatorCameraActor.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/match/GameControllerBase.h"
#include "game/menu/NameField.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/online/opponents/OnlinePresence.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/calibration/AvatarCalibration.h"
#include "game/player/calibration/CalibrationWindow.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/TunnelVisionController.h"

namespace {

using namespace SettingRows;

// Percents are stored as fractions: 70 becomes 0.7 and 300 becomes 3. A stored value between the
// steps, say 0.64, shows as 60, the nearer one.
Setting Share(std::string title, float PlayerOptions::* field, const char* key, Effect effect = {},
              std::initializer_list<int> percents = {0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100}) {
    std::vector<std::pair<std::string, float>> steps;
    for (const int percent : percents)
        steps.emplace_back(Filled("Percent", std::to_string(percent)), float(percent) / 100);
    return Choice(std::move(title), field, key, std::move(steps), std::move(effect));
}

// Only marks the row; IsOfNoUse takes it off at a flat screen.
Setting InHeadset(Setting setting) {
    setting.needsHeadset = true;
    return setting;
}

/// With the key of a line that says what the title doesn't.
Setting Explained(Setting setting, const char* about) {
    setting.about = about;
    return setting;
}

// ---- Effects

void ApplyVolumes() {
    Store().ApplySound();
}

void ApplyPicture() {
    Store().ApplyDisplay();
}

// The rows for turning and for its speed use this too, not just those for the main hand.
void ApplyHands() {
    OwnRig().ChangeMainHand();
}

void ApplyVignette() {
    // Inactive objects are searched as well, so a vignette that is hidden at the moment still gets
    // the values.
    const auto vignette = OwnRig().object.GetBelow<TunnelVisionController>(Inactive::Include);
    if (!vignette)
        return;
    Store().TunnelVision ? vignette->ActivateTunnel() : vignette->DisableTunnel();
    // Size and softness are passed on even with the switch off, since HasVignette offers their
    // rows for the jet pack's vignette too.
    vignette->SetCoverageLevel(Store().tunnelEffectCoverage);
    vignette->SetFeatherLevel(Store().tunnelEffectFeather);
}

/// Who teleports is taken to want comfort.
void ApplyLocomotion() {
    // The way of moving overwrites three other settings and saves them, whatever the player had
    // chosen there. Teleport gives no jet pack, a vignette and no constant running; Smooth gives
    // the reverse.
    const bool teleports = Store().locomotionType == S::LocomotionType::Teleport;
    Keep(&S::jetPackMode, S::jetpackModePrefKey,
         teleports ? S::JetPackMode::Disabled : S::JetPackMode::Enabled);
    Keep(&S::TunnelVision, S::tunnelVisionPrefKey, teleports);
    Keep(&S::alwaysRun, S::alwaysRunPrefKey, !teleports);
    // Comes after TunnelVision is stored, because it reads the field.
    ApplyVignette();
    if (const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(OwnRig()))
        arc->ChangeLocomotionType();
}

/// None before the player has a character.
Ref<PlayerVoiceManager> OwnVoice() {
    const Ref<ZelvorCharacter> self = OwnRig().myCharacter;
    return self ? self->voiceManager : nullptr;
}

void ApplyTeamChat() {
    // Without a voice manager nothing is applied, and the choice just stays in its field.
    if (const Ref<PlayerVoiceManager> voice = OwnVoice())
        Store().teamChat ? voice->TeamVoiceChatActive() : voice->GlobalVoiceChatActive();
}

void ApplyReloading() {
    if (const Ref<PersonalInventoryController> inventory = OwnRig().inventoryController)
        inventory->FitReloading();
}

/// The pages on which matches begin show it too. In a room its host decides.
void ApplyDifficulty() {
    // The row has already stored and saved the new default by now. A guest in a room keeps that,
    // while the difficulty in use stays as it is.
    if (network->Client().IsInRoom() && !network->Room().IsMaster())
        return;
    // Copied first, since the room's value is written from this field.
    Store().difficulty = Store().defaultDifficulty;
    RoomKeys::Difficulty.Write(Store().difficulty);
}

void ForgetSize() {
    if (const Ref<AvatarCalibration> body = OwnRig().LocalAvatar->Get<AvatarCalibration>())
        body->ResetCalibration();
    // The fields go back to neutral for the run that goes on. Their keys are deleted rather than
    // written, so no size stays behind in the preferences.
    Store().playerScale = 1;
    Store().playerOffset = 0;
    for (const char* key : {S::avatarScaleFactor, S::playerOffsetPrefKey})
        Game::Current()->preferences.Delete(key);
    OwnRig().ActivateSeatedMode(true);
}

// ---- Rows that are more than a field

Setting PlayersName() {
    // With a name field, that one shows, takes and judges the name. Without it the row goes
    // straight to the user, and an empty name is ignored. Trouble is read while building, which is
    // why the page builds again when a name has been checked.
    const Ref<NameField> field = FindFirst<NameField>();
    return {.title = "Name",
            .text = [=] { return field ? field->Shown() : CoreUser::instance->GetNickName(); },
            .enter =
                [=](const std::string& name) {
                    if (field)
                        field->SetUserName(name);
                    else if (!name.empty())
                        CoreUser::instance->SetUserName(name);
                },
            .hint = "Choose a name",
            .trouble = field ? field->Trouble() : ""};
}

/// For a match against each other, wherever this player is.
Setting MayBeAsked() {
    // The switch reads the stored flag but changes it through OnlinePresence, so neither Keep nor
    // a key is used here.
    return {.title = "Others may ask me",
            .chosen = [] { return Store().alwaysNotifyPvPGames; },
            .choose = [](int isOn) { OnlinePresence::instance->SetAlwaysNotifyPvPGames(isOn); },
            .about = "AboutBeingAsked"};
}

Setting FlyByMode() {
    // Must keep the order of the names below, since the index of the choice arrives as the mode.
    enum { Off, Follows, Drifts };
    return {"Fly-by camera",
            {"Off", "Follows me", "Drifts freely"},
            [] {
                const Ref<CameraFlyByController> camera = FindFirst<CameraFlyByController>();
                // Drifts needs a camera that is there and doesn't follow. If the camera is enabled
                // but none is found, the row shows Follows.
                return !Store().flyCamEnabled ? Off : camera && !camera->followCharacter ? Drifts : Follows;
            },
            [](int mode) {
                // Nothing is written to the preferences here.
                Store().flyCamEnabled = mode != Off;
                if (const Ref<CameraFlyByController> camera = FindFirst<CameraFlyByController>())
                    camera->followCharacter = mode != Drifts;
            }};
}

Setting MicrophoneMode() {
    enum { Muted, Open, PushToTalk };
    // Three modes from two flags, with pushToTalk outranking audioMuted. "On" is neither, "Off" is
    // audioMuted alone, and "With a key" sets pushToTalk and clears the other.
    const auto chosen = [] { return Store().pushToTalk ? PushToTalk : Store().audioMuted ? Muted : Open; };
    const auto choose = [](int mode) {
        Keep(&S::pushToTalk, S::pushToTalkPrefKey, mode == PushToTalk);
        Keep(&S::audioMuted, S::mutedPrefKey, mode == Muted);
        // The HUD's sign is for who talks with a key, and goes with it.
        OwnRig().MutePushTalkMic(true);
        if (const Ref<PlayerVoiceManager> voice = OwnVoice(); voice && mode == Open)
            voice->UnMute();
    };
    // The explanation depends on whether the game is at a flat screen when the row is built;
    // ShowRow fills in the labels of the key.
    return {.title = "Microphone",
            .choices = {"Off", "On", "With a key"},
            .chosen = chosen,
            .choose = choose,
            .about = Store().FPSMode ? "TalkByKeyTip" : "TalkByHandTip",
            .key = "Z"};
}

Setting LanguageOfTexts() {
    // The languages' own numbers are stored and not their places, so the list may have gaps: with
    // 0, 2 and 5, the third choice stores 5.
    std::vector<std::pair<std::string, int>> languages;
    for (const LocalizationManager::Language& language : LocalizationManager::instance->languages)
        languages.emplace_back(language.languageString, language.languageID);
    return Choice("Language", &S::LanguageCode, S::playerLangPrefKey, std::move(languages),
                  [] { LocalizationManager::instance->SetLanguage(Store().LanguageCode); });
}

/// It shows what holds now, whoever has decided that.
Setting PictureQuality() {
    return {"Quality",
            {"Plain", "Low", "Medium", "High"},
            [] {
                // Plain takes place 0 whatever the shadows are. Above it the value of the shadows
                // is the place in the list, so 2 shows as "Medium".
                const Quality& quality = gameScreen->quality;
                return quality.isPlain ? 0 : int(quality.shadows);
            },
            [](int level) {
                // The level is handed on by nothing but this preference, so it must be written
                // before the display is applied.
                Saved::Write(S::playerQualityPrefKey, level);
                ApplyPicture();
            }};
}

Setting QuickReturn() {
    return {"Quick gun return",
            {},
            [] { return Store().weaponRestoreTime < 1; },
            [](int isOn) {
                // On is 0.1 and off is 1, and any time below 1 shows as on. The switch is saved
                // and not the time, so whoever loads it has to turn it back into a time.
                Store().weaponRestoreTime = isOn ? 0.1f : 1;
                Saved::Write(S::inmediatRestoreWeaponsPrefKey, bool(isOn));
            }};
}

Setting ShownWeapons() {
    return {"Guns on the body",
            {},
            [] { return Store().GetShowInventoryWeapons(); },
            [](int isOn) {
                // Stored and saved before the inventory is looked for, so the choice holds even if
                // there is none yet.
                Store().SetShowInventoryWeapons(isOn);
                Saved::Write(S::showInventoryPrefKey, bool(isOn));
                if (const Ref<PersonalInventoryController> inventory = OwnRig().inventoryController)
                    inventory->ChangeWeaponVisiblity(isOn);
            }};
}

Setting GiantsSpeed() {
    // No key is given to Choice, which would save a float; the effect saves an int instead. The
    // third step stores 6, and as all steps are whole numbers nothing is lost.
    return Choice<float>("Speed from above", &S::tacticalViewSpeed, nullptr,
                         {{"1", 2}, {"2", 4}, {"3", 6}, {"4", 8}},
                         [] { Saved::Write(S::tacticalViewSpeedPrefKey, int(Store().tacticalViewSpeed)); });
}

/// While walking or while flying.
bool HasVignette() {
    // Either setting is enough to make size and softness worth adjusting.
    return Store().TunnelVision || Store().jetPackMode == S::JetPackMode::Tunnel;
}

/// Who teleports neither walks nor flies. Who changes magazines by hand has the button that would aim the arc
/// for them, and aims by the stick in any case.
bool IsOfNoUse(const Setting& setting) {
    // Compared with the titles as the sheets write them, before translation. A row renamed there
    // must be renamed here as well, or it stays on the sheet while teleporting.
    static const std::set<std::string> ofWalking{"Always run", "Walk where the hand points", "Soft start",
                                                 "Jet pack"};
    // Rows that don't need a headset always stay. While teleporting "Soft start" goes and
    // "Vignette" stays; at a flat screen both go.
    return setting.needsHeadset &&
           (Store().FPSMode || (RigTravel::Teleports() && ofWalking.contains(setting.title)) ||
            (ArcTeleporter::WorksMagazines() && setting.title == "Teleport by stick"));
}

// ---- The sheets. They have only rows that would change something now.

SettingsSheet ComfortSheet() {
    using Turn = S::TurnMode;
    using Jet = S::JetPackMode;
    // Choosing "Vignette" for the jet pack makes HasVignette true, so the sheet "Seeing" gains two
    // rows at the next build even if the vignette's own switch is off.
    return {
        "Comfort",
        "headset",
        {InHeadset(Choice<Turn>(
             "Turning", &S::turnMode, S::turnModePrefKey,
             {{"In steps", Turn::Snap}, {"Smoothly", Turn::Smooth}, {"Off", Turn::Disabled}}, ApplyHands)),
         Explained(InHeadset(Flag("Vignette", &S::TunnelVision, S::tunnelVisionPrefKey, ApplyVignette)),
                   "AboutVignette"),
         InHeadset(Choice<Jet>("Jet pack", &S::jetPackMode, S::jetpackModePrefKey,
                               {{"On", Jet::Enabled}, {"Vignette", Jet::Tunnel}, {"Off", Jet::Disabled}})),
         Explained(InHeadset(Flag("Soft start", &S::softStart, S::softStartPrefKey)), "AboutSoftStart"),
         InHeadset(Flag("Vibration", &S::VibrationActive, S::vibrationActivePrefKey,
                        [] { OwnRig().LoadHapticsConfiguration(); }))}};
}

/// Also what there is to adjust on the sheet for comfort, which is full.
SettingsSheet SeeingSheet() {
    // The rate falls as the shown step rises, from 0.01 at "1" to 0.00125 at "5", in uneven steps.
    // A stored 0.002 is 0.0005 from step 3 and 0.0004 from step 4, so it shows as "4".
    SettingsSheet sheet{"Seeing", "corners", {}};
    std::vector<Setting>& rows = sheet.settings;
    // A step takes no time.
    if (Store().turnMode == S::TurnMode::Smooth)
        rows.push_back(InHeadset(Choice<float>(
            "Turning speed", &S::turnRate, S::turnRatePrefKey,
            {{"1", 0.01f}, {"2", 0.005f}, {"3", 0.0025f}, {"4", 0.0016f}, {"5", 0.00125f}}, ApplyHands)));
    // When the last vignette is switched off these rows go at the next build, but their values
    // stay stored.
    if (HasVignette()) {
        rows.push_back(InHeadset(
            Share("Vignette size", &S::tunnelEffectCoverage, S::tunnelEffectCoveragePrefKey, ApplyVignette)));
        rows.push_back(InHeadset(Share("Vignette softness", &S::tunnelEffectFeather,
                                       S::tunnelEffectFeatherPrefKey, ApplyVignette)));
    }
    // Has its own steps in place of the usual tens: 120 is stored as 1.2, and a stored 1.05 shows
    // as 100.
    rows.push_back(InHeadset(Share("Sharpness", &S::superSamplingOverride, S::sharpnessPrefKey, ApplyPicture,
                                   {70, 100, 120, 150})));
    rows.push_back(Explained(InHeadset(FlyByMode()), "AboutFlyBy"));
    return sheet;
}

SettingsSheet MovingSheet() {
    using Way = S::LocomotionType;
    using Jump = S::TeleportType;
    // The first row changes its neighbours. Teleport switches "Always run" off, and IsOfNoUse then
    // takes off that row and the one about the pointing hand. "Teleport by stick" goes where
    // magazines are changed by hand.
    return {
        "Moving",
        "run",
        {Explained(InHeadset(Choice<Way>("Moving", &S::locomotionType, S::locomotionTypePrefKey,
                                         {{"Smoothly", Way::Smooth}, {"Teleport", Way::Teleport}},
                                         ApplyLocomotion)),
                   "AboutMoving"),
         InHeadset(Choice<Jump>("Teleport", &S::teleportType, S::teleportTypePrefKey,
                                {{"At once", Jump::Instantaneous}, {"Dash", Jump::Dash}})),
         InHeadset(Flag("Teleport by stick", &S::joystickTeleport, S::joystickTeleportPrefKey)),
         InHeadset(Flag("Always run", &S::alwaysRun, S::alwaysRunPrefKey)),
         InHeadset(Flag("Walk where the hand points", &S::controllerForward, S::controllerForwardPrefKey))}};
}

SettingsSheet BodySheet() {
    using enum S::MainHand;
    // The two actions have no value to show, so they become buttons. "Seated" hands the rig the
    // flag after it has been stored.
    SettingsSheet sheet{
        "Body",
        "grip",
        {InHeadset(Choice<S::MainHand>("Main hand", &S::mainHand, S::mainHandPrefKey,
                                       {{"Right", Right}, {"Left", Left}}, ApplyHands)),
         Explained(InHeadset(Flag("Seated", &S::SeatedMode, S::seatedModePrefKey,
                                  [] { OwnRig().ActivateSeatedMode(Store().SeatedMode); })),
                   "AboutSeated"),
         InHeadset(Action(
             "Measure my height",
             [] { OwnRig().object.GetBelow<CalibrationWindow>(Inactive::Include)->MeasureAndTell(); })),
         InHeadset(Action("Forget my size", ForgetSize))}};
    // With the right hand as the main one it would change nothing.
    if (Store().mainHand == Left)
        sheet.settings.insert(sheet.settings.begin() + 1,
                              InHeadset(Flag("Left hand turns", &S::swapControlsInLeftHandedMode,
                                             S::swapControlsInLeftHandedPrefKey, ApplyHands)));
    return sheet;
}

SettingsSheet WeaponSheet() {
    using Grip = S::GripType;
    using Reload = S::PreferredReloadMethod;
    // Read while building, so that the explanation fits the grip in force. Choosing another one
    // builds the sheet again, and with it the words.
    const Grip grip = Store().gripType;
    const char* const aboutGrip = grip == Grip::Toggle ? "AboutToggle"
                                  : grip == Grip::Hold ? "AboutHold"
                                                       : "AboutAlways";
    return {
        "Weapons",
        "weapon",
        {Explained(InHeadset(Choice<Grip>(
                       "Grip", &S::gripType, S::gripTypePrefKey,
                       {{"Toggle", Grip::Toggle}, {"Hold", Grip::Hold}, {"Always", Grip::Permanent}})),
                   aboutGrip),
         InHeadset(Flag("Trigger grabs", &S::TriggerCanGrabItems, S::triggerGrabsPrefKey)),
         Explained(InHeadset(Choice<Reload>(
                       "Reload", &S::preferredReloadMethod, S::preferredReloadMehthodPrefKey,
                       {{"Assisted", Reload::SemiAutomatic}, {"By hand", Reload::Manual}}, ApplyReloading)),
                   "AboutReload"),
         InHeadset(QuickReturn()), InHeadset(ShownWeapons())}};
}

SettingsSheet VoiceSheet() {
    return {"Voices",
            "microphone",
            {MicrophoneMode(), Flag("Mute other players", &S::playersMuted, S::mutePlayersPrefKey, [] {
                 // The flag is already stored when this runs, so it gives the new state.
                 sounds->mixer.Set("PlayerVoice", Store().playersMuted ? -80 : 0);
             })}};
}

SettingsSheet SoundSheet() {
    // The volumes share one effect, which has the store apply its sound settings whichever of them
    // has changed.
    SettingsSheet sheet{"Sound",
                        "sound",
                        {Share("Volume", &S::masterVolumeLevel, S::masterVolumePrefKey, ApplyVolumes),
                         Share("Music", &S::musicLevel, S::musicVolumePrefKey, ApplyVolumes),
                         Share("Effects", &S::sfxLevel, S::sfxVolumePrefKey, ApplyVolumes)}};
    if (Store().FPSMode)
        sheet.settings.push_back(Flag("Headphones", &S::headphones, S::headphonesPrefKey));
    return sheet;
}

SettingsSheet PictureSheet() {
    SettingsSheet sheet{
        "Display",
        "photo",
        {Explained(Flag("Dim shots", &S::LowGlowShots, S::lowGlowKey), "AboutDimShots"),
         Flag("Points for kills", &S::showKillPoints, S::showKillPointsPrefKey),
         InHeadset(Flag("Always show the HUD", &S::ShowPermanentHUD, S::permanentHUDPrefKey))}};
    // Without a card the picture stays plain, and a plain one has rough edges.
    if (gameScreen->hasGraphicsCard && !gameScreen->quality.isPlain)
        sheet.settings.insert(sheet.settings.begin(),
                              Choice<int>("Smooth edges", &S::msaaOverride, S::msaaPrefKey,
                                          {{"Off", 0}, {"2x", 2}, {"4x", 4}}, ApplyPicture));
    // Put in front after "Smooth edges", so quality ends up above it. Once the picture is plain,
    // the next build leaves "Smooth edges" out and keeps this row, from which one can go back.
    if (gameScreen->hasGraphicsCard)
        sheet.settings.insert(sheet.settings.begin(), PictureQuality());
    // The effect uses the window without asking, so the row is made only where there is one.
    if (Store().FPSMode && *gameWindow)
        sheet.settings.push_back(Flag("Full screen", &S::fullScreen, S::fullScreenPrefKey,
                                      [] { (*gameWindow)->SetFullScreen(Store().fullScreen); }));
    return sheet;
}

SettingsSheet PlayerSheet() {
    using enum S::Difficulty;
    SettingsSheet sheet{"Player", "player", {PlayersName(), MayBeAsked()}};
    // It is for the next match. The one that is on has its own, which the page "Game" shows.
    if (!GameControllerBase::instance || !PlaceRules::Here().hasMatch)
        sheet.settings.push_back(Choice<S::Difficulty>(
            "Difficulty", &S::defaultDifficulty, S::difficultyPrefKey,
            {{"Easy", Easy}, {"Normal", Normal}, {"Hard", Hard}, {"Insane", Insane}}, ApplyDifficulty));
    // The empty effect is there to reach the list of percents; nothing has to run when the speed
    // changes. The steps are finer at the low end and go up to 3.
    if (Store().FPSMode)
        sheet.settings.push_back(Share("Mouse speed", &S::mouseSpeed, S::mouseSpeedPrefKey, {},
                                       {10, 15, 25, 50, 75, 100, 150, 200, 300}));
    // Has no key, so it isn't saved; the voice gets it at once if the character has one.
    if (Store().IsPlayingInTeams())
        sheet.settings.push_back(Flag("Talk to the team only", &S::teamChat, nullptr, ApplyTeamChat));
    return sheet;
}

SettingsSheet CommandSheet() {
    using enum S::OrderTypes;
    // The order of these names is free, because Choice stores the value beside a name and not its
    // place: the fourth gives Patrol, whatever its number is.
    return {"Commanding",
            "army",
            {Explained(Choice<S::OrderTypes>("Usual order", &S::preferredOrder, S::unitsDefaultOrderPrefKey,
                                             {{"Attack-move", AttackMove},
                                              {"Defend", Defend},
                                              {"Move", Move},
                                              {"Patrol", Patrol},
                                              {"Attack", AttackEnemy}}),
                       "AboutUsualOrder"),
             Explained(Flag("Multitool with the menu", &S::MultitoolWithMenu, S::multiWithMenuPrefKey),
                       "AboutMultitoolWithMenu"),
             InHeadset(Flag("Stick turns buildings", &S::spawnRotateWithJoystick, S::rotateWithJoystickKey)),
             InHeadset(Flag("Map button looks from above", &S::minmapShowsTacticalView,
                            S::minmapShowsTacticalViewPrefKey)),
             InHeadset(GiantsSpeed())}};
}

SettingsSheet MenuSheet() {
    // The whole page is drawn again after any change, so a new language shows at once in all its
    // rows.
    return {"Menu",
            "game",
            {LanguageOfTexts(),
             Flag("No menu animations", &S::disableContextualTween, S::noMenuAnimationsPrefKey),
             InHeadset(Flag("Selector on the right", &S::ContextualRight, S::selectorOnRightPrefKey)),
             InHeadset(Flag("Raised palm swaps gun and multitool", &S::ironManMode, S::ironManModePrefKey))}};
}

SettingsSheet SpectatorSheet() {
    using Spectator = SpectatorCameraActor;
    // Without the camera the sheet is left empty, and SettingsSheets drops it.
    if (!Spectator::instance)
        return {};
    // Every position other than first person shows as the second choice. The index is cast to a
    // position, so the enum must begin with these two in this order.
    SettingsSheet sheet{
        "Spectator",
        "planet",
        {Explained(Flag("Camera for onlookers", &S::SpectatorCameraEnabled, nullptr,
                        [] { Spectator::instance->ActivateCamera(Store().SpectatorCameraEnabled); }),
                   "AboutOnlookers"),
         {"Point of view",
          {"First person", "Third person"},
          [] { return Spectator::instance->currentPosition != Spectator::SpectatorPosition::FirstPerson; },
          [](int view) { Spectator::instance->SetSpectatorPosition(Spectator::SpectatorPosition(view)); }},
         InHeadset(Flag("HUD for onlookers", &S::ShowSpectatorHUD, nullptr)),
         Flag("Names of players", &S::SpectatorCamPlayersBarsEnabled, nullptr)}};
    // Keeps only the first row, so the switch for the camera has to stay in front, or the camera
    // could not be switched on from here. With it on there are four rows, and a fifth in first
    // person, for the turning speed.
    if (!Store().SpectatorCameraEnabled)
        sheet.settings.resize(1);
    else if (Spectator::instance->currentPosition == Spectator::SpectatorPosition::FirstPerson)
        sheet.settings.push_back(Choice<float>("Turning speed", &S::spectatorCamRotationLerp, nullptr,
                                               {{"1", 1}, {"2", 2}, {"3", 4}, {"4", 8}, {"5", 16}}));
    return sheet;
}

}  // namespace

std::vector<SettingsSheet> SettingsSheets() {
    // This is the order of the tabs. The page remembers the open sheet by its place, so when one
    // before it falls away, the same number means the next sheet.
    std::vector<SettingsSheet> sheets{ComfortSheet(), SeeingSheet(),  MovingSheet(), BodySheet(),
                                      WeaponSheet(),  SoundSheet(),   VoiceSheet(),  PictureSheet(),
                                      PlayerSheet(),  CommandSheet(), MenuSheet(),   SpectatorSheet()};
    // Added before the rows are sorted out, so the same rules hold for them: "Hands climb" goes at
    // a flat screen too.
    if (Store().GodMode)
        std::ranges::move(GodSheets(), std::back_inserter(sheets));
    for (SettingsSheet& sheet : sheets)
        std::erase_if(sheet.settings, IsOfNoUse);
    // Must follow the rows, since losing them can empty a sheet. At a flat screen that happens to
    // Comfort, Seeing, Moving, Body and Weapons.
    std::erase_if(sheets, [](const SettingsSheet& sheet) { return sheet.settings.empty(); });
    return sheets;
}

std::vector<SettingsSheet> FirstStartSheets() {
    // Taken from the finished sheets, so what is of no use now is already gone and the rows act
    // just as on the full page.
    const std::vector<SettingsSheet> all = SettingsSheets();
    // Rows come in the order wanted, not in that of the sheets. A title that isn't found is passed
    // over: with the right hand as the main one, "Left hand turns" is just missing. A title that
    // stands on two sheets would be picked twice, so the wanted ones must be unique.
    const auto pick = [&](const char* title, const char* sign,
                          std::initializer_list<std::string_view> wanted) {
        SettingsSheet picked{title, sign, {}};
        for (const std::string_view name : wanted)
            for (const SettingsSheet& sheet : all)
                for (const Setting& setting : sheet.settings)
                    if (setting.title == name)
                        picked.settings.push_back(setting);
        return picked;
    };
    // The name comes first, since a beginner may skip all that follows.
    std::vector<SettingsSheet> sheets{
        pick("Game", "game", {"Name", "Difficulty", "Volume", "Microphone"}),
        pick("Hands", "grip", {"Main hand", "Left hand turns", "Grip", "Reload"}),
        pick("Comfort", "headset", {"Moving", "Turning", "Vignette", "Vibration"})};
    // A newcomer's microphone is open; the key can wait.
    for (Setting& setting : sheets.front().settings)
        if (setting.title == "Microphone")
            setting.about.clear();
    // At a flat screen "Hands" and "Comfort" are empty and only "Game" is left; a page without a
    // back button then hides its tabs.
    std::erase_if(sheets, [](const SettingsSheet& sheet) { return sheet.settings.empty(); });
    return sheets;
}
