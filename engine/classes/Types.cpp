/*
 * Converts values between memory and JSON, one set of functions for each kind of type. Single
 * numbers and the parts of vectors, rotations and colours share the helpers at the top, which
 * spell infinities and NaN as texts and keep floats short. Records and lists hand each member to
 * the type of that member, so nested values recurse, while the one reader carries the place and
 * gathers the problems. JSON of the wrong kind is reported before the value is touched.
 */
#include "engine/classes/Types.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

#include "engine/classes/ClassTable.h"

namespace {

/// A float as the double with the same shortest text, so that 0.1f is written as 0.1.
double Shortest(float value) {
    // Ample room: the shortest text of a float, such as -1.1754944e-38, stays well below 32
    // characters.
    char text[32];
    const auto end = std::to_chars(text, text + sizeof(text), value).ptr;
    // Widening alone would give 0.10000000149011612 for 0.1f. It stands only if the text cannot be
    // read back.
    double result = value;
    std::from_chars(text, end, result);
    return result;
}

// JSON has no numbers for these three.
constexpr const char* Infinite = "Infinity";
constexpr const char* MinusInfinite = "-Infinity";
constexpr const char* NotANumber = "NaN";

// The library dumps numbers that are not finite as null, which would lose them, so they become
// texts that `ReadNumber` knows.
Json WrittenNumber(double value) {
    if (std::isnan(value))
        return NotANumber;
    if (std::isinf(value))
        return value > 0 ? Infinite : MinusInfinite;
    return value;
}

// Leaves `value` alone when it returns false. Callers rely on this, since some pass the final
// target directly.
bool ReadNumber(const Json& json, double& value) {
    if (json.is_number()) {
        value = json.get<double>();
        return true;
    }
    if (json == Infinite)
        value = std::numeric_limits<double>::infinity();
    else if (json == MinusInfinite)
        value = -std::numeric_limits<double>::infinity();
    else if (json == NotANumber)
        value = std::numeric_limits<double>::quiet_NaN();
    else
        return false;
    return true;
}

// Tests the number as a double before converting it, because casting a double that is out of range
// to an integer is undefined.
template <class T>
void ReadWhole(T& value, const Json& json, Reader& reader) {
    // The 0.5 stands for JSON that is not a number. It fails the test below, so text and 2.5 are
    // reported by the same branch.
    const double number = json.is_number() ? json.get<double>() : 0.5;
    if (number != std::floor(number)) {
        reader.ReportKind("a whole number", json);
        return;
    }
    // The bounds themselves are exact doubles for 32 bits; for 64 bits the upper one is just beyond.
    const auto lowest = static_cast<double>(std::numeric_limits<T>::min());
    // For int this is 2147483648, the first number too large, hence the >= below: 2147483647
    // passes and 2147483648 does not.
    const auto beyond = -lowest;
    if (number < lowest || number >= beyond) {
        reader.ReportKind("a number that fits", json);
        return;
    }
    // Integers skip the double, which would round large 64-bit ones: 9007199254740993 would become
    // 9007199254740992. A number written as 3.0 is held as a floating-point one and takes the
    // cast.
    value = json.is_number_integer() ? json.get<T>() : static_cast<T>(number);
}

/// Reads [1, 2, 3] as well as {"x": 1, "y": 2, "z": 3}; parts that an object leaves out stay.
template <std::size_t N>
bool ReadParts(const char (&keys)[N], std::size_t needed, float* const (&parts)[N - 1], const Json& json,
               Reader& reader) {
    // Works on a copy that starts with the old parts. Parts left out keep their value, and a bad
    // entry halfway through changes nothing.
    double numbers[N - 1];
    for (std::size_t i = 0; i < N - 1; ++i)
        numbers[i] = *parts[i];
    // N counts the closing zero of the key text: "rgba" has N = 5 and so four parts, and with 3
    // needed it accepts lists of three or four. An object passes with any number of keys, even
    // none.
    bool good = json.is_object() || (json.is_array() && json.size() >= needed && json.size() <= N - 1);
    for (std::size_t i = 0; good && i < N - 1; ++i) {
        const std::string key(1, keys[i]);
        // Asks before looking up, since [] on a constant object must not be given a key that is
        // missing.
        if (json.is_object() && json.contains(key))
            good = ReadNumber(json[key], numbers[i]);
        else if (json.is_array() && i < json.size())
            good = ReadNumber(json[i], numbers[i]);
    }
    if (!good) {
        // An exact count is named only where one length is allowed. The text built here lives
        // until the call has ended, so its pointer stays good.
        reader.ReportKind(needed == N - 1 ? ("a list of " + std::to_string(needed) + " numbers").c_str()
                                          : "a list of numbers",
                          json);
        return false;
    }
    // Reached only when every entry was read, so the parts change together or not at all.
    for (std::size_t i = 0; i < N - 1; ++i)
        *parts[i] = static_cast<float>(numbers[i]);
    return true;
}

template <std::size_t N>
void WriteParts(const char (&keys)[N], const float (&parts)[N - 1], Json& json) {
    // Uses the object form whatever form was read, and writes every part.
    json = Json::object();
    for (std::size_t i = 0; i < N - 1; ++i)
        json[std::string(1, keys[i])] = WrittenNumber(Shortest(parts[i]));
}

}  // namespace

