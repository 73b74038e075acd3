#pragma once

/// Turns the game down so that other players can be heard over it, or up again. Volumes that the player has
/// set stay as they are.
void LeaveRoomForVoices(bool leaves);
