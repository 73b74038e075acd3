/*
 * Remembers which maps were made here and in which order. `Known` reads the marks from the folders
 * when first asked, and from then on the functions share that one list for as long as the game
 * lives. Numbers in memory and marks on the disk can differ for a while: a map counts as soon as
 * it has a number, even if its mark could not be written.
 */
#include "game/world/map/OwnMaps.h"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/Game.h"
#include "engine/PerGame.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/log/Log.h"
#include "engine/text/NumberText.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/world/map/MapFolder.h"

namespace {

/// By their ids, with a number that grows from one to the next.
using Numbers = std::map<std::string, int>;

// Without a value until the folders have been read; an empty list means that they were read and
// none was found.
PerGame<std::optional<Numbers>> known;

// One more than the highest, so gaps stay: after 2 and 5 comes 6, and the first of all gets 1.
int NumberAfter(const Numbers& numbers) {
    int last = 0;
    for (const auto& [uid, number] : numbers)
        last = std::max(last, number);
    return last + 1;
}

void Mark(const std::string& uid, int number) {
    Game::Current()->files.Write(uid + "/" + OwnMapMark, std::to_string(number));
}

bool TryToMark(const std::string& uid, int number) {
    try {
        Mark(uid, number);
        return true;
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return false;
    }
}

/// Once the preferences had the list.
void TakeOverList(Numbers& numbers) {
    constexpr const char* Key = "OwnMaps";
    if (!Saved::Has(Key))
        return;
    std::vector<std::string> listed;
    Saved::Read(Key, listed);
    bool areMarked = true;
    for (const std::string& uid : listed)
        if (IsMapId(uid) && !numbers.contains(uid) && Game::Current()->files.Exists(uid)) {
            // Looks at the list as it has grown so far, so the maps keep the order in which they
            // were listed.
            const int number = NumberAfter(numbers);
            numbers[uid] = number;
            // The call stands before `&&`, so one failure doesn't keep the rest from being marked.
            areMarked = TryToMark(uid, number) && areMarked;
        }
    // On a full disk they count all the same, and are marked another time.
    if (areMarked)
        Game::Current()->preferences.Delete(Key);
}

Numbers FindAll() {
    const DataFolder& files = Game::Current()->files;
    Numbers numbers;
    try {
        // A mark without a readable number still counts, as 0, and so comes before the numbered
        // ones.
        for (const std::string& uid : files.List())
            if (const std::string mark = uid + "/" + OwnMapMark; IsMapId(uid) && files.Exists(mark))
                numbers[uid] = ReadInt(files.Read(mark)).value_or(0);
        TakeOverList(numbers);
    } catch (const std::exception& error) {
        // What was found until then is kept, and `Known` doesn't search again in this game.
        LogWarning(error.what());
    }
    return numbers;
}

Numbers& Known() {
    if (!*known)
        *known = FindAll();
    return **known;
}

}  // namespace

std::vector<std::string> OwnMaps() {
    std::vector<std::string> uids;
    // One that could not be saved yet is none.
    for (const auto& [uid, number] : Known())
        if (Game::Current()->files.Exists(uid))
            uids.push_back(uid);
    // Maps with equal numbers stay in the order of their ids, as the list yields them.
    std::ranges::stable_sort(uids, {}, [](const std::string& uid) { return Known()[uid]; });
    return uids;
}

// A map that is known keeps its number; a new one gets the next. This writes nothing to the disk,
// which is left to the caller.
std::string MarkOfOwnMap(const std::string& uid) {
    Numbers& numbers = Known();
    return std::to_string(numbers.try_emplace(uid, NumberAfter(numbers)).first->second);
}

void NoteOwnMap(const std::string& uid) {
    if (!IsMapId(uid) || Known().contains(uid))
        return;
    // `MarkOfOwnMap` enters it in the list first, so it counts in this game even if the mark can't
    // be written.
    TryToMark(uid, ReadInt(MarkOfOwnMap(uid)).value_or(0));
}

// Just in memory: a mark that stays in the folder brings the map back at the next start.
void ForgetOwnMap(const std::string& uid) {
    Known().erase(uid);
}
