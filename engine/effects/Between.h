#pragma once

#include "engine/classes/Types.h"
#include "engine/maths/Random.h"

/// A number that is drawn by lot each time. Content gives both ends, `[1, 3]`, or one number for both.
struct Between {
    float low = 0, high = low;

    float Draw(Random& random) const { return low == high ? low : random.Float(low, high); }
};

template <>
struct TypeFor<Between> : Type {
    std::string Name() const override { return "number or pair of numbers"; }
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Write(const void* value, Json& json, const Writing& writing) const override;
    void Copy(void* to, const void* from) const override;
};
