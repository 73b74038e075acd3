#pragma once

/// Whether this computer has a sound server or a device that plays. Says nothing on the terminal.
///
/// The sound library chooses between them at its first call, and keeps to that until the game ends. Whoever
/// wants to play or record therefore asks here before calling it.
bool HasSoundSystem();