template <> std::string SimpleType<bool>::Name() const { return "true or false"; }
// Takes only true and false; the numbers 0 and 1 are reported.
template <> void SimpleType<bool>::Read(void* value, const Json& json, Reader& reader) const {
    if (json.is_boolean())
        *static_cast<bool*>(value) = json.get<bool>();
    else
        reader.ReportKind("true or false", json);
}
template <> void SimpleType<bool>::Write(const void* value, Json& json, const Writing&) const {
    json = *static_cast<const bool*>(value);
}

template <> std::string SimpleType<int>::Name() const { return "whole number"; }
template <> void SimpleType<int>::Read(void* value, const Json& json, Reader& reader) const {
    ReadWhole(*static_cast<int*>(value), json, reader);
}
template <> void SimpleType<int>::Write(const void* value, Json& json, const Writing&) const {
    json = *static_cast<const int*>(value);
}

template <> std::string SimpleType<std::int64_t>::Name() const { return "whole number"; }
template <> void SimpleType<std::int64_t>::Read(void* value, const Json& json, Reader& reader) const {
    ReadWhole(*static_cast<std::int64_t*>(value), json, reader);
}
template <> void SimpleType<std::int64_t>::Write(const void* value, Json& json, const Writing&) const {
    json = *static_cast<const std::int64_t*>(value);
}

template <> std::string SimpleType<double>::Name() const { return "number"; }
template <> void SimpleType<double>::Read(void* value, const Json& json, Reader& reader) const {
    // Reads straight into the value, which a failed `ReadNumber` does not touch.
    if (!ReadNumber(json, *static_cast<double*>(value)))
        reader.ReportKind("a number", json);
}
template <> void SimpleType<double>::Write(const void* value, Json& json, const Writing&) const {
    json = WrittenNumber(*static_cast<const double*>(value));
}

template <> std::string SimpleType<float>::Name() const { return "number"; }
// Goes through a double so that 1e39 is reported as too large before the cast. The text "Infinity"
// is not finite, skips that test and is stored as infinity.
template <> void SimpleType<float>::Read(void* value, const Json& json, Reader& reader) const {
    double number = 0;
    if (!ReadNumber(json, number))
        reader.ReportKind("a number", json);
    else if (std::isfinite(number) && std::abs(number) > std::numeric_limits<float>::max())
        reader.ReportKind("a number that fits", json);
    else
        *static_cast<float*>(value) = static_cast<float>(number);
}
template <> void SimpleType<float>::Write(const void* value, Json& json, const Writing&) const {
    json = WrittenNumber(Shortest(*static_cast<const float*>(value)));
}

