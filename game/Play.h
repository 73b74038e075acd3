#pragma once

struct Options;

/// Runs the game in a window, and in a headset if there is one, until the player leaves. Returns the
/// program's exit code.
int Play(const Options& options);
