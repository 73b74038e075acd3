#pragma once

/// The platform that this build is made for.
class CorePlatform {
public:
    enum class Platform {
        Windows,
        MacOSX,
        iOS,
        tvOS,
        Android,
        WindowsPhone,
        WindowsUWP,
        WebGL,
        PS4,
        Count,
        Unknown = 100
    };

    static Platform GetPlatform();
};
