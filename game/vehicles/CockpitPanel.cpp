/*
 * Runs the panel in a vehicle's cabin. Health bar and hit effects follow the events of the actor
 * that carries the seats, while the rows of buttons are set anew in each late frame from the
 * settings and the ship. A press therefore only changes a setting or the door, and the lit button
 * follows when OnLateFrame reads the state back. The same method keeps isRead, which IsRead
 * reports for the cabin the player rides in and which IsBelowEyes needs as its memory.
 */
#include "game/vehicles/CockpitPanel.h"

#include "engine/data/Preferences.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/scenery/Drawn.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/driving/GroundDrive.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"

namespace {

/// Without an answer, the whole row is hidden.
void ShowChoice(const CockpitPanel::Choice& buttons, std::optional<bool> isFirst) {
    buttons.at(0)->object.Parent()->SetActive(isFirst.has_value());
    // An empty optional equals neither true nor false, so without an answer both buttons go dark
    // as well.
    buttons.at(0)->SetSelected(isFirst == true);
    buttons.at(1)->SetSelected(isFirst == false);
}

void SaveChoice(const char* key, std::string_view name) {
    Preferences& preferences = Game::Current()->preferences;
    preferences.SetText(key, std::string(name));
    preferences.Save();
}

}  // namespace

// The template sets the fields and the buttons call the methods under these names, so a renamed
// member has to keep its text here or the template has to change too.
void CockpitPanel::Describe(ClassOf<CockpitPanel>& it) {
    it.Field("healthBar", &CockpitPanel::healthBar);
    it.Field("damageEffect", &CockpitPanel::damageEffect);
    it.Field("damageTxt", &CockpitPanel::damageTxt);
    it.Field("ejectTxt", &CockpitPanel::ejectTxt);
    it.Field("ejectAudio", &CockpitPanel::ejectAudio);
    it.Field("turnButtons", &CockpitPanel::turnButtons);
    it.Field("flyingButtons", &CockpitPanel::flyingButtons);
    it.Field("blindersButtons", &CockpitPanel::blindersButtons);
    it.Field("doorButtons", &CockpitPanel::doorButtons);
    it.Field("blinders", &CockpitPanel::blinders);
    it.Field("glassMat", &CockpitPanel::glassMat);
    it.Method("ChangeTurnSetting", &CockpitPanel::ChangeTurnSetting);
    it.Method("ChangeFlyingSetting", &CockpitPanel::ChangeFlyingSetting);
    it.Method("ChangeBlindersVisualization", &CockpitPanel::ChangeBlindersVisualization);
    it.Method("ChangeDoor", &CockpitPanel::ChangeDoor);
}

void CockpitPanel::OnCreated() {
    // The seats are found above the panel, and the actor whose health is shown has to be on the
    // same object as they are.
    seats = object.GetAbove<VehicleSeats>();
    actor = seats->object.Get<ZelvorActor>();
    actor->DamageEvent.Add(*this, &CockpitPanel::ShowDamage);
    actor->RestoreHealthEvent.Add(*this, &CockpitPanel::UpdateHealthBarParams);
}

void CockpitPanel::OnEnabled() {
    UpdateHealthBarParams();
    Start(GlassFade());
}

Routine CockpitPanel::GlassFade() {
    constexpr float Clear = 0.03f;
    Colour colour = glassMat->Wears().colour;
    // Opaque for a second, which hides the jump into the seat; then it clears in another.
    for (float seconds = 0; seconds < 2.1f; seconds += FrameTime()) {
        // Clamp01 holds the blend at 0 during the first second. At 1.5 s it is halfway, an alpha
        // of about 0.52, and from 2 s on it stays at 0.03. The loop runs to 2.1 s so that a last
        // frame falls after the end of the blend, as long as frames take less than 0.1 s.
        colour.a = Blend(1.0f, Clear, Clamp01(seconds - 1));
        glassMat->SetColour("colour", colour);
        co_await NextFrame();
    }
}

// ---- The driver's look

bool CockpitPanel::IsRead() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const Ref<CockpitPanel> panel = rig && rig->isOnVehicle && rig->currentVehicle
                                        ? rig->currentVehicle->GetBelow<CockpitPanel>()
                                        : nullptr;
    return panel && panel->isRead;
}

