#pragma once

#include <cstddef>
#include <string>

#include "engine/classes/Json.h"

class Reader;

/// How a value is written as JSON.
struct Writing {
    /// Enumerations by name; otherwise as numbers.
    bool enumerationNames = false;
};

/// What the engine can do with the values of one C++ type, of which it knows only the address.
class Type {
public:
    virtual ~Type() = default;

    /// As messages call it: "text", "list of Wave".
    virtual std::string Name() const = 0;
    /// Takes a value from JSON. One that does not fit is reported, and the old value stays.
    virtual void Read(void* value, const Json& json, Reader& reader) const = 0;
    virtual void Write(const void* value, Json& json, const Writing& writing) const = 0;
    /// Copies the value; references into a tree that is being copied then point into the copy.
    virtual void Copy(void* to, const void* from) const = 0;
};

/// The type that describes a C++ type; specialised in Types.h and beside the types themselves.
template <class T>
struct TypeFor;

template <class T>
const Type& TypeOf() {
    static const TypeFor<T> type;
    return type;
}
