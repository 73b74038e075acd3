#include "game/multiplayer/sessions/SessionProperties.h"

#include <limits>
#include <random>

#include "engine/text/NumberText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/online/CommunityMapsUIController.h"

namespace {

constexpr float LongestMatchMinutes = 24 * 60;

template <class E>
Value Named(E value) {
    return std::string(NameOf(value));
}

Value Flag(bool isOn) {
    return isOn ? 1 : 0;
}

template <class E>
void TakeNamed(const ValueTable& room, const std::string& key, E& setting) {
    int value = 0;
    if (EnumerationOf<E>().Find(NetUtils::Read<std::string>(room, key).value_or(""), value))
        setting = static_cast<E>(value);
}

void TakeFlag(const ValueTable& room, const std::string& key, bool& setting) {
    const std::optional<int> flag = NetUtils::Read<int>(room, key);
    if (flag == 0 || flag == 1)
        setting = flag == 1;
}

void TakeMinutes(const ValueTable& room, const std::string& key, float& setting) {
    const std::optional<std::string> text = NetUtils::Read<std::string>(room, key);
    const std::optional<float> minutes = text ? ReadFloat(*text) : NetUtils::Read<float>(room, key);
    if (minutes >= 0 && minutes <= LongestMatchMinutes)
        setting = *minutes;
}

int NewSeed() {
    std::random_device chance;
    return std::uniform_int_distribution(0, std::numeric_limits<int>::max() - 1)(chance);
}

}  // namespace

const std::vector<std::string>& ListedKeys() {
    static const std::vector<std::string> keys{
        "l",          "t",        "PlayerName", "GameType", "DurationType", "WaveTrigger", "GameDuration",
        "Difficulty", "Password", "GameState",  "MapUID",   "MapTitle",     "FillBots",    "PvPAliens",
        "CoopMods",   "pid",      "Seed"};
    return keys;
}

void ChooseMode(GameType mode) {
    AppSettings& settings = *AppSettings::instance;
    settings.SetGameConfig(std::string(NameOf(mode)));
    settings.gameType = mode;
    if (settings.IsPlayingInVersusMode()) {
        settings.durationType =
            mode == GameType::CaptureTheFlag ? DurationType::Endless : DurationType::FixedTime;
        settings.waveTrigger = settings.allowPvPAliens ? WaveTrigger::FixedInterval : WaveTrigger::OnClear;
    } else if (mode == GameType::Defense || mode == GameType::Protect) {
        settings.durationType = DurationType::FixedWaves;
        settings.waveTrigger = WaveTrigger::OnClear;
    } else if (mode == GameType::Domination || mode == GameType::Conquer) {
        settings.durationType = DurationType::Endless;
        settings.waveTrigger = WaveTrigger::FixedInterval;
    }
}

ValueTable RuleProperties() {
    const AppSettings& settings = *AppSettings::instance;
    const bool isVersus = settings.IsPlayingInVersusMode();
    return {{"t", Named(settings.gameType)},
            {"GameType", Named(settings.gameType)},
            {"DurationType", Named(settings.durationType)},
            {"WaveTrigger", Named(settings.waveTrigger)},
            {"GameDuration", settings.GameDuration},
            {"Difficulty", Named(settings.difficulty)},
            {"FillBots", Flag(settings.fillPvPWithBots)},
            {"PvPAliens", Flag(settings.allowPvPAliens && isVersus)},
            {"CoopMods", Flag(settings.coopMods && !isVersus && !settings.isSinglePlayer)}};
}

ValueTable SessionProperties(const SessionMap& map, bool hasPassword) {
    const AppSettings& settings = *AppSettings::instance;
    const bool hasPlanet = GalaxyGameController::instance && settings.currentPlanetID >= 0;
    ValueTable properties = RuleProperties();
    properties.insert({{"l", map.level},
                       {"MapUID", map.uid},
                       {"MapTitle", map.title},
                       {"Password", PasswordMarker(hasPassword)},
                       {"GameState", Named(settings.gameState)},
                       {"pid", hasPlanet ? std::to_string(settings.currentPlanetID) : ""}});
    if (settings.gameType == GameType::Roguelite)
        properties["Seed"] = NewSeed();
    return properties;
}

void TakeMode(const ValueTable& room) {
    AppSettings& settings = *AppSettings::instance;
    TakeNamed(room, "GameType", settings.gameType);
    TakeNamed(room, "WaveTrigger", settings.waveTrigger);
    TakeNamed(room, "DurationType", settings.durationType);
}

void TakeRules(const ValueTable& room) {
    AppSettings& settings = *AppSettings::instance;
    TakeMode(room);
    TakeNamed(room, "Difficulty", settings.difficulty);
    TakeNamed(room, "GameState", settings.gameState);
    TakeMinutes(room, "GameDuration", settings.GameDuration);
    TakeFlag(room, "FillBots", settings.fillPvPWithBots);
    TakeFlag(room, "PvPAliens", settings.allowPvPAliens);
}

Value PasswordMarker(bool hasPassword) {
    return hasPassword ? "*" : "";
}

bool HasPassword(const ValueTable& room) {
    return !NetUtils::Read<std::string>(room, "Password").value_or("").empty();
}

int MaximumPlayers(const SessionMap& map, int usually) {
    const Ref<CommunityMapsUIController> maps = CommunityMapsUIController::instance;
    if (map.level == BuiltLevel || IsNamedByMapId(map.level) || (maps && maps->thisWorld.isLocalLevel))
        return map.maxPlayers > 0 ? map.maxPlayers : usually;
    const AppSettings::LevelsData* level = AppSettings::instance->GetLevel(map.level);
    return level && map.level != EditorLevel ? level->maxPlayers : usually;
}

ValueTable AvatarProperties() {
    const AppSettings& settings = *AppSettings::instance;
    return {{"Avatar", settings.AvatarPrefabName},           {"ExpPoints", settings.totalExpPoints},
            {"AvatarScale", settings.playerScale},           {"AvatarHead", settings.AvatarHeadSkinName},
            {"AvatarBodySkin", settings.AvatarBodySkinName}, {"FPS", Flag(settings.FPSMode)}};
}
