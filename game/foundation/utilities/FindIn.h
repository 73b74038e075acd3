#pragma once

#include <algorithm>
#include <vector>

/// The first entry of a list whose field has this value, or a null pointer.
template <class Entry, class Owner, class Field, class Value>
auto* FindIn(const std::vector<Entry>& list, Field Owner::*field, const Value& value) {
    const auto found = std::ranges::find(list, value, field);
    return found == list.end() ? nullptr : &*found;
}

template <class Entry, class Value>
bool Contains(const std::vector<Entry>& list, const Value& value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

/// At the end, unless it is there already.
template <class Entry>
void AddOnce(std::vector<Entry>& list, const Entry& entry) {
    if (!Contains(list, entry))
        list.push_back(entry);
}
