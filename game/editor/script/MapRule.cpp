/*
 * Holds the rules that a map can set as tables: each row names a field of the record, the words
 * and sign for it, its form, and a function for the game's own value. `OfMode`, `OfPlayers` and
 * `OfCrowd` pick the rows that apply. A rule then reads the record as text, writes whole numbers
 * or switches through the draft, and words its value for the page. The last part lists the rules
 * that differ from the game as text, and translates that text for a page.
 */
#include "game/editor/script/MapRule.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Templates.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/draft/MapPart.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/strategist/Overmind.h"

namespace {

/// The editor has no match; its original knows the game's own rules.
template <class T>
const T& OfMatches() {
    // Needs the template "Match" to have a child "Hub" with this component on it. Nothing is
    // created; the values are read from the original.
    return *Template("Match")->FindChild("Hub")->Get<T>();
}

const AppSettings& SettingsNow() {
    return *AppSettings::instance;
}

float PlayerHealth() {
    return float(Template("PlayerAvatar")->Get<ZelvorCharacter>()->GetPlayerHealth(true));
}
float InitialMinerals() {
    return OfMatches<GameControllerBase>().GetInitialResources(true);
}
float MineralRate() {
    return SettingsNow().GetResourcesXSecond(true);
}
float MaxSupply() {
    return OfMatches<GameControllerBase>().GetMaxSupply(true);
}
float RespawnTime() {
    return OfMatches<GameControllerBase>().GetPlayerRespawnTime(true);
}
// In a mode for the rival gate, the limit comes from that mode's own controller and not from the
// common one.
float Lives() {
    return float(ModeNow().isForRivalGate ? OfMatches<GameControllerCTF>().respawnLimit
                                          : OfMatches<GameControllerBase>().GetRespawnLimit(true));
}
float TimeBetweenWaves() {
    return SettingsNow().GetWaveCoolDownTime(true);
}
float DropshipPeriod() {
    return float(OfMatches<WaveManager>().defaultDropShipPeriod);
}

// The game's values are functions, so they are asked for when needed and not while these tables
// are built at the start. The chance is multiplied by 100 because the record gets whole numbers:
// 0.25 becomes 25.
const std::vector<MapRule> RulesOfConquer{
    {"conquerCollectionRate", "RuleHarvest", "minerals", MapRule::Form::Number,
     [] { return float(OfMatches<Overmind>().GetCollectionRate(true)); }},
    {"larvaSpawnTime", "RuleLarvae", "time", MapRule::Form::Seconds,
     [] { return OfMatches<Overmind>().GetLarvaSpawnTimer(true); }},
    {"extraInitialSpawners", "RuleNests", "alien", MapRule::Form::Number, [] { return 0.0f; }, 20},
    {"counterAttack", "RuleRevenge", "attack", MapRule::Form::Percent,
     [] { return OfMatches<Overmind>().GetGateProbability(true) * 100; }, 100},
    {"minAttackPeriodRange", "RuleSoonest", "previous", MapRule::Form::Number,
     [] { return float(OfMatches<Overmind>().GetMinCycles(true)); }, 1000},
    {"maxAttackPeriodRange", "RuleLatest", "next", MapRule::Form::Number,
     [] { return float(OfMatches<Overmind>().GetMaxCycles(true)); }, 1000},
    {"conquerDisableCorruptors", "RuleCorruptors", "alien", MapRule::Form::Forbids, [] { return 0.0f; }, 1}};

const MapRule EscortSpeed{"escortMinerSpeed",
                          "RuleSpeed",
                          "move",
                          MapRule::Form::MetresASecond,
                          [] { return float(OfMatches<GameControllerProtect>().GetEscortMinerSpeed(true)); },
                          20};
const MapRule BombTimer{"payloadBombTimer", "RuleBomb", "time", MapRule::Form::Seconds,
                        [] { return float(OfMatches<GameControllerProtect>().GetPayloadBombTimer(true)); }};
// What an escort and a payload have in common; `OfMode` puts the one rule that differs in front.
const std::vector<MapRule> RulesOfStops{
    {"escortCheckpointTime", "RuleStops", "flag", MapRule::Form::Seconds,
     [] { return float(OfMatches<GameControllerProtect>().GetEscortCheckpointTime(true)); }},
    {"escortCheckpointAllowEnemies", "RuleRaids", "alien", MapRule::Form::Allows, [] { return 0.0f; }, 1}};

const std::vector<MapRule> RulesOfSurvival{
    {"survivalExtractionTimer", "RuleRescue", "time", MapRule::Form::Seconds,
     [] { return OfMatches<GameControllerSurvival>().GetExtractionTimer(true); }}};

// `ModifiersOf` writes these and `ModifiersOnPage` looks for them, so both must use the same
// words.
constexpr std::string_view AllowedWeapons = "Allowed weapons: ", AllowedUnits = "Units restrictions";

struct Modifier {
    const char* field;
    /// Services and players of all languages have it in English.
    std::string_view told;