template <> std::string SimpleType<std::string>::Name() const { return "text"; }
template <> void SimpleType<std::string>::Read(void* value, const Json& json, Reader& reader) const {
    if (json.is_string())
        *static_cast<std::string*>(value) = json.get<std::string>();
    else
        reader.ReportKind("text", json);
}
template <> void SimpleType<std::string>::Write(const void* value, Json& json, const Writing&) const {
    json = *static_cast<const std::string*>(value);
}

template <> std::string SimpleType<Vector2>::Name() const { return "Vector2"; }
template <> void SimpleType<Vector2>::Read(void* value, const Json& json, Reader& reader) const {
    Vector2& vector = *static_cast<Vector2*>(value);
    ReadParts("xy", 2, {&vector.x, &vector.y}, json, reader);
}
template <> void SimpleType<Vector2>::Write(const void* value, Json& json, const Writing&) const {
    const Vector2& vector = *static_cast<const Vector2*>(value);
    WriteParts("xy", {vector.x, vector.y}, json);
}

template <> std::string SimpleType<Vector3>::Name() const { return "Vector3"; }
template <> void SimpleType<Vector3>::Read(void* value, const Json& json, Reader& reader) const {
    Vector3& vector = *static_cast<Vector3*>(value);
    ReadParts("xyz", 3, {&vector.x, &vector.y, &vector.z}, json, reader);
}
template <> void SimpleType<Vector3>::Write(const void* value, Json& json, const Writing&) const {
    const Vector3& vector = *static_cast<const Vector3*>(value);
    WriteParts("xyz", {vector.x, vector.y, vector.z}, json);
}

template <> std::string SimpleType<Quaternion>::Name() const { return "rotation"; }
template <> void SimpleType<Quaternion>::Read(void* value, const Json& json, Reader& reader) const {
    Quaternion& rotation = *static_cast<Quaternion*>(value);
    // Exactly three numbers mean Euler angles. All else goes on to the four parts, so [0, 0, 0, 1]
    // is x, y, z, w, and an object may change single parts.
    if (json.is_array() && json.size() == 3) {
        Vector3 angles;
        // The rotation is computed only from three good angles; after a report the old one stays.
        if (ReadParts("xyz", 3, {&angles.x, &angles.y, &angles.z}, json, reader))
            rotation = Quaternion::Euler(angles);
        return;
    }
    ReadParts("xyzw", 4, {&rotation.x, &rotation.y, &rotation.z, &rotation.w}, json, reader);
}
// Writes the four parts even if the content gave angles, so reading them back needs no conversion.
template <> void SimpleType<Quaternion>::Write(const void* value, Json& json, const Writing&) const {
    const Quaternion& rotation = *static_cast<const Quaternion*>(value);
    WriteParts("xyzw", {rotation.x, rotation.y, rotation.z, rotation.w}, json);
}

template <> std::string SimpleType<Colour>::Name() const { return "colour"; }
template <> void SimpleType<Colour>::Read(void* value, const Json& json, Reader& reader) const {
    Colour& colour = *static_cast<Colour*>(value);
    // Three parts are enough: [1, 0, 0] sets red, green and blue and keeps the old alpha.
    ReadParts("rgba", 3, {&colour.r, &colour.g, &colour.b, &colour.a}, json, reader);
}
template <> void SimpleType<Colour>::Write(const void* value, Json& json, const Writing&) const {
    const Colour& colour = *static_cast<const Colour*>(value);
    WriteParts("rgba", {colour.r, colour.g, colour.b, colour.a}, json);
}

