/*
 * Turns values into bytes and back: a value is a byte for its kind, then its content, and texts,
 * lists and tables have their count in front. Reader and writer must agree byte for byte, so a
 * change to a `Write` needs the same change in its `Read` and in `SkipValue`, which checks without
 * building a value. The reader's view of the message shrinks from the front with each `Take`,
 * which also catches running past the end. The free functions below wrap this for values strung
 * together.
 */
#include "engine/rooms/Wire.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

// Floats and vectors are copied as they lie in memory, and a rotation sends the lowest 7 of its 8
// bytes.
static_assert(std::endian::native == std::endian::little, "Numbers travel with their lowest byte first");

namespace {

/// Fixed, since peers of other builds read it.
enum class Kind : char {
    // Sent as its place in this list: Int is 3, Table is 12. A kind put in between would shift
    // those behind it; a new one belongs at the end.
    None,
    False,
    True,
    Int,
    Float,
    Text,
    Vector2,
    Vector3,
    Rotation,
    Colour,
    Reference,
    List,
    Table
};

constexpr int DeepestNesting = 8;

// A rotation travels as its three smaller parts, which lie within ±√½, in 18 bits each, and the place of
// the largest, which follows from them.
constexpr int PartBits = 18;
// Stretches ±√½ to ±131071, the most that 18 bits with a sign can hold; 0.5 becomes 92681.
constexpr float PartScale = ((1 << (PartBits - 1)) - 1) * 1.41421356f;
constexpr int RotationSize = 7;

// Points into `rotation`, which must outlive the result. This order also numbers the largest part
// in the message, from x as 0 to w as 3.
std::array<float*, 4> PartsOf(Quaternion& rotation) {
    return {&rotation.x, &rotation.y, &rotation.z, &rotation.w};
}

}  // namespace

// Sends seven bits a byte, the lowest first, with the top bit set while more follow. So -3 becomes
// 5 in one byte, and 100 becomes 200 in two, 0xC8 and 0x01.
void WireWriter::Write(int value) {
    // The sign goes into the lowest bit, so that small negative numbers are short too.
    std::uint32_t left = (static_cast<std::uint32_t>(value) << 1) ^ static_cast<std::uint32_t>(value >> 31);
    for (; left >= 0x80; left >>= 7)
        bytes += static_cast<char>(left | 0x80);
    bytes += static_cast<char>(left);
}

void WireWriter::Write(const std::string& text) {
    Write(static_cast<int>(text.size()));
    bytes += text;
}

void WireWriter::Write(const Quaternion& value) {
    Quaternion rotation = value;
    const float size = std::sqrt(Dot(value, value));
    if (size > 0 && std::isfinite(size))
        rotation = {value.x / size, value.y / size, value.z / size, value.w / size};
    else
        rotation = Quaternion::Identity;
    const auto parts = PartsOf(rotation);
    const auto largest =
        std::ranges::max_element(parts, {}, [](const float* part) { return std::abs(*part); });
    // A rotation and its negative are the same turn. Flipping all signs when needed makes the
    // largest part positive, so the reader can take the positive root.
    const float sign = **largest < 0 ? -1.0f : 1.0f;
    auto packed = static_cast<std::uint64_t>(largest - parts.begin());
    for (auto part = parts.begin(); part != parts.end(); ++part) {
        if (part == largest)
            continue;
        const auto scaled = static_cast<std::int64_t>(std::round(**part * sign * PartScale));
        // The mask keeps the lower 18 bits of a negative number. With the place on top, 2 + 3 × 18
        // = 56 bits fill the 7 bytes exactly.
        packed = (packed << PartBits) | (static_cast<std::uint64_t>(scaled) & ((1 << PartBits) - 1));
    }
    bytes.append(reinterpret_cast<const char*>(&packed), RotationSize);
}