    // Each field in `Modifiers` must be one of `OfMatch`, since what is found is used without a
    // check. The views make it compare the letters and not the pointers.
    const MapRule& Rule() const {
        return *std::ranges::find(MapRule::OfMatch, std::string_view(field),
                                  [](const MapRule& one) { return std::string_view(one.field); });
    }
};
constexpr Modifier Modifiers[] = {{"dropshipFrequency", "Dropship frequency"},
                                  {"playerHealth", "Player health"},
                                  {"initialMinerals", "Initial minerals"},
                                  {"mineralRate", "Minerals x second"},
                                  {"respawnTime", "Respawn time"},
                                  {"timeBetweenWaves", "Time between waves"},
                                  {"maxSupply", "Army limit"}};

// Weapons and modifiers are joined by the same comma, so the result is for reading and can't be
// split again with certainty.
std::string ListOf(const std::vector<std::string>& names) {
    std::string text;
    for (const std::string& name : names)
        text += (text.empty() ? "" : ", ") + name;
    return text;
}

}  // namespace

const std::vector<MapRule> MapRule::OfMatch{
    {"playerHealth", "RuleHealth", "health", Form::Number, PlayerHealth},
    {"initialMinerals", "RuleMinerals", "minerals", Form::Minerals, InitialMinerals},
    {"mineralRate", "RuleIncome", "extractor", Form::Minerals, MineralRate},
    {"maxSupply", "RuleSupply", "supply", Form::Number, MaxSupply, 1000},
    {"respawnTime", "RuleReturn", "recycle", Form::Seconds, RespawnTime},
    {"respawnLimit", "RuleLives", "player", Form::Lives, Lives, 1000, -1},
    {"timeBetweenWaves", "RulePause", "wave", Form::Seconds, TimeBetweenWaves},
    {"dropshipFrequency", "RuleDropship", "download", Form::Seconds, DropshipPeriod}};

// Made anew at each call, as the most depends on the mode of the moment: 8 players in versus or
// god mode, otherwise 4.
MapRule MapRule::OfCrowd() {
    const bool isLarge = SettingsNow().IsPlayingInVersusMode() || SettingsNow().GodMode;
    return {"maxPlayers", "RulePlayers", "army", Form::Players, [] { return 4.0f; }, isLarge ? 8.0f : 4.0f};
}

// For the jetpack, unset is -1 and not 0, because 0 is a choice of its own: it allows the jetpack
// in a mode that has none by itself.
std::vector<MapRule> MapRule::OfPlayers() {
    static const MapRule Jetpack{"jetpackDisabled",
                                 "RuleJetpack",
                                 "raise",
                                 Form::Forbids,
                                 [] { return ModeNow().hasJetPack ? 0.0f : 1.0f; },
                                 1,
                                 -1};
    static const MapRule Artifacts{"artifactsEnabled", "RuleArtifacts",     "star",
                                   Form::Allows,       [] { return 0.0f; }, 1};
    return SettingsNow().GodMode ? std::vector{Jetpack, Artifacts} : std::vector{Jetpack};
}

// Gives an empty list for a mode without rules of its own, and for any kind of "Protect" but
// "Escort" and "Payload".
std::vector<MapRule> MapRule::OfMode(const MapRecords::World& map) {
    const std::string &mode = map.mainGameMode, &kind = map.gameplayParameters.protectMode;
    if (mode == "Conquer")
        return RulesOfConquer;
    if (mode == "Survival")
        return RulesOfSurvival;
    if (mode != "Protect" || (kind != "Escort" && kind != "Payload"))
        return {};
    std::vector<MapRule> rules = RulesOfStops;
    rules.insert(rules.begin(), kind == "Escort" ? EscortSpeed : BombTimer);
    return rules;
}

// ---- In the record

