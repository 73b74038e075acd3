/*
 * Builds, filters and clears the table of properties that describe a player in a match. The names
 * in FreshRecord, with side, colour and minerals added, make up ForgottenRecord, and ReadRecord
 * lets just those names through.
 */
#include "game/match/PlayerRecord.h"

#include "engine/rooms/Wire.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

/// With its name, packed: they are numbers and a colour. A player writes some of them itself, and all others
/// remember them and tell newcomers.
constexpr std::size_t LargestEntry = 32;

}  // namespace

ValueTable FreshRecord() {
    ValueTable record{PlayerKeys::Health.Is(100), PlayerKeys::MaxHealth.Is(100)};
    for (const PlayerKey<int>& key :
         {PlayerKeys::Score, PlayerKeys::Deaths, PlayerKeys::Kills, PlayerKeys::PlayerName,
          PlayerKeys::GatheredResources, PlayerKeys::UnitsScore, PlayerKeys::StructuresScore,
          PlayerKeys::FinalScore})
        record.insert(key.Is(0));
    for (const PlayerKey<float>& key :
         {PlayerKeys::UpgradesScore, PlayerKeys::RepairesScore, PlayerKeys::RecylcesScore})
        record.insert(key.Is(0));
    return record;
}

ValueTable ReadRecord(const ValueTable& properties) {
    if (!PlayerKeys::Team.In(properties))
        return {};
    ValueTable record;
    // Goes by the known names, not by what was sent, so foreign names never get in. An oversized
    // entry is left out alone; the others stay.
    for (const auto& [name, none] : ForgottenRecord())
        if (const auto found = properties.find(name);
            found != properties.end() && PackedSize({*found}) <= LargestEntry)
            record.insert(*found);
    return record;
}

ValueTable ForgottenRecord() {
    ValueTable record = FreshRecord();
    // An empty value takes a property away, so the names must stay in the table.
    for (auto& [name, value] : record)
        value = {};
    record.insert({PlayerKeys::Team.IsGone(), PlayerKeys::Color.IsGone(), PlayerKeys::ColorIndex.IsGone(),
                   PlayerKeys::Resources.IsGone()});
    return record;
}
