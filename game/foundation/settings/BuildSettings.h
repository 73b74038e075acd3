#pragma once

#include <string>

#include "engine/classes/ClassOf.h"
#include "game/foundation/CorePlatform.h"

struct Headset;

/// Which build this is, on what it runs, and what its makers have switched on. A part of `AppSettings`.
class BuildSettings {
public:
    static void Describe(ClassOf<BuildSettings>& it);

    /// Where players have the game from.
    enum class Store { Steam, SideQuest, Oculus, Pico, PSVR };
    enum class HeadSetType { Oculus, Index, Vive, WMR, WMR2 };
    enum class DeviceType { Standalone, Console, PC };

    /// "major.minor.patch"
    std::string CurrentVersion = "1.0.0";
    /// Names the game in web requests.
    std::string RequestsGameID;
    Store currentStore = Store::Steam;
    CorePlatform::Platform currentPlatform = CorePlatform::Platform::Unknown;
    DeviceType deviceType = DeviceType::PC;
    HeadSetType currentHeadsetType = HeadSetType::Oculus;
    /// The master of the room is a machine that nobody plays on.
    bool DedicatedServer = false;
    /// Of the room service.
    std::string photonDefaultRegion = "America";

    /// The game is played on a flat screen, with keys and mouse.
    bool FPSMode = false;

    // For makers and testers; players start with all of these off.
    bool GodMode = false;
    bool invincible = false;
    bool DebugMode = false;
    bool UnlimitedResources = false;
    bool UnlockAllWeapons = false;
    bool UnlockAllLevels = false;
    bool UnlockAllAvatars = false;
    bool OnlyOneEnemy = false;
    bool ScreenShotsEnabled = false;
    bool SpectatorCameraEnabled = false;
    bool flyCamEnabled = false;

    bool SpectatorCamPlayersBarsEnabled = true;
    bool DiscardStructuresWhenObstructed = true;
    /// Typed into the god panel, it unlocks the gravity gun.
    std::string gravityGunCode = "quillbasketzo";

    /// Whether this build may open what was made for the given version; anything may be opened that names
    /// none, and nothing whose version can't be read.
    bool CanPlayThisVersion(const std::string& version) const;

protected:
    void DetectPlatform();
    void DetectHeadset(const Headset& headset);
};
