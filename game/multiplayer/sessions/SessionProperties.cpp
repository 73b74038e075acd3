/*
 * Translates between the settings of a game and the property table of its room, in both
 * directions. Whoever opens a room calls `SessionProperties`, which joins the rules, the map and,
 * where needed, a seed and waves. Whoever follows a room's rules reads them back into the settings
 * with `TakeRules`. The map is also left in `CoreSceneLoader::MapOfNextLevel`, which `MapOfRoom`
 * prefers to the room's own properties, so building a table is not free of side effects.
 */
#include "game/multiplayer/sessions/SessionProperties.h"

#include <limits>
#include <random>

#include "engine/text/NumberText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/match/waves/CustomWaves.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/world/map/VersionToPlay.h"

namespace {

constexpr float LongestMatchMinutes = 24 * 60;
// Written when no particular version is known; `VersionOfMap` turns a negative number back into
// none.
const MapVersion AnyVersion{-1};

// A key that gives no value leaves the setting as it was, so a room with few properties changes
// little.
template <class T>
void Take(const ValueTable& room, const RoomKey<T>& key, T& setting) {
    setting = key.In(room).value_or(setting);
}

/// Also from a text.
void TakeMinutes(const ValueTable& room, float& setting) {
    const std::optional<std::string> text = NetUtils::Read<std::string>(room, RoomKeys::GameDuration.name);
    const std::optional<float> minutes = text ? ReadFloat(*text) : RoomKeys::GameDuration.In(room);
    // An empty optional is less than any number, so a missing or unreadable duration fails the
    // first comparison and the setting stays. 0 and 1440 minutes are both still accepted.
    if (minutes >= 0 && minutes <= LongestMatchMinutes)
        setting = *minutes;
}

/// Empty for more than the room's properties can hold; guests then only count the waves wrongly.
std::string WrittenFor(const std::string& level) {
    constexpr std::size_t Longest = 40'000;
    // A level for which no custom waves can be read gives an empty text as well.
    const std::optional<WaveManagerConfig> waves = ReadCustomWaves(level);
    const std::string text = waves ? WaveManagerConfig::ToJSON(*waves) : "";
    return text.size() <= Longest ? text : "";
}

// Both bounds are included, so the seed is neither 0 nor the largest int.
int NewSeed() {
    std::random_device chance;
    return std::uniform_int_distribution(1, std::numeric_limits<int>::max() - 1)(chance);
}

}  // namespace

// What the list of rooms can see without entering. `CustomWaves` is not among them, so its long
// text is left to those inside the room. A key that a row is to show has to be added here.
const std::vector<std::string>& ListedKeys() {
    static const std::vector<std::string> keys{
        RoomKeys::Level.name,        RoomKeys::Mode.name,         RoomKeys::PlayerName.name,
        RoomKeys::GameType.name,     RoomKeys::DurationType.name, RoomKeys::WaveTrigger.name,
        RoomKeys::GameDuration.name, RoomKeys::Difficulty.name,   RoomKeys::Password.name,
        RoomKeys::GameState.name,    RoomKeys::MapUID.name,       RoomKeys::MapTitle.name,
        RoomKeys::FillBots.name,     RoomKeys::PvPAliens.name,    RoomKeys::CoopMods.name,
        RoomKeys::PlanetId.name,     RoomKeys::Seed.name,         RoomKeys::MapVersion.name,
        RoomKeys::MapHash.name};
    return keys;
}

void ChooseMode(GameType mode) {
    AppSettings& settings = *AppSettings::instance;
    const ModeTraits& traits = TraitsOf(mode);
    settings.SetGameConfig(traits.Name());
    // Set after the configuration, so it stands over what that chose. Versus modes for a rival
    // gate keep their own duration type.
    if (traits.IsVersus() && !traits.isForRivalGate)
        settings.durationType = DurationType::FixedTime;
}

void ChooseMode(const std::string& name) {
    ChooseMode(ValueOf<GameType>(name));
}

// The same three that `TakeMode` reads back; the two have to be changed together.
ValueTable ModeProperties() {
    const AppSettings& settings = *AppSettings::instance;
    return {RoomKeys::GameType.Is(settings.gameType), RoomKeys::DurationType.Is(settings.durationType),
            RoomKeys::WaveTrigger.Is(settings.waveTrigger)};
}

ValueTable RuleProperties() {
    const AppSettings& settings = *AppSettings::instance;
    // Splits the options: aliens are only written as allowed in versus modes, squad options only
    // outside them and not in single player. A setting left on from another mode thus does not
    // reach the room.
    const bool isVersus = settings.IsPlayingInVersusMode();
    ValueTable properties = ModeProperties();
    properties.insert({RoomKeys::Mode.Is(ModeNow().Name()), RoomKeys::GameDuration.Is(settings.GameDuration),
                       RoomKeys::Difficulty.Is(settings.difficulty),
                       RoomKeys::FillBots.Is(settings.fillPvPWithBots),
                       RoomKeys::PvPAliens.Is(settings.allowPvPAliens && isVersus),
                       RoomKeys::CoopMods.Is(settings.coopMods && !isVersus && !settings.isSinglePlayer)});
    return properties;
}