void EnumerationType::Read(void* value, const Json& json, Reader& reader) const {
    int number = 0;
    if (json.is_number_integer()) {
        TypeOf<int>().Read(&number, json, reader);
    } else if (!json.is_string()) {
        reader.ReportKind(("a name of " + Name()).c_str(), json);
        return;
    } else if (!enumeration.Find(json.get<std::string>(), number)) {
        reader.Report(Name() + " has no value " + json.get<std::string>());
        // A text that names no value does not keep the old one, unlike JSON of the wrong kind: the
        // first value of the enumeration takes its place.
        number = enumeration.First();
    }
    // Copies the low bytes of the int: 3 is 03 00 00 00 in memory, and a one-byte enumeration
    // takes the 03. This needs a little-endian machine and an enumeration no wider than int.
    std::memcpy(value, &number, size);
}

void EnumerationType::Write(const void* value, Json& json, const Writing& writing) const {
    // Starts at zero because a narrow enumeration fills only some of the bytes.
    int number = 0;
    std::memcpy(&number, value, size);
    // A number without a name is written as a number even where names are wanted, so it is not
    // lost.
    const std::string_view name = enumeration.NameOf(number);
    if (writing.enumerationNames && !name.empty())
        json = name;
    else
        json = number;
}

void EnumerationType::Copy(void* to, const void* from) const {
    std::memcpy(to, from, size);
}

std::string RecordType::Name() const {
    return table().Name();
}

void RecordType::Read(void* value, const Json& json, Reader& reader) const {
    if (!json.is_object()) {
        reader.ReportKind(("an object with the fields of " + Name()).c_str(), json);
        return;
    }
    // Walks the keys of the text and not the fields, so fields that the text leaves out keep their
    // values.
    for (const auto& [key, part] : json.items())
        table().ReadField(value, key, part, reader);
}

void RecordType::Write(const void* value, Json& json, const Writing& writing) const {
    // Set first, so that a record without fields becomes {} and not null.
    json = Json::object();
    // The lookup adds each key as null and the field's type fills it in place. Keys come out in
    // the order of the fields.
    for (const Field& field : table().Fields())
        field.type->Write(field.In(value), json[field.name], writing);
}

void RecordType::Copy(void* to, const void* from) const {
    table().CopyFields(to, from);
}

void ListType::Read(void* value, const Json& json, Reader& reader) const {
    // Null reads as an empty list: its size is 0, so the list is cleared and the loop does not
    // run.
    if (!json.is_array() && !json.is_null()) {
        reader.ReportKind(("a " + Name()).c_str(), json);
        return;
    }
    // Discards the old entries, so an entry that is reported below holds its default and not what
    // stood there before.
    Resize(value, json.size());
    for (std::size_t i = 0; i < json.size(); ++i) {
        // Messages count entries from 1. The step ends with each round, before the next entry adds
        // its own.
        const Reader::Inside inside(reader, "entry " + std::to_string(i + 1));
        Element().Read(At(value, i), json[i], reader);
    }
}

void ListType::Write(const void* value, Json& json, const Writing& writing) const {
    json = Json::array();
    // The cast only lets `At` serve both reading and writing; nothing changes the list here. The
    // new JSON entry stays in place while it is filled, since the array grows only between rounds.
    for (std::size_t i = 0; i < Size(value); ++i)
        Element().Write(At(const_cast<void*>(value), i), json.emplace_back(), writing);
}

void ListType::Copy(void* to, const void* from) const {
    // Resizing clears the target, which would empty the source as well if both were the same list.
    if (to == from)
        return;
    Resize(to, Size(from));
    // Goes through the entry type instead of assigning the whole vector, so that references in the
    // entries can follow a tree that is being copied.
    for (std::size_t i = 0; i < Size(from); ++i)
        Element().Copy(At(to, i), At(const_cast<void*>(from), i));
}

// Null keeps the entry's place in the enclosing list or record, so later list entries do not move
// up.
void ReferenceType::Write(const void*, Json& json, const Writing&) const {
    json = nullptr;
}
