#pragma once

#include <cstddef>

// What the master of a map sends to newcomers: its files and its ground. The service drops who sends far too
// much, so all of that together is spread over time, and leaves room for what players do meanwhile.

bool IsNewcomersLineFree();
void UseNewcomersLine(std::size_t bytes);
