/*
 * Keeps the packed size of each entry and their sum, so that a change costs only the packing of
 * the entries it names. After works out the new sum without keeping it; Apply makes the change.
 */
#include "engine/rooms/TableSize.h"

#include "engine/rooms/Wire.h"

namespace {

std::size_t SizeOfEntry(const std::string& name, const Value& value) {
    std::string packed;
    if (!value.IsNone())
        WireWriter{packed}(name, value);
    return packed.size();
}

}  // namespace

// If an entry of 12 bytes in a total of 30 becomes one of 8, this gives 30 + 8 - 12 = 26.
std::size_t TableSize::After(const ValueTable& changes) const {
    std::size_t size = total;
    for (const auto& [name, value] : changes)
        size = size + SizeOfEntry(name, value) - Of(name);
    return size;
}

void TableSize::Apply(const ValueTable& changes) {
    for (const auto& [name, value] : changes) {
        total -= Of(name);
        if (value.IsNone())
            entries.erase(name);
        else
            total += entries[name] = SizeOfEntry(name, value);
    }
}

void TableSize::Forget(const ValueTable& names) {
    for (const auto& [name, value] : names) {
        total -= Of(name);
        entries.erase(name);
    }
}

std::size_t TableSize::Of(const std::string& name) const {
    const auto entry = entries.find(name);
    return entry == entries.end() ? 0 : entry->second;
}
