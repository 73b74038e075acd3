/*
 * Keeps one note for each map in a saved list of strings, which is read and written as a whole.
 */
#include "game/editor/draft/MapNotes.h"

#include <algorithm>
#include <vector>

#include "game/foundation/settings/Saved.h"

namespace {

/// Each is the map's id and the text, with a blank between them.
std::vector<std::string> ReadAll(const char* key) {
    std::vector<std::string> notes;
    Saved::Read(key, notes);
    return notes;
}

}  // namespace

void MapNotes::Write(const std::string& uid, const std::string& note) const {
    std::vector<std::string> notes = ReadAll(key);
    // The blank keeps "valley" from also matching "valley2". Dropping the old note first means
    // that `Read`, which takes the first match, finds the new one.
    std::erase_if(notes, [&](const std::string& other) { return other.starts_with(uid + " "); });
    notes.push_back(uid + " " + note);
    Saved::Write(key, notes);
}

std::optional<std::string> MapNotes::Read(const std::string& uid) const {
    for (const std::string& note : ReadAll(key))
        if (note.starts_with(uid + " "))
            return note.substr(uid.size() + 1);
    return {};
}
