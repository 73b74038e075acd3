#pragma once

#include <memory>

/// Connects to the screen, real or simulated, for as long as the result lives. Null where there is none.
std::shared_ptr<void> OpenScreen();
