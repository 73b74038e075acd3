#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/classes/Value.h"

/// Thrown for what no honest peer sends.
class BadMessage : public std::runtime_error {
public:
    using runtime_error::runtime_error;
};

/// Gives the things that calls may name a number that means the same on every peer: the id of a view, or
/// that of a player with a minus; 0 is none.
class References {
public:
    virtual ~References() = default;
    virtual int NumberOf(const Ref<Referable>& thing) const = 0;
    /// None when there is nothing of this number, or no longer.
    virtual Ref<Referable> Find(int number) const = 0;
};

/// Values that travel unread, up to the end of their message.
struct Packed {
    std::string_view bytes;
};

/// Messages and the records in them list their fields once, for writing and reading alike.
template <class T, class Wire>
concept HasFields = requires(Wire& wire, T& it) { std::remove_const_t<T>::Fields(wire, it); };

/// Writes fields one behind the other; small whole numbers take few bytes.
class WireWriter {
public:
    /// Without `references`, values that hold some are refused.
    explicit WireWriter(std::string& bytes, const References* references = nullptr)
        : bytes(bytes), references(references) {}

    template <class... T>
    void operator()(const T&... fields) {
        (Write(fields), ...);
    }

    void Write(bool value) { bytes += value ? '\1' : '\0'; }
    void Write(int value);
    void Write(float value) { WriteRaw(value); }
    void Write(double value) { WriteRaw(value); }
    void Write(const std::string& text);
    void Write(const Packed& values) { bytes += values.bytes; }
    void Write(const Vector3& value) { WriteRaw(value); }
    /// In 7 bytes, exact to a thousandth of a degree. What is no rotation is sent as none.
    void Write(const Quaternion& value);
    void Write(const Value& value);
    void Write(const ValueTable& table);

    template <class T>
        requires std::is_enum_v<T>
    void Write(T value) {
        Write(static_cast<int>(value));
    }
    template <class T>
    void Write(const std::optional<T>& value) {
        Write(value.has_value());
        if (value)
            Write(*value);
    }
    template <class T>
    void Write(const std::vector<T>& list) {
        Write(static_cast<int>(list.size()));
        for (const T& entry : list)
            Write(entry);
    }
    template <class T>
        requires HasFields<const T, WireWriter>
    void Write(const T& record) {
        T::Fields(*this, record);
    }

private:
    template <class T>
    void WriteRaw(const T& value) {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof(value));
    }

    std::string& bytes;
    const References* references;
    /// Of lists and tables within each other.
    int depth = 0;
};

/// Reads what `WireWriter` has written, and trusts none of it: everything that does not fit throws
/// `BadMessage`.
class WireReader {
public:
    explicit WireReader(std::string_view bytes, const References* references = nullptr)
        : rest(bytes), references(references) {}

    template <class... T>
    void operator()(T&... fields) {
        (Read(fields), ...);
    }
    bool IsAtEnd() const { return rest.empty(); }
    /// The next bytes, unread.
    std::string_view Take(int count);

    void Read(bool& value);
    void Read(int& value);
    void Read(float& value) { ReadRaw(value); }
    void Read(double& value) { ReadRaw(value); }
    void Read(std::string& text);
    void Read(Packed& values) { values.bytes = Take(static_cast<int>(rest.size())); }
    void Read(Vector3& value) { ReadRaw(value); }
    void Read(Quaternion& value);
    void Read(Value& value);
    void Read(ValueTable& table);
    /// Checks a value as `Read` does, without keeping it.
    void SkipValue();

    template <class T>
        requires std::is_enum_v<T>
    void Read(T& value) {
        int number = 0;
        Read(number);
        if (NameOf(static_cast<T>(number)).empty())
            throw BadMessage("a choice that does not exist");
        value = static_cast<T>(number);
    }
    template <class T>
    void Read(std::optional<T>& value) {
        bool isGiven = false;
        Read(isGiven);
        if (isGiven)
            Read(value.emplace());
    }
    template <class T>
    void Read(std::vector<T>& list) {
        // Grown entry by entry: the count alone must not claim memory.
        for (int left = ReadCount(); left > 0; --left)
            Read(list.emplace_back());
    }
    template <class T>
        requires HasFields<T, WireReader>
    void Read(T& record) {
        T::Fields(*this, record);
    }

private:
    /// Of entries that take a byte each at the least.
    int ReadCount();
    template <class T>
    void ReadNested(T& content);
    template <class T>
    void ReadRaw(T& value) {
        Take(sizeof(value)).copy(reinterpret_cast<char*>(&value), sizeof(value));
    }

    std::string_view rest;
    const References* references;
    int depth = 0;
};

/// Values as they travel in calls, creation data and states.
std::string PackValues(const ValueList& values, const References* references = nullptr);
ValueList UnpackValues(std::string_view packed, const References* references = nullptr);
/// Throws `BadMessage` where `UnpackValues` would.
void CheckValues(std::string_view packed);
/// How many bytes a table takes in a message.
std::size_t PackedSize(const ValueTable& table);
