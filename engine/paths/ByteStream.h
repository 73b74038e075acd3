/*
 * Turns plain values into raw bytes and back. The bytes don't say what they hold, so the reader
 * has to take the same types in the same order. Values are stored as they lie in memory, so
 * changing the members of a stored struct changes the format.
 */
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

static_assert(std::endian::native == std::endian::little, "files keep numbers in this order");

/// Puts plain values and lists of them one after another.
class ByteWriter {
public:
    template <class T>
    void Put(const T& value) {
        static_assert(std::is_trivially_copyable_v<T>);
        bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
    }
    template <class List>
    void PutList(const List& list) {
        static_assert(std::is_trivially_copyable_v<typename List::value_type>);
        // The count goes first, in 32 bits: three floats take 4 + 12 bytes.
        Put(static_cast<std::uint32_t>(list.size()));
        bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(list[0]));
    }
    const std::string& Bytes() const { return bytes; }

private:
    std::string bytes;
};

/// Takes them out in the same order; throws where the bytes end too early.
class ByteReader {
public:
    // Keeps only a view, so the bytes have to outlive the reader.
    explicit ByteReader(std::string_view bytes) : rest(bytes) {}

    template <class T>
    void Take(T& value) {
        static_assert(std::is_trivially_copyable_v<T>);
        std::memcpy(&value, TakeBytes(sizeof(T)), sizeof(T));
    }
    template <class List>
    void TakeList(List& list) {
        std::uint32_t size = 0;
        Take(size);
        // Taken before the resize, so that a count beyond the remaining bytes throws and leaves
        // the list as it was.
        const char* start = TakeBytes(size * sizeof(list[0]));
        list.resize(size);
        if (size > 0)
            std::memcpy(list.data(), start, size * sizeof(list[0]));
    }
    bool IsAtEnd() const { return rest.empty(); }

private:
    const char* TakeBytes(std::size_t count) {
        if (count > rest.size())
            throw std::runtime_error("it ends too early");
        const char* start = rest.data();
        rest.remove_prefix(count);
        return start;
    }

    std::string_view rest;
};
