#pragma once

/// Where players fight each other, all are led to their places and counted down. The match's clock stands
/// until then, and bots only take up their positions.
bool AreCountedDownToStart();
/// How long that takes in all; 0 in other modes.
float SecondsOfStart();
