/*
 * Checks vectors directly, and a single number by wrapping it in a vector and taking x back out.
 */
#include "engine/physics/Finite.h"

#include <stdexcept>

#include "engine/classes/Ref.h"

Vector3 Finite(const Referable& thing, const char* what, Vector3 value) {
    if (!value.IsFinite())
        throw std::invalid_argument(thing.Path() + ": the " + what + " must be finite");
    return value;
}

float Finite(const Referable& thing, const char* what, float value) {
    return Finite(thing, what, Vector3{value}).x;
}