bool CockpitPanel::IsBelowEyes() const {
    // In degrees. Higher up only their edges are hidden, and while one aims nothing is to come and go.
    constexpr float Down = 12, LessToLeaveIt = 6;
    const Vector3 look = ZelvorPlayerController::instance->centerEyeAnchor->transform.Forward();
    // The angle is taken from the cabin's own up, so a tilted vehicle does not count as a look
    // down. A look 103 degrees from up is 13 below level and starts the reading; it then lasts
    // until the look is back at 6 or less, which keeps the display from flickering around one
    // limit.
    return Angle(look, transform.Up()) - 90 > Down - (isRead ? LessToLeaveIt : 0);
}

// ---- Health

bool CockpitPanel::IsFailing() const {
    // The limit itself counts: a hull that starts with 500 is failing at 100.
    return actor->CurrentHealth <= actor->StartingHealth / 5;
}

void CockpitPanel::UpdateHealthBarParams() {
    healthBar->SetValue(actor->HealthShare());
    healthBar->SetColour(IsFailing() ? "danger" : "own");
    ejectTxt->SetActive(IsFailing());
}

void CockpitPanel::ShowDamage() {
    constexpr float FlashSeconds = 0.5f;
    UpdateHealthBarParams();
    damageEffect->SetActive(true);
    // A failing hull shows the text about ejecting instead, which UpdateHealthBarParams has just
    // switched on.
    damageTxt->SetActive(!IsFailing());
    // Without this, the delay of an earlier hit would end the flash of a later one too soon. Now
    // it lasts half a second from the latest hit.
    CancelDelays(&CockpitPanel::HideDamageFX);
    Delay(FlashSeconds, &CockpitPanel::HideDamageFX);
    // The alarm is for the driver on this peer only, and further hits do not start it again while
    // it plays.
    if (SoundSource& alarm = *object.Get<SoundSource>();
        IsFailing() && seats->IsDrivenHere() && !alarm.IsPlaying())
        alarm.Play(ejectAudio);
}

void CockpitPanel::HideDamageFX() {
    damageEffect->SetActive(false);
    damageTxt->SetActive(false);
}

// ---- Settings

void CockpitPanel::ChangeTurnSetting(bool smooth) {
    GroundDrive::ChooseSmoothTurn(smooth);
}

void CockpitPanel::ChangeFlyingSetting(bool platform) {
    // A reference into the shared settings, so the new mode holds at once; SaveChoice then keeps
    // its name in the preferences.
    FlyingMode& mode = AppSettings::instance->defaultFlyingMode;
    mode = platform ? FlyingMode::flyingPlatform : FlyingMode::Spaceship;
    SaveChoice(AppSettings::defaultFlyingModePrefKey, NameOf(mode));
}

void CockpitPanel::ChangeBlindersVisualization(bool enable) {
    BlindersMode& mode = AppSettings::instance->defaultBlindersMode;
    mode = enable ? BlindersMode::On : BlindersMode::Off;
    SaveChoice(AppSettings::defaultBlindersModePrefKey, NameOf(mode));
}

// Needs the ship's controller beside the seats. OnLateFrame hides the row of door buttons on
// vehicles that have none.
void CockpitPanel::ChangeDoor(bool open) {
    RideableDropshipVFXController& ship = *seats->object.Get<RideableDropshipVFXController>();
    open ? ship.OpenDoor() : ship.CloseDoor();
}

void CockpitPanel::OnLateFrame() {
    const AppSettings& settings = *AppSettings::instance;
    const Ref<RideableDropshipVFXController> ship = seats->object.Get<RideableDropshipVFXController>();
    const auto answer = [](bool applies, bool isFirst) {
        return applies ? std::optional(isFirst) : std::nullopt;
    };
    // They steady the stomach in a headset, and would only be in the way on a screen.
    const bool hasBlinders = !settings.FPSMode,
               wantsBlinders = settings.defaultBlindersMode == BlindersMode::On;
    ShowChoice(turnButtons, answer(true, GroundDrive::IsTurnSmooth()));
    // The first button stands for the spaceship, whereas ChangeFlyingSetting takes true for the
    // platform.
    ShowChoice(flyingButtons, answer(bool(ship), settings.defaultFlyingMode == FlyingMode::Spaceship));
    ShowChoice(blindersButtons, answer(hasBlinders, wantsBlinders));
    // Both arguments are worked out before the lambda is called, so the ship has to be tested here
    // again before its door is read.
    ShowChoice(doorButtons, answer(bool(ship), ship && ship->doorOpened));
    blinders->SetActive(hasBlinders && wantsBlinders);
    // IsBelowEyes still sees the value of the frame before, on which its limit depends. In a
    // headset this stays false.
    isRead = settings.FPSMode && IsBelowEyes();
}
