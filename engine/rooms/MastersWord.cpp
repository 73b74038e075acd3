/*
 * Splits a table of changes by the list of names in the room's properties: matching entries move
 * to the returned table, the others stay. Without such a list nothing is taken.
 */
#include "engine/rooms/MastersWord.h"

#include <algorithm>
#include <cctype>
#include <string>

namespace {

// Each run of digits becomes one "#": "Bot12Score" gives "Bot#Score".
std::string WithoutNumbers(const std::string& name) {
    std::string kind;
    for (const char letter : name)
        if (!std::isdigit(static_cast<unsigned char>(letter)))
            kind += letter;
        else if (!kind.ends_with('#'))
            kind += '#';
    return kind;
}

}  // namespace

ValueTable TakeMastersWord(ValueTable& changes, const ValueTable& room) {
    constexpr std::ptrdiff_t MostNames = 64;
    const auto found = room.find(MastersWord);
    const ValueList* names = found == room.end() ? nullptr : std::get_if<ValueList>(&found->second);
    const auto end =
        names ? names->begin() + std::min(MostNames, std::ssize(*names)) : ValueList::const_iterator();
    ValueTable taken;
    std::erase_if(changes, [&](const auto& change) {
        // The changed name is compared without its digits, so a listed name that contains a digit
        // matches nothing.
        const bool isMasters =
            names && (change.first == MastersWord ||
                      std::find(names->begin(), end, Value(WithoutNumbers(change.first))) != end);
        if (isMasters)
            taken.insert(change);
        return isMasters;
    });
    return taken;
}
