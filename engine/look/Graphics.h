#pragma once

namespace filament {
class Engine;
}

/// Starts the renderer's library; a screen must be open. Throws if its driver is too old.
filament::Engine& StartGraphics();
