#pragma once

#include <algorithm>
#include <vector>

/// The first entry of a list whose field has this value, or a null pointer.
template <class Entry, class Field, class Value>
auto* FindIn(const std::vector<Entry>& list, Field Entry::* field, const Value& value) {
    const auto found = std::ranges::find(list, value, field);
    return found == list.end() ? nullptr : &*found;
}
