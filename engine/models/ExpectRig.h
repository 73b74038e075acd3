#pragma once

#include "engine/models/ModelAsset.h"

/// Begins to read what can move in a model beside the game, so that no frame waits for it when the first of
/// its kind appears. `RigOf` then has it, and reports it if it can't be read.
void ExpectRig(const ModelAsset& model);
