#pragma once

#include "engine/maths/Vector.h"

class Referable;

// Numbers on their way into the physics: one that is none would spread to everything it touches. These throw,
// naming the thing it was meant for, and give all others back.

Vector3 Finite(const Referable& thing, const char* what, Vector3 value);
float Finite(const Referable& thing, const char* what, float value);
