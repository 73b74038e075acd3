#pragma once

#include <memory>

/// Connects to the screen, real or simulated, for as long as the result lives. Null where there is none.
std::shared_ptr<void> OpenScreen();

/// False where the processor has to do the drawing, or there is no screen.
bool HasGraphicsCard();
