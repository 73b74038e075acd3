/*
 * Takes the person from an integer property, and otherwise the player's own number.
 */
#include "engine/rooms/Person.h"

int PersonOf(const RoomPlayer& player) {
    const auto person = player.properties.find(PersonProperty);
    const int* first = person == player.properties.end() ? nullptr : std::get_if<int>(&person->second);
    return first ? *first : player.number;
}
