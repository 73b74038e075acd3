#pragma once

#include "engine/panels/Coverage.h"

/// Turns a shape into distances from its outline, with a margin of `reach` pixels around it: 0.5 is on the
/// outline, 1 is `reach` inside. Drawn at any size, the outline stays sharp.
Coverage ToDistances(const Coverage& shape, int reach);
