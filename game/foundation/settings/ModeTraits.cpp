/*
 * Holds one table with a row for each mode and the ways to ask it. `AllModes` owns the rows, and
 * the other functions search them by value, by name, by a condition or by the current settings.
 * Code elsewhere can thus ask for a trait instead of comparing modes. The table is constant once
 * built, so references and pointers to its rows stay valid while the program runs.
 */
#include "game/foundation/settings/ModeTraits.h"

#include <stdexcept>

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"

// The enumerations opened here share one scope, so no two of them may have an enumerator of the
// same name.
const std::vector<ModeTraits>& AllModes() {
    using enum DurationType;
    using enum WaveTrigger;
    using enum ModeTraits::Sides;
    using enum ModeTraits::AfterLastWave;
    using enum ModeTraits::Clock;
    using Prey = ModeTraits::Prey;
    // Built on the first call and kept. A row names only what differs from the defaults in the
    // header, and in the order in which the members are declared there, or it doesn't compile.
    // DeathMatch, for instance, leaves out `nextWave` and so gets OnClear. The order of the rows
    // matters too: it is the order of the offer, and `ModeNow` falls back on the first.
    static const std::vector<ModeTraits> modes{
        {.mode = GameType::Defense,
         .icon = "defend",
         .isBaseDefended = true,
         .end = FixedWaves,
         .afterLastWave = Victory,
         .countsWaves = true,
         .clock = NextWave,
         .task = "Defend the base",
         .hasNewMaps = true,
         .fewestBases = 1},
        {.mode = GameType::Protect,
         .icon = "follow",
         .isBaseDefended = true,
         .isStaged = true,
         .hasNestsOfStages = true,
         .hasCharge = true,
         .end = FixedWaves,
         .afterLastWave = NextStage,
         .countsWaves = true,
         .clock = NextWave,
         .hasNewMaps = true,
         .fewestBases = 1},
        {.mode = GameType::Domination,
         .icon = "beacon",
         .isForBases = true,
         .end = Endless,
         .nextWave = FixedInterval,
         .afterLastWave = FirstWave,
         .prey = Prey::OneBaseAfterTheOther,
         .announcesWaves = false,
         .hasNewMaps = true,
         .fewestBases = 2},
        {.mode = GameType::Conquer,
         .icon = "planet",
         .minerals = 1000,
         .health = 50,
         .isAgainstHive = true,
         .end = Endless,
         .nextWave = FixedInterval,
         .announcesWaves = false,
         .countsWaves = true,
         .clock = TimePlayed,
         .victory = "The last nest is destroyed",
         .hasNewMaps = true,
         .fewestBases = 1},
        {.mode = GameType::CaptureTheFlag,
         .icon = "flag",
         .sides = Teams,
         .minerals = 1500,
         .health = 100,
         .isForRivalGate = true,
         .end = Endless,
         .prey = Prey::GateOfEitherSide,
         .task = "Destroy the rival gate",
         .hasNewMaps = true},
        {.mode = GameType::DeathMatch,
         .icon = "attack",
         .sides = EachAlone,
         .minerals = 1500,
         .health = 100,
         .hasGates = false,
         .end = FixedTime,
         .prey = Prey::OnePlayer,
         .clock = TimeLeft,
         .task = "Get the most points"},
        {.mode = GameType::TeamDeathMatch,
         .icon = "army",
         .sides = Teams,
         .minerals = 1500,
         .health = 100,
         .hasGates = false,
         .doKillsDecide = true,
         .end = FixedTime,
         .prey = Prey::OnePlayer,
         .clock = TimeLeft,
         .task = "Get more kills than the rivals"},
        {.mode = GameType::Supremacy,
         .icon = "star",
         .sides = Teams,
         .minerals = 1500,
         .health = 100,
         .isForBases = true,
         .areGatesSpared = true,
         .end = Endless,
         .prey = Prey::OnePlayer,
         .clock = TimeLeft,
         .hasNewMaps = true,
         .fewestBases = 1},
        {.mode = GameType::Survival,
         .icon = "wave",
         .lives = 1,
         .hasJetPack = false,
         .helpsUpFallen = true,
         .isStaged = true,
         .hasBase = false,
         .end = Endless,
         .prey = Prey::EachAnyPlayer,
         .announcesWaves = false,
         .countsWaves = true,
         .asksForStart = false,
         .isDefeatToldByBoard = true,
         .hasNewMaps = true,
         .fewestBases = 2,
         .base = "Beacon"},
        {.mode = GameType::Roguelite,
         .icon = "experience",
         .lives = 1,
         .isThroughRooms = true,
         .hasBase = false,
         .end = Endless,
         .nextWave = External,
         .clock = TimePlayed,
         .task = "Reach the escape pod",
         .victory = "You have found the way out"},
    };
    return modes;
}

// Goes through the rows in their order, so the result keeps it. A pointer to a bool member works
// as the condition: `hasNewMaps` leaves out DeathMatch, TeamDeathMatch and Roguelite. When nothing
// fits, the list is empty.
std::vector<GameType> ModesThat(const std::function<bool(const ModeTraits&)>& fit) {
    std::vector<GameType> modes;
    for (const ModeTraits& each : AllModes())
        if (fit(each))
            modes.push_back(each.mode);
    return modes;
}

// Throws for a mode without a row, so a new `GameType` needs one before any match is set to it. A
// silent default would give it the rules of another mode.
const ModeTraits& TraitsOf(GameType mode) {
    if (const ModeTraits* traits = FindIn(AllModes(), &ModeTraits::mode, mode))
        return *traits;
    throw std::out_of_range("The mode \"" + std::string(NameOf(mode)) + "\" has no row in ModeTraits.cpp");
}

// Compares with the exact spelling of the enumerator, such as "TeamDeathMatch". Unlike `TraitsOf`
// it doesn't throw, so callers have to check the result, as `SetGameConfig` does.
const ModeTraits* ModeCalled(std::string_view name) {
    for (const ModeTraits& mode : AllModes())
        if (NameOf(mode.mode) == name)
            return &mode;
    return nullptr;
}

// Looks at `gameType` on each call, so a reference kept from before a change of mode still shows
// the old row. Without settings the answer is the row of Defense.
const ModeTraits& ModeNow() {
    // Tests of single things have no settings.
    return AppSettings::instance ? TraitsOf(AppSettings::instance->gameType) : AllModes().front();
}
