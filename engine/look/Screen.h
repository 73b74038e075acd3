#pragma once

#include <memory>
#include <optional>

/// Connects to the screen, real or simulated, for as long as the result lives. Null where there is none.
std::shared_ptr<void> OpenScreen();

/// False where the processor has to do the drawing, or there is no screen.
bool HasGraphicsCard();
/// The newest OpenGL that the driver has, 41 for 4.1; none where it can't be asked.
std::optional<int> OpenGlVersion();
