#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/classes/Type.h"
#include "engine/classes/Value.h"

/// Who may send a remote call: anyone in the room, the owner of the object, or the room's master, who also
/// counts as the owner of what anybody may take.
enum class From { Anyone, Owner, Master };

/// Which buffered calls of a method later joiners get: all, or for each object only the latest.
enum class Kept { All, Latest };

/// A method pointer as comparable bytes, so that listeners and delayed calls can be found again.
struct MethodKey {
    std::array<std::byte, 2 * sizeof(void*)> bytes{};

    bool operator==(const MethodKey&) const = default;

    template <class M>
    requires std::is_member_function_pointer_v<M>
    static MethodKey Of(M method) {
        static_assert(sizeof(M) == sizeof(bytes));
        MethodKey key;
        std::memcpy(key.bytes.data(), &method, sizeof(method));
        return key;
    }
    template <class M>
    M As() const {
        M method;
        std::memcpy(&method, bytes.data(), sizeof(method));
        return method;
    }
};

/// A value of an object that content can set and copies take along.
struct Field {
    std::string name;
    const Type* type;
    std::ptrdiff_t offset;

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

/// A method that can be called by name: from content, messages, animations and other peers.
struct Method {
    std::string name;
    /// "int, text", for messages.
    std::string parameters;
    MethodKey key;
    /// Set for remote calls only.
    std::optional<From> remote;
    /// The class that declares it may start behind the object's own address.
    std::ptrdiff_t offset = 0;
    Fit (*fit)(std::span<const Value>);
    Value (*thunk)(const MethodKey&, void* object, std::span<const Value>);
    Kept kept = Kept::All;

    Value Call(void* object, std::span<const Value> arguments) const {
        return thunk(key, static_cast<char*>(object) + offset, arguments);
    }
};

/// All that the engine knows about one class: its fields, methods, events and remote calls by name, with
/// those of its base classes. Built once, by the class's `Describe`.
class ClassTable {
public:
    const std::string& Name() const { return name; }
    /// Counts the classes of the program; an index for whoever keeps something a class.
    int Number() const { return number; }

    /// In the order in which they were described, those of base classes first.
    const std::vector<Field>& Fields() const { return fields; }
    const Field* FindField(std::string_view name) const;
    const std::vector<Method>& Methods() const { return methods; }
    /// The overload that fits the arguments best; none when no method of this name takes them.
    const Method* FindMethod(std::string_view name, std::span<const Value> arguments) const;
    /// The method behind a pointer to it, if it was described.
    const Method* FindMethod(const MethodKey& key) const;
    bool HasMethod(std::string_view name) const;

    /// Sets the field of this name; what is wrong with name or value is reported.
    void ReadField(void* object, const std::string& name, const Json& json, Reader& reader) const;
    /// Copies all fields between two objects of this class.
    void CopyFields(void* to, const void* from) const;

    /// Makes an object; none for classes that others only build upon.
    Referable* (*Make)() = nullptr;
    /// Which hooks the class has, as the objects' part of the engine numbers them.
    unsigned Hooks() const { return hooks; }
    bool RunsWhilePaused() const { return runsWhilePaused; }
    /// Hooks run in the order of this number: above that of every class it is to run after.
    int Rank() const;

private:
    template <class T>
    friend class ClassOf;

    explicit ClassTable(std::string name);
    void AddField(Field field);
    void AddMethod(Method method);
    void Inherit(const ClassTable& base, std::ptrdiff_t offset);

    std::string name;
    int number;
    std::vector<Field> fields;
    std::vector<Method> methods;
    std::unordered_multimap<std::string_view, std::size_t> methodsByName;
    unsigned hooks = 0;
    bool runsWhilePaused = false;
    std::vector<const ClassTable& (*)()> runsAfter;
    /// The classes that build upon this one.
    mutable std::vector<const ClassTable*> heirs;
    mutable int rank = -1;
};
