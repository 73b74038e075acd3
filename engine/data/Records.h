#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/Types.h"

enum class Layout { Compact, Indented };

// The functions for all types, behind the two below.
std::string ToJson(const Type& type, const void* value, Layout layout, const Writing& writing);
std::vector<std::string> FromJson(const Type& type, void* value, std::string_view text,
                                  const std::string& name);

/// A record, or a list of records, as JSON text: every field, in the order in which its class describes them.
template <class T>
std::string ToJson(const T& record, Layout layout = Layout::Compact, const Writing& writing = {}) {
    return ToJson(TypeOf<T>(), &record, layout, writing);
}

/// Reads such a text into a record or a list of records. Fields that the text leaves out stay as they are:
/// give a new record to get its defaults. Fields of a wrong type stay too, and are returned as problems; keys
/// that the class does not have are ignored. A malformed text throws and changes nothing. Messages call it
/// `name`.
template <class T>
[[nodiscard]] std::vector<std::string> FromJson(T& record, std::string_view text, const std::string& name) {
    return FromJson(TypeOf<T>(), &record, text, name);
}
