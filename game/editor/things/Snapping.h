#pragma once

#include "game/editor/things/Company.h"

/// The nearest place that this player's options allow: on the grid of the table, and turned in whole steps.
Company::Place OnGrid(Company::Place place);
