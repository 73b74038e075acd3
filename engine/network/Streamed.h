#pragma once

#include "engine/classes/Value.h"

/// Numbers from others that places, sizes and speeds can be computed with.
inline bool IsPlausible(Vector3 vector) {
    constexpr float Longest = 1e6f;
    return vector.LengthSquared() <= Longest * Longest;
}

/// The state of one component on its way from the owner to the others: read in the order it was written.
class StateReader {
public:
    StateReader(const ValueList& values, double time) : time(time), values(values) {}

    /// When the owner wrote it, on the shared clock.
    const double time;

    /// Throws when the next value is missing or of another kind; that ends this one state.
    template <class T>
    T Read() {
        const Value& value = Next();
        if (Argument<T>::FitOf(value) == Fit::No)
            Refuse(Argument<T>::Name());
        return Argument<T>::From(value);
    }

    /// The same, and throws unless it `IsPlausible`.
    Vector3 ReadPlausible();
    /// Nothing more was written.
    bool IsAtEnd() const { return place == values.size(); }

private:
    const Value& Next();
    [[noreturn]] void Refuse(const std::string& wanted) const;

    const ValueList& values;
    std::size_t place = 0;
};

constexpr double SecondsBetweenStates = 1 / 15.0;
constexpr double SecondsBetweenUrgentStates = 1 / 60.0;

/// A component whose state the owner sends 15 times a second, once a `NetworkView` observes it. States can
/// be lost, but none comes after a newer one.
class Streamed {
public:
    virtual ~Streamed() = default;

    /// When it writes nothing, nothing is read.
    virtual void WriteState(ValueList& state) = 0;
    virtual void ReadState(StateReader& state) = 0;
    /// For what others show with hardly any delay: its view sends 60 times a second.
    virtual bool IsUrgent() const { return false; }
};
