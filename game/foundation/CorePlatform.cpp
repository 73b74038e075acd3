/*
 * Settles the platform by the compiler's predefined macros, so it is fixed when the game is built.
 */
#include "game/foundation/CorePlatform.h"

CorePlatform::Platform CorePlatform::GetPlatform() {
#if defined(__ANDROID__)
    return Platform::Android;
#elif defined(_WIN32)
    return Platform::Windows;
#elif defined(__APPLE__)
    return Platform::MacOSX;
#else
    return Platform::Unknown;
#endif
}
