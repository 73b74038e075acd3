#pragma once

/// Where players fight each other, all are led to their places and counted down. The match's clock stands
/// until then, bots only take up their positions, and nobody can be shot. So it is before the start, too.
bool AreCountedDownToStart();
/// How long that takes in all; 0 in other modes.
float SecondsOfStart();