void WireWriter::Write(const Value& value) {
    const auto kind = [this](Kind kind) { bytes += static_cast<char>(kind); };
    const auto write = [&]<class T>(const T& content) {
        if constexpr (std::is_same_v<T, std::monostate>) {
            kind(Kind::None);
        } else if constexpr (std::is_same_v<T, bool>) {
            kind(content ? Kind::True : Kind::False);
        } else if constexpr (std::is_same_v<T, Ref<Referable>>) {
            if (!references)
                throw std::invalid_argument("Properties cannot hold references to objects or players");
            kind(Kind::Reference);
            Write(references->NumberOf(content));
        } else if constexpr (std::is_same_v<T, Vector2> || std::is_same_v<T, Colour>) {
            kind(std::is_same_v<T, Colour> ? Kind::Colour : Kind::Vector2);
            WriteRaw(content);
        } else {
            constexpr Kind Own = std::is_same_v<T, int>           ? Kind::Int
                                 : std::is_same_v<T, float>       ? Kind::Float
                                 : std::is_same_v<T, std::string> ? Kind::Text
                                 : std::is_same_v<T, Vector3>     ? Kind::Vector3
                                 : std::is_same_v<T, Quaternion>  ? Kind::Rotation
                                 : std::is_same_v<T, ValueList>   ? Kind::List
                                                                  : Kind::Table;
            kind(Own);
            constexpr bool IsNested = Own == Kind::List || Own == Kind::Table;
            // Only lists and tables inside a `Value` count as a level: a table written directly by
            // the `Write` below starts at none, and so it does in the reader.
            if (IsNested && ++depth > DeepestNesting)
                throw std::invalid_argument("Lists are nested too deeply to be sent");
            Write(content);
            depth -= IsNested;
        }
    };
    std::visit(write, static_cast<const Value::variant&>(value));
}

void WireWriter::Write(const ValueTable& table) {
    Write(static_cast<int>(table.size()));
    for (const auto& [name, value] : table) {
        Write(name);
        Write(value);
    }
}

// A negative count has to be caught first, as its cast would be a huge number. The result points
// into the message and lasts no longer than its bytes.
std::string_view WireReader::Take(int count) {
    if (count < 0 || static_cast<std::size_t>(count) > rest.size())
        throw BadMessage("a message that ends too soon");
    const std::string_view taken = rest.substr(0, static_cast<std::size_t>(count));
    rest.remove_prefix(taken.size());
    return taken;
}

void WireReader::Read(bool& value) {
    const char byte = Take(1)[0];
    if (byte != 0 && byte != 1)
        throw BadMessage("a switch that is neither on nor off");
    value = byte == 1;
}

// Undoes the writer's coding: 5 is halved to 2, and its odd bit flips all bits, which gives -3.
void WireReader::Read(int& value) {
    std::uint64_t read = 0;
    for (int shift = 0;; shift += 7) {
        const auto byte = static_cast<unsigned char>(Take(1)[0]);
        read |= static_cast<std::uint64_t>(byte & 0x7F) << shift;
        if (!(byte & 0x80))
            break;
        // A fifth byte is the last that 32 bits can need. It brings bits up to the 35th, hence the
        // wider sum and the check below.
        if (shift == 28)
            throw BadMessage("a number that never ends");
    }
    if (read > UINT32_MAX)
        throw BadMessage("a number that is too large");
    value = static_cast<int>(static_cast<std::uint32_t>(read >> 1) ^ -static_cast<std::uint32_t>(read & 1));
}

void WireReader::Read(std::string& text) {
    text = Take(ReadCount());
}

int WireReader::ReadCount() {
    int count = 0;
    Read(count);
    if (count < 0 || static_cast<std::size_t>(count) > rest.size())
        throw BadMessage("a count that the message cannot hold");
    return count;
}

void WireReader::Read(Quaternion& value) {
    std::uint64_t packed = 0;
    Take(RotationSize).copy(reinterpret_cast<char*>(&packed), RotationSize);
    const auto parts = PartsOf(value);
    // Only 56 bits were copied in, so the place is always between 0 and 3. It has to be read
    // before the loop shifts `packed`.
    const std::size_t largest = packed >> (3 * PartBits);
    // The squares of a rotation's parts add up to 1; what the three leave is the square of the
    // largest, at least 0.25 before rounding.
    float rest = 1;
    // Backwards, since the part written last lies in the lowest bits.
    for (std::size_t part = 4; part-- > 0;) {
        if (part == largest)
            continue;
        // Up to the top and down again, which brings the sign along.
        const auto scaled = static_cast<std::int64_t>(packed << (64 - PartBits)) >> (64 - PartBits);
        packed >>= PartBits;
        *parts[part] = static_cast<float>(scaled) / PartScale;
        rest -= *parts[part] * *parts[part];
    }
    // Below the smallest that the largest part can be, the others were not written by `Write`.
    if (rest < 0.2f)
        throw BadMessage("a rotation that is none");
    *parts[largest] = std::sqrt(rest);
}