ValueTable MapProperties(const SessionMap& map) {
    // Looks for the version to be played and not just for the map. Without an id, or if that
    // version is not found, the number -1 is written.
    const std::optional<MapRecords::World> played =
        map.uid.empty() ? std::nullopt : FindMap(map.uid, VersionToPlay(map.uid));
    const MapVersion version = played ? MapVersion(*played) : AnyVersion;
    ValueTable properties{RoomKeys::MapUID.Is(map.uid), RoomKeys::MapVersion.Is(version.number),
                          RoomKeys::MapHash.Is(version.hash)};
    *CoreSceneLoader::MapOfNextLevel = properties;
    // Added after the copy was made, so the next level gets only id, version and hash, the same
    // three keys that `MapOfRoom` returns.
    properties.insert(RoomKeys::MapTitle.Is(map.title));
    return properties;
}

ValueTable MapOfRoom() {
    const ValueTable& next = *CoreSceneLoader::MapOfNextLevel;
    // The next level's map counts only if it has an id; one without falls through to the room.
    // Keys missing there become an empty id, -1 and an empty hash, so the result has all three in
    // any case.
    if (!RoomKeys::MapUID.In(next).value_or("").empty())
        return next;
    const ValueTable& room = NetUtils::RoomProperties();
    return {RoomKeys::MapUID.Is(RoomKeys::MapUID.In(room).value_or("")),
            RoomKeys::MapVersion.Is(RoomKeys::MapVersion.In(room).value_or(AnyVersion.number)),
            RoomKeys::MapHash.Is(RoomKeys::MapHash.In(room).value_or(""))};
}

std::optional<MapVersion> VersionOfMap(const ValueTable& room) {
    // Number 3 with a hash gives that version, and 0 is a version too. A missing number becomes -1
    // and so gives none.
    const int number = RoomKeys::MapVersion.In(room).value_or(AnyVersion.number);
    return number < 0 ? std::nullopt
                      : std::optional(MapVersion(number, RoomKeys::MapHash.In(room).value_or("")));
}

ValueTable SessionProperties(const SessionMap& map, bool hasPassword) {
    const AppSettings& settings = *AppSettings::instance;
    // The planet is written only if the galaxy exists and the id is not negative; otherwise its
    // text is empty.
    const bool hasPlanet = GalaxyGameController::instance && settings.currentPlanetID >= 0;
    ValueTable properties = RuleProperties();
    properties.insert({RoomKeys::Level.Is(map.level), RoomKeys::Password.Is(PasswordMarker(hasPassword)),
                       RoomKeys::GameState.Is(settings.gameState),
                       RoomKeys::PlanetId.Is(hasPlanet ? std::to_string(settings.currentPlanetID) : "")});
    properties.merge(MapProperties(map));
    // Drawn anew with each call, so the table has to be built once for a room and not again for
    // each player.
    if (ModeNow().isThroughRooms)
        properties.insert(RoomKeys::Seed.Is(NewSeed()));
    if (settings.difficulty == AppSettings::Difficulty::Custom)
        properties.insert(RoomKeys::CustomWaves.Is(WrittenFor(map.level)));
    return properties;
}

void TakeMode(const ValueTable& room) {
    AppSettings& settings = *AppSettings::instance;
    Take(room, RoomKeys::GameType, settings.gameType);
    Take(room, RoomKeys::WaveTrigger, settings.waveTrigger);
    Take(room, RoomKeys::DurationType, settings.durationType);
}

void TakeRules(const ValueTable& room) {
    AppSettings& settings = *AppSettings::instance;
    // Also called without the other rules, where only the kind of game matters. Both change the
    // shared settings at once.
    TakeMode(room);
    Take(room, RoomKeys::Difficulty, settings.difficulty);
    Take(room, RoomKeys::GameState, settings.gameState);
    TakeMinutes(room, settings.GameDuration);
    Take(room, RoomKeys::FillBots, settings.fillPvPWithBots);
    Take(room, RoomKeys::PvPAliens, settings.allowPvPAliens);
    // Whoever becomes the master writes the rules anew.
    Take(room, RoomKeys::CoopMods, settings.coopMods);
}

// Tells only that there is a password, not which. `HasPassword` takes any text that is not empty
// as a yes.
std::string PasswordMarker(bool hasPassword) {
    return hasPassword ? "*" : "";
}

bool HasPassword(const ValueTable& room) {
    return !RoomKeys::Password.In(room).value_or("").empty();
}

// For a built map its own maximum counts if it is above 0: with `usually` at 4, a map that says 8
// gives 8, and one that says 0 gives 4. Other levels take theirs from the settings, and the editor
// or an unknown level gets `usually`.
int MaximumPlayers(const SessionMap& map, int usually) {
    if (map.level == BuiltLevel || IsNamedByMapId(map.level))
        return map.maxPlayers > 0 ? map.maxPlayers : usually;
    const AppSettings::LevelsData* level = AppSettings::instance->GetLevel(map.level);
    return level && map.level != EditorLevel ? level->maxPlayers : usually;
}

// Belongs to the player and not to the room. It is a copy of the settings at this moment, so a
// later change needs a new table.
ValueTable AvatarProperties() {
    const AppSettings& settings = *AppSettings::instance;
    return {PlayerKeys::Avatar.Is(settings.AvatarPrefabName),
            PlayerKeys::ExpPoints.Is(settings.totalExpPoints),
            PlayerKeys::AvatarScale.Is(settings.playerScale),
            PlayerKeys::AvatarHead.Is(settings.AvatarHeadSkinName),
            PlayerKeys::AvatarBodySkin.Is(settings.AvatarBodySkinName),
            PlayerKeys::FPS.Is(settings.FPSMode)};
}
