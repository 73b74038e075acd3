/*
 * Refreshes the gunner's panel late in each frame from the WeaponStation above it. That station is
 * looked up on enabling and then used without a null check, so the panel has to hang below one.
 * Data flows from the station to the gauges, texts and buttons; the one way back is Choose, which
 * hands a weapon number to the station.
 */
#include "game/vehicles/guns/StationDisplay.h"
#include "game/vehicles/guns/GunHandles.h"

#include <algorithm>

#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Drawn.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/vehicles/guns/WeaponStation.h"

void StationDisplay::Describe(ClassOf<StationDisplay>& it) {
    it.Field("leftSlider", &StationDisplay::leftSlider);
    it.Field("rightSlider", &StationDisplay::rightSlider);
    it.Field("radialBar", &StationDisplay::radialBar);
    it.Field("leftBulletsText", &StationDisplay::leftBulletsText);
    it.Field("ammoUIs", &StationDisplay::ammoUIs);
    it.Field("weaponsUIButtons", &StationDisplay::weaponsUIButtons);
    it.Field("arsenal", &StationDisplay::arsenal);
    it.Field("controls", &StationDisplay::controls);
    it.Method("Choose", &StationDisplay::Choose);
}

void StationDisplay::OnEnabled() {
    constexpr int VehicleArsenalTech = 2;
    station = object.GetAbove<WeaponStation>();
    // Decided on enabling only: a tech unlocked later shows after the next enabling. Without
    // settings the arsenal stays hidden.
    if (arsenal)
        arsenal->SetActive(AppSettings::instance &&
                           std::ranges::count(AppSettings::instance->unlockedTech, VehicleArsenalTech) > 0);
}

void StationDisplay::Choose(int weapon) {
    station->ChangeWeaponType(weapon);
}

void StationDisplay::OnLateFrame() {
    const VulcanMagazine& magazine = station->magazine;
    const bool isVulcan = station->weaponType == WeaponStation::WeaponType::Vulcan;
    // Both barrels share one magazine, so with the Vulcan both gauges show the same value, 0.5
    // after 3.5 of 7 seconds. Other weapons cool barrel by barrel.
    if (leftSlider && rightSlider) {
        leftSlider->SetFloat("fill", isVulcan ? magazine.Share() : station->Readiness(WeaponStation::Left));
        rightSlider->SetFloat("fill", isVulcan ? magazine.Share() : station->Readiness(WeaponStation::Right));
    }
    if (controls)
        controls->SetTakesInput(station->handles->IsUsable() && !station->handles->IsHeldByBoth());
    if (radialBar)
        radialBar->SetValue(magazine.Share());
    if (leftBulletsText)
        leftBulletsText->SetText(magazine.IsLoaded() ? std::to_string(magazine.Rounds())
                                                     : LocalizationManager::GetText("Reloading"));
    // The weapon's number is the index into both lists, so they must keep the order Vulcan,
    // SoloGun, Missile.
    const auto chosen = std::size_t(station->weaponType);
    for (std::size_t i = 0; i < ammoUIs.size(); ++i)
        ammoUIs[i]->SetActive(i == chosen);
    for (std::size_t i = 0; i < weaponsUIButtons.size(); ++i)
        weaponsUIButtons[i]->SetSelected(i == chosen);
}
