/*
 * Picks, at compile time, the object that reads, writes and copies a given C++ type. `TypeOf`
 * creates the matching `TypeFor`, found by the exact type, by its being an enumeration or by its
 * having a `Describe`. Values travel as bare addresses that the overrides cast back, so a caller
 * must pair each address with the right type. The shared work on lists reaches the vector through
 * a few small overrides and finds the entry type through `TypeOf` again, which is how nested lists
 * work.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/classes/Enumeration.h"
#include "engine/classes/Reader.h"
#include "engine/classes/Ref.h"
#include "engine/classes/Type.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

class ClassTable;
template <class T>
class ClassOf;
template <class T>
const ClassTable& TableOf();

/// A type that is read and written as one piece; the functions are in Types.cpp.
template <class T>
struct SimpleType : Type {
    // A new simple type needs its own specialisation of these three; only copying is shared.
    std::string Name() const override;
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Write(const void* value, Json& json, const Writing& writing) const override;
    void Copy(void* to, const void* from) const override {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }
};

template <> struct TypeFor<bool> : SimpleType<bool> {};
template <> struct TypeFor<int> : SimpleType<int> {};
template <> struct TypeFor<std::int64_t> : SimpleType<std::int64_t> {};
template <> struct TypeFor<float> : SimpleType<float> {};
template <> struct TypeFor<double> : SimpleType<double> {};
template <> struct TypeFor<std::string> : SimpleType<std::string> {};
template <> struct TypeFor<Vector2> : SimpleType<Vector2> {};
template <> struct TypeFor<Vector3> : SimpleType<Vector3> {};
/// Content may also give its three Euler angles.
template <> struct TypeFor<Quaternion> : SimpleType<Quaternion> {};
template <> struct TypeFor<Colour> : SimpleType<Colour> {};

// Handles an enumeration by its table of names and its size, so one set of functions serves them
// all.
class EnumerationType : public Type {
public:
    EnumerationType(const Enumeration& enumeration, std::size_t size) : enumeration(enumeration), size(size) {}

    std::string Name() const override { return enumeration.Name(); }
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Write(const void* value, Json& json, const Writing& writing) const override;
    void Copy(void* to, const void* from) const override;

private:
    // Held by reference, so the table must outlive this object, which `TypeOf` keeps in a static.
    const Enumeration& enumeration;
    std::size_t size;
};

template <class T>
    requires std::is_enum_v<T>
struct TypeFor<T> : EnumerationType {
    // The size guards the neighbours in memory: an enumeration based on std::uint8_t takes one
    // byte, and copying a whole int would overwrite the three after it.
    TypeFor() : EnumerationType(EnumerationOf<T>(), sizeof(T)) {}
};

/// A struct with a class table of its own: an object whose keys are its fields.
class RecordType : public Type {
public:
    /// The table comes late, since a record may hold a list of its own kind.
    explicit RecordType(const ClassTable& (*table)()) : table(table) {}

    std::string Name() const override;
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Write(const void* value, Json& json, const Writing& writing) const override;
    void Copy(void* to, const void* from) const override;

private:
    // Called anew at each use and never in the constructor.
    const ClassTable& (*table)();
};

// Matches a type with a static `Describe` that accepts its `ClassOf`. A type that fits none of the
// specialisations does not compile with `TypeOf`.
template <class T>
    requires requires(ClassOf<T>& it) { T::Describe(it); }
struct TypeFor<T> : RecordType {
    TypeFor() : RecordType(&TableOf<T>) {}
};

// Reads, writes and copies a list knowing only its size, the addresses of its entries and their
// type.
class ListType : public Type {
public:
    std::string Name() const override { return "list of " + Element().Name(); }
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Write(const void* value, Json& json, const Writing& writing) const override;
    void Copy(void* to, const void* from) const override;

protected:
    virtual const Type& Element() const = 0;
    virtual std::size_t Size(const void* list) const = 0;
    // Must leave only fresh entries, not keep old ones.
    virtual void Resize(void* list, std::size_t size) const = 0;
    // The address holds until the next `Resize`, which may move the entries.
    virtual void* At(void* list, std::size_t index) const = 0;
};

template <class T>
struct TypeFor<std::vector<T>> : ListType {
    static_assert(!std::is_same_v<T, bool>, "a list of bool has no addresses; use a list of int");

    const Type& Element() const override { return TypeOf<T>(); }
    std::size_t Size(const void* list) const override {
        return static_cast<const std::vector<T>*>(list)->size();
    }
    void Resize(void* list, std::size_t size) const override {
        // Without clearing, resize would keep old entries: [5, 6] resized to 3 would give [5, 6,
        // 0] instead of [0, 0, 0].
        static_cast<std::vector<T>*>(list)->clear();
        static_cast<std::vector<T>*>(list)->resize(size);
    }
    void* At(void* list, std::size_t index) const override {
        return &(*static_cast<std::vector<T>*>(list))[index];
    }
};

/// References are resolved by whoever reads, and belong to the running game: they are never written.
class ReferenceType : public Type {
public:
    void Write(const void* value, Json& json, const Writing& writing) const override;
};

template <class T>
struct TypeFor<Ref<T>> : ReferenceType {
    std::string Name() const override { return "reference to " + TypeName<T>(); }
    void Read(void* value, const Json& json, Reader& reader) const override {
        // The test lets `Find` judge a thing without knowing T. It captures nothing, so it
        // converts to a plain function pointer.
        const Reader::Wanted wanted{TypeName<T>(),
                                    [](Referable& thing) { return dynamic_cast<T*>(&thing) != nullptr; }};
        // When nothing is found, target and life are both null and the stored reference becomes
        // empty.
        const Ref<Referable> found = reader.Find(json, wanted);
        *static_cast<Ref<T>*>(value) = Ref<T>(dynamic_cast<T*>(found.Get()), found.Life());
    }
    void Copy(void* to, const void* from) const override {
        // Assigns first and redirects afterwards. A target with no copy noted in its life mark,
        // such as one outside the copied tree, is kept.
        Ref<T>& copy = *static_cast<Ref<T>*>(to) = *static_cast<const Ref<T>*>(from);
        FollowCopyOf(copy);
    }
};
