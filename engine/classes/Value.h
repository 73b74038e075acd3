#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/classes/Enumeration.h"
#include "engine/classes/Ref.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

class Value;
using ValueList = std::vector<Value>;
using ValueTable = std::map<std::string, Value>;

/// A value of any kind that travels by name: an argument of a call or message, a constant in content, a
/// property of a room.
class Value : public std::variant<std::monostate, bool, int, float, std::string, Vector2, Vector3, Quaternion,
                                  Colour, Ref<Referable>, ValueList, ValueTable> {
public:
    using variant::variant;
    Value() = default;
    Value(const char* text) : variant(std::string(text)) {}
    template <class T>
        requires std::is_enum_v<T>
    Value(T value) : variant(static_cast<int>(value)) {}
    template <class T>
    Value(const Ref<T>& reference);
    template <class T>
    Value(const std::vector<T>& list) : variant(ValueList(list.begin(), list.end())) {}

    bool IsNone() const { return index() == 0; }
    /// The word that messages use for this kind of value: "text", "list".
    const char* KindName() const;
};

/// How well a value suits a parameter; overloads are chosen by it.
enum class Fit { No, Converted, Exact };

/// Takes a C++ type out of a `Value`. Whole numbers also serve as floats, and texts as enumerations.
template <class T>
struct Argument {
    static std::string Name() { return Value(T()).KindName(); }
    static Fit FitOf(const Value& value) {
        return std::holds_alternative<T>(value) ? Fit::Exact : Fit::No;
    }
    static T From(const Value& value) { return std::get<T>(value); }
};

template <>
struct Argument<Value> {
    static std::string Name() { return "anything"; }
    static Fit FitOf(const Value&) { return Fit::Converted; }
    static const Value& From(const Value& value) { return value; }
};

template <>
struct Argument<float> {
    static std::string Name() { return "float"; }
    static Fit FitOf(const Value& value);
    static float From(const Value& value);
};

template <class T>
    requires std::is_enum_v<T>
struct Argument<T> {
    static std::string Name() { return EnumerationOf<T>().Name(); }
    static Fit FitOf(const Value& value) {
        int known = 0;
        if (const std::string* text = std::get_if<std::string>(&value))
            return EnumerationOf<T>().Find(*text, known) ? Fit::Exact : Fit::No;
        // A number without a name may come from another player, and would be taken for an index.
        const int* number = std::get_if<int>(&value);
        return number && !EnumerationOf<T>().NameOf(*number).empty() ? Fit::Converted : Fit::No;
    }
    static T From(const Value& value) {
        if (const std::string* text = std::get_if<std::string>(&value))
            return ValueOf<T>(*text);
        return static_cast<T>(std::get<int>(value));
    }
};

template <class T>
struct Argument<Ref<T>> {
    static std::string Name() { return TypeName<T>(); }
    static Fit FitOf(const Value& value) {
        if (value.IsNone())
            return Fit::Converted;
        const Ref<Referable>* reference = std::get_if<Ref<Referable>>(&value);
        return reference && (!*reference || From(value)) ? Fit::Exact : Fit::No;
    }
    static Ref<T> From(const Value& value) {
        const Ref<Referable>* reference = std::get_if<Ref<Referable>>(&value);
        return reference ? Ref<T>(dynamic_cast<T*>(reference->Get()), reference->Life()) : Ref<T>();
    }
};

template <class T>
struct Argument<std::vector<T>> {
    static std::string Name() { return "list of " + Argument<T>::Name(); }
    static Fit FitOf(const Value& value) {
        const ValueList* list = std::get_if<ValueList>(&value);
        if (!list)
            return Fit::No;
        Fit worst = Fit::Exact;
        for (const Value& entry : *list)
            worst = std::min(worst, Argument<T>::FitOf(entry));
        return worst;
    }
    static std::vector<T> From(const Value& value) {
        std::vector<T> list;
        for (const Value& entry : std::get<ValueList>(value))
            list.push_back(Argument<T>::From(entry));
        return list;
    }
};

template <class T>
Value::Value(const Ref<T>& reference)
    : variant(Ref<Referable>(dynamic_cast<Referable*>(reference.Get()), reference.Life())) {}
