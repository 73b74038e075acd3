#pragma once

#include "engine/classes/ClassList.h"

/// Every component that the content can name.
ClassList AllClasses();
