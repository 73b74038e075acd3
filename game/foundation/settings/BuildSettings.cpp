/*
 * Works out what kind of machine and headset the game runs on, and whether its version is new
 * enough for some content. The build's values come in through the described fields; detection then
 * overwrites the platform and, where it recognises the model, the headset. Versions are turned
 * into three numbers before they are compared.
 */
#include "game/foundation/settings/BuildSettings.h"

#include <array>
#include <optional>

#include "engine/input/Headset.h"
#include "engine/log/Log.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"

namespace {

using HeadSetType = BuildSettings::HeadSetType;
using Version = std::array<int, 3>;

/// Numbers that are left out count as 0.
std::optional<Version> ReadVersion(const std::string& text) {
    const std::vector<std::string> pieces = Split(text, '.');
    Version version{};
    for (std::size_t i = 0; i < std::min(pieces.size(), version.size()); ++i) {
        // One unreadable piece makes the whole version unreadable, so it is not mistaken for one
        // with a 0 there.
        const std::optional<int> number = ReadInt(pieces[i]);
        if (!number)
            return {};
        version[i] = *number;
    }
    return version;
}

// The first controller with a known name decides. Without one the answer is false, and the headset
// counts as a Vive.
bool HasIndexControllers(const Headset& headset) {
    for (const std::string& controller : headset.controllers) {
        LogInfo(controller + " Actual controller");
        // The names are not put in small letters as the model is, so capitals would not match.
        if (controller.find("index") != std::string::npos)
            return true;
        if (controller.find("vive_controller") != std::string::npos)
            return false;
    }
    return false;
}

// The order counts: "HP Windows Mixed Reality" fits both "windows" and "hp", and must be caught by
// the first. An empty result means that the model is unknown.
std::optional<HeadSetType> TypeOfHeadset(const Headset& headset) {
    const std::string model = LowerCase(headset.model);
    if (model.starts_with("vive"))
        return HasIndexControllers(headset) ? HeadSetType::Index : HeadSetType::Vive;
    if (model.starts_with("index"))
        return HeadSetType::Index;
    if (model.starts_with("oculus"))
        return HeadSetType::Oculus;
    if (model.find("windows") != std::string::npos)
        return HeadSetType::WMR;
    if (model.starts_with("hp"))
        return HeadSetType::WMR2;
    return {};
}

}  // namespace

// The platform and the type of device are left out, as DetectPlatform works them out.
void BuildSettings::Describe(ClassOf<BuildSettings>& it) {
    it.Field("CurrentVersion", &BuildSettings::CurrentVersion);
    it.Field("RequestsGameID", &BuildSettings::RequestsGameID);
    it.Field("currentStore", &BuildSettings::currentStore);
    it.Field("currentHeadsetType", &BuildSettings::currentHeadsetType);
    it.Field("DedicatedServer", &BuildSettings::DedicatedServer);
    it.Field("gravityGunCode", &BuildSettings::gravityGunCode);
    it.Field("photonDefaultRegion", &BuildSettings::photonDefaultRegion);
    it.Field("FPSMode", &BuildSettings::FPSMode);
    it.Field("GodMode", &BuildSettings::GodMode);
    it.Field("invincible", &BuildSettings::invincible);
    it.Field("DebugMode", &BuildSettings::DebugMode);
    it.Field("UnlimitedResources", &BuildSettings::UnlimitedResources);
    it.Field("UnlockAllWeapons", &BuildSettings::UnlockAllWeapons);
    it.Field("UnlockAllLevels", &BuildSettings::UnlockAllLevels);
    it.Field("UnlockAllAvatars", &BuildSettings::UnlockAllAvatars);
    it.Field("OnlyOneEnemy", &BuildSettings::OnlyOneEnemy);
    it.Field("ScreenShotsEnabled", &BuildSettings::ScreenShotsEnabled);
    it.Field("SpectatorCameraEnabled", &BuildSettings::SpectatorCameraEnabled);
    it.Field("flyCamEnabled", &BuildSettings::flyCamEnabled);
    it.Field("SpectatorCamPlayersBarsEnabled", &BuildSettings::SpectatorCamPlayersBarsEnabled);
    it.Field("DiscardStructuresWhenObstructed", &BuildSettings::DiscardStructuresWhenObstructed);
}

bool BuildSettings::CanPlayThisVersion(const std::string& version) const {
    if (version.empty())
        return true;
    const std::optional<Version> needed = ReadVersion(version), own = ReadVersion(CurrentVersion);
    // Arrays compare from the first number on, so 1.10.9 is below 2.0.0. If the build's own
    // version cannot be read, just content without a version opens.
    return needed && own && *own >= *needed;
}

void BuildSettings::DetectPlatform() {
    currentPlatform = CorePlatform::GetPlatform();
    // Whatever is not Android counts as a PC.
    deviceType = currentPlatform == CorePlatform::Platform::Android ? DeviceType::Standalone : DeviceType::PC;
}

void BuildSettings::DetectHeadset(const Headset& headset) {
    // Without a runtime there is no model to go by, so Oculus is set, whatever the build said.
    if (headset.runtime.empty()) {
        currentHeadsetType = HeadSetType::Oculus;
        return;
    }
    // An unknown model keeps the type that was set before.
    currentHeadsetType = TypeOfHeadset(headset).value_or(currentHeadsetType);
    LogInfo("CURRENT HEADSET MODEL NUMBER: " + headset.model +
            "  Internally set to : " + std::string(NameOf(currentHeadsetType)));
}
