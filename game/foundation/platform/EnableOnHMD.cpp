/*
 * Picks one set of controls from the store, the headset and FPSMode, puts the other sets to sleep
 * and wakes the chosen one. The first frame does so once; later a headset that comes or goes, or
 * F6, changes FPSMode and has the choice made again.
 */
#include "game/foundation/platform/EnableOnHMD.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "game/foundation/platform/PlayerGear.h"

void EnableOnHMD::Describe(ClassOf<EnableOnHMD>& it) {
    it.Field("steamVREnable", &EnableOnHMD::steamVREnable);
    it.Field("oculusEnable", &EnableOnHMD::oculusEnable);
    it.Field("pcEnable", &EnableOnHMD::pcEnable);
    it.Field("picoEnable", &EnableOnHMD::picoEnable);
    it.Method("ActivateHeadsetPrefabs", &EnableOnHMD::ActivateHeadsetPrefabs);
}

void EnableOnHMD::ActivateHeadsetPrefabs() {
    const std::vector<Ref<SceneObject>> chosen = Choose();
    // The flag follows the choice, not the wish: where F6 has cleared it without a headset, Choose
    // still gives pcEnable and it is set again here.
    if (AppSettings::instance)
        AppSettings::instance->FPSMode = chosen == std::vector{pcEnable};

    // The others are only put to sleep: F6 may want them back.
    for (const auto& group : {steamVREnable, oculusEnable, {pcEnable, picoEnable}})
        for (const Ref<SceneObject>& controls : group)
            if (controls && std::ranges::find(chosen, controls) == chosen.end())
                controls->SetActive(false);
    for (const Ref<SceneObject>& controls : chosen)
        if (controls)
            controls->SetActive(true);
}

std::vector<Ref<SceneObject>> EnableOnHMD::Choose() const {
    const Ref<AppSettings> settings = AppSettings::instance;
    // This store comes before all else, even before FPSMode.
    if (settings && settings->currentStore == AppSettings::Store::Pico)
        return {picoEnable};
    if (!PlayerGear::HasHeadset() || (settings && settings->FPSMode))
        return {pcEnable};
    const std::string& runtime = input->headset.runtime;
    // A runtime of any other name gets the oculusEnable set.
    return runtime == "OpenVR" || runtime.starts_with("SteamVR") ? steamVREnable : oculusEnable;
}

void EnableOnHMD::OnFirstFrame() {
    // It may have come or gone while the scene was loaded.
    if (playerGear->HasHeadsetComeOrGone() && AppSettings::instance)
        AppSettings::instance->FPSMode = false;
    ActivateHeadsetPrefabs();
}

void EnableOnHMD::OnFrame() {
    // Asked on every frame, since asking also stores the state that the next call compares with.
    const bool hasComeOrGone = playerGear->HasHeadsetComeOrGone();
    if (!hasComeOrGone && !input->Get(Key::F6).wentDown)
        return;
    const Ref<AppSettings> settings = AppSettings::instance;
    const bool wasFlat = settings && settings->FPSMode;
    // A change of headset clears the flag, so that a new headset is used at once; F6 alone flips
    // it.
    if (settings)
        settings->FPSMode = !hasComeOrGone && !wasFlat;
    ActivateHeadsetPrefabs();
    // Compared only after the choice, which may have put the flag back. F6 without a headset takes
    // it from true to false to true, and nobody is told.
    if (settings && settings->FPSMode != wasFlat)
        playerGear->Changed.Raise();
}
