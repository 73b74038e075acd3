#pragma once

namespace filament {
class Engine;
}

/// Starts the renderer's library; a screen must be open. Throws if its driver is too old. It can share the
/// textures of another graphics context.
filament::Engine& StartGraphics(void* sharedContext = nullptr);