void WireReader::Read(Value& value) {
    switch (static_cast<Kind>(Take(1)[0])) {
        case Kind::None:
            value = {};
            return;
        case Kind::False:
            value = false;
            return;
        case Kind::True:
            value = true;
            return;
        case Kind::Int:
            Read(value.emplace<int>());
            return;
        case Kind::Float:
            Read(value.emplace<float>());
            return;
        case Kind::Text:
            Read(value.emplace<std::string>());
            return;
        case Kind::Vector2:
            ReadRaw(value.emplace<Vector2>());
            return;
        case Kind::Vector3:
            Read(value.emplace<Vector3>());
            return;
        case Kind::Rotation:
            Read(value.emplace<Quaternion>());
            return;
        case Kind::Colour:
            ReadRaw(value.emplace<Colour>());
            return;
        case Kind::List:
            ReadNested(value.emplace<ValueList>());
            return;
        case Kind::Table:
            ReadNested(value.emplace<ValueTable>());
            return;
        case Kind::Reference:
            int number = 0;
            Read(number);
            // The number is read in any case, so that the next value starts in the right place.
            // Without `references` the value becomes empty, where the writer would throw.
            value = references ? Value(references->Find(number)) : Value();
            return;
    }
    throw BadMessage("a value of an unknown kind");
}

// Two bytes suffice to open one more list, so without the limit a message could use up the stack.
template <class T>
void WireReader::ReadNested(T& content) {
    if (++depth > DeepestNesting)
        throw BadMessage("lists nested too deeply");
    Read(content);
    --depth;
}

void WireReader::Read(ValueTable& table) {
    std::string name;
    for (int left = ReadCount(); left > 0; --left) {
        Read(name);
        Read(table[name]);
    }
}

void WireReader::SkipValue() {
    int number = 0;
    switch (const auto kind = static_cast<Kind>(Take(1)[0])) {
        case Kind::None:
        case Kind::False:
        case Kind::True:
            return;
        case Kind::Int:
        case Kind::Reference:
            Read(number);
            return;
        case Kind::Float:
            Take(sizeof(float));
            return;
        case Kind::Text:
            Take(ReadCount());
            return;
        case Kind::Vector2:
            Take(sizeof(Vector2));
            return;
        case Kind::Vector3:
            Take(sizeof(Vector3));
            return;
        case Kind::Rotation: {
            // Has to be worked out, not just passed over: `Read` refuses some rotations, and this
            // must refuse the same ones.
            Quaternion rotation;
            Read(rotation);
            return;
        }
        case Kind::Colour:
            Take(sizeof(Colour));
            return;
        case Kind::List:
        case Kind::Table:
            if (++depth > DeepestNesting)
                throw BadMessage("lists nested too deeply");
            for (int left = ReadCount(); left > 0; --left) {
                if (kind == Kind::Table)
                    Take(ReadCount());
                SkipValue();
            }
            --depth;
            return;
    }
    throw BadMessage("a value of an unknown kind");
}

// No count goes in front, so the reader must be told where the values end. The values 1 and true
// become the bytes 3, 2, 2; no values become no bytes.
std::string PackValues(const ValueList& values, const References* references) {
    std::string packed;
    WireWriter wire(packed, references);
    for (const Value& value : values)
        wire.Write(value);
    return packed;
}

ValueList UnpackValues(std::string_view packed, const References* references) {
    ValueList values;
    for (WireReader wire(packed, references); !wire.IsAtEnd();)
        wire.Read(values.emplace_back());
    return values;
}

void CheckValues(std::string_view packed) {
    for (WireReader wire(packed); !wire.IsAtEnd();)
        wire.SkipValue();
}

// Measures by really writing, so it throws `std::invalid_argument` for references and too deep
// nesting. An empty table takes 1 byte, its count.
std::size_t PackedSize(const ValueTable& table) {
    std::string packed;
    WireWriter(packed).Write(table);
    return packed.size();
}
