#pragma once

#include "engine/web/WebClient.h"

/// The web client of the current game. Replies arrive at the start of a frame.
WebClient& Web();
