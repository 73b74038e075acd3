#include "game/foundation/platform/EnableOnHMD.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

bool HasHeadset() {
    return !input->headset.runtime.empty();
}

}  // namespace

void EnableOnHMD::Describe(ClassOf<EnableOnHMD>& it) {
    it.Field("steamVREnable", &EnableOnHMD::steamVREnable);
    it.Field("oculusEnable", &EnableOnHMD::oculusEnable);
    it.Field("pcEnable", &EnableOnHMD::pcEnable);
    it.Field("picoEnable", &EnableOnHMD::picoEnable);
    it.Method("ActivateHeadsetPrefabs", &EnableOnHMD::ActivateHeadsetPrefabs);
}

void EnableOnHMD::ActivateHeadsetPrefabs() {
    hadHeadset = HasHeadset();
    const std::vector<Ref<SceneObject>> chosen = Choose();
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
    if (settings && settings->currentStore == AppSettings::Store::Pico)
        return {picoEnable};
    if (!HasHeadset() || (settings && settings->FPSMode))
        return {pcEnable};
    const std::string& runtime = input->headset.runtime;
    return runtime == "OpenVR" || runtime.starts_with("SteamVR") ? steamVREnable : oculusEnable;
}

void EnableOnHMD::OnFrame() {
    const bool hasComeOrGone = HasHeadset() != hadHeadset;
    if (!hasComeOrGone && !input->Get(Key::F6).wentDown)
        return;
    if (const Ref<AppSettings> settings = AppSettings::instance)
        settings->FPSMode = !hasComeOrGone && !settings->FPSMode;
    ActivateHeadsetPrefabs();
    if (ZelvorPlayerController::instance)
        ZelvorPlayerController::instance->ActivateSeatedMode(true);
}