float MapRule::Stored(const MapRecords::World& map) const {
    // Switches and numbers both become a float: "true" is 1 and "false" is 0. A text that isn't a
    // number counts as unset, so the game's own value holds.
    const std::string value = ReadPart(map, std::string("gameplayParameters/") + field);
    return value == "true" ? 1 : value == "false" ? 0 : ReadFloat(value).value_or(unset);
}

float MapRule::Least() const {
    // Most maps leave a number to the game with 0, and nobody has fewer than one life.
    return IsSwitch() || gamesOwn() == 0 ? 0 : 1;
}

// Rounds, cuts off at `most`, and returns what is now in force so that the page can show it. With
// a range of 1 to 1000, 1200 becomes 1000, while 0 is refused: nothing is written and the value
// from before comes back. A number that happens to mean unset returns the game's own.
float MapRule::Set(float value) const {
    const float nearest = std::min(std::round(value), most);
    // It would be lost to what a player can't have meant.
    if (nearest < Least())
        return Value(MapDraft::instance->Map());
    Write(nearest);
    return nearest == unset ? gamesOwn() : nearest;
}

void MapRule::Reset() const {
    Write(unset);
}

// The record's text tells whether the part is a switch or a number, and the change is handed over
// in the same type. A value that is already stored is left alone, so the draft isn't changed for
// nothing.
void MapRule::Write(float value) const {
    MapDraft& draft = *MapDraft::instance;
    const std::string part = std::string("gameplayParameters/") + field;
    const std::string before = ReadPart(draft.Map(), part);
    if (value == Stored(draft.Map()))
        return;
    if (before == "true" || before == "false")
        draft.Change(part, value != 0);
    else
        draft.Change(part, int(value));
}

std::string MapRule::Text(float value) const {
    const std::string number = Plain(value);
    const auto word = [](const char* key) { return LocalizationManager::GetText(key); };
    switch (form) {
        case Form::Number:
            return number;
        case Form::Minerals:
            return "$" + number;
        case Form::Seconds:
            return Filled("Seconds", number);
        case Form::Percent:
            return Filled("Percent", number);
        case Form::Players:
            // The number is the most who can play, so 4 is told as "1–4", and a 1 stays alone.
            return value > 1 ? "1–" + number : number;
        case Form::MetresASecond:
            return Filled("MetresASecond", number);
        case Form::Lives:
            return value < 0 ? word("NoLimit") : number;
        case Form::Allows:
            return word(value > 0 ? "RuleYes" : "RuleNo");
        case Form::Forbids:
            // The field forbids but the page asks whether it is allowed, so a 1 in the record
            // reads as no.
            return word(value > 0 ? "RuleNo" : "RuleYes");
    }
    return number;
}

// Words the most and then swaps its number for the range, so that the unit stays in its place:
// "$1000" becomes "$1–1000". For players the text is already a range.
std::string MapRule::Range() const {
    return form == Form::Players ? Text(most)
                                 : Replaced(Text(most), Plain(most), Plain(Least()) + "–" + Plain(most));
}

// Lists only what makes this map differ: a rule that is set to the very value the game has isn't
// told. Weapons are named one by one, for units it is only said that there are limits.
std::string ModifiersOf(const MapRecords::World& map) {
    std::vector<std::string> modifiers;
    if (!map.allowedWeapons.empty())
        modifiers.push_back(std::string(AllowedWeapons) + ListOf(map.allowedWeapons));
    if (!map.gameplayParameters.allowedUnits.empty())
        modifiers.emplace_back(AllowedUnits);
    for (const Modifier& modifier : Modifiers) {
        const MapRule& rule = modifier.Rule();
        if (rule.IsSet(map) && rule.Value(map) != rule.gamesOwn())
            modifiers.emplace_back(modifier.told);
    }
    return ListOf(modifiers);
}

// Turns the English text of `ModifiersOf` into the player's language by replacing the known
// phrases. Whatever else is in it, such as the names of the weapons, stays as it was.
std::string ModifiersOnPage(const std::string& told) {
    const auto word = [](const char* key) { return LocalizationManager::GetText(key); };
    std::string shown = Replaced(told, AllowedWeapons, word("Weapons") + ": ");
    shown = Replaced(shown, AllowedUnits, word("RuleUnits"));
    for (const Modifier& modifier : Modifiers)
        shown = Replaced(shown, modifier.told, word(modifier.Rule().name));
    return shown;
}
