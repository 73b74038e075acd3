/*
 * Hands out the received values one by one and throws as soon as one is missing or doesn't fit.
 */
#include "engine/network/Streamed.h"

#include <stdexcept>

Vector3 StateReader::ReadPlausible() {
    const Vector3 vector = Read<Vector3>();
    if (!IsPlausible(vector))
        Refuse("vector within the world");
    return vector;
}

const Value& StateReader::Next() {
    if (place == values.size())
        throw std::invalid_argument("the state ends after " + std::to_string(place) + " values");
    return values[place++];
}

void StateReader::Refuse(const std::string& wanted) const {
    // `Next` has already moved `place` on, so the refused value is at place - 1, and `place` is
    // its number counted from 1.
    throw std::invalid_argument("value " + std::to_string(place) + " of the state is a " +
                                values[place - 1].KindName() + ", not a " + wanted);
}
