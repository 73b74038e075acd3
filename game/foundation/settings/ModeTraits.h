#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/Enumeration.h"
#include "game/foundation/settings/GameModes.h"

/// What holds in the matches of a mode, for all who need not know which mode that is:
///
///     if (ModeNow().isAgainstHive)
///
/// Each mode has a row in `ModeTraits.cpp`. What takes code or a state is an answer of its `MatchMode`.
struct ModeTraits {
    GameType mode{};
    /// Of `content/panels/icons`: stands for it wherever it is named.
    const char* icon = "";

    // ---- The players

    enum class Sides { Together, Teams, EachAlone };
    Sides sides = Sides::Together;
    // With what each begins. 0 leaves it to difficulty, template or level.
    int minerals = 0, health = 0, lives = 0;
    bool hasJetPack = true;
    /// The others can help up who has fallen.
    bool helpsUpFallen = false;

    // ---- What it is about

    /// Waves go for it, and its fall loses the match.
    bool isBaseDefended = false;
    /// The players go from stage to stage, each with waves of its own.
    bool isStaged = false;
    /// Each stage has nests, which wake with its waves.
    bool hasNestsOfStages = false;
    /// Besides the bases, something has to be kept alive or brought along.
    bool hasCharge = false;
    /// There are several, which are switched on and off and change hands.
    bool isForBases = false;
    /// Each side has a gate, and wins with the fall of the other's.
    bool isForRivalGate = false;
    /// It attacks when it likes, grows new nests, and falls with the last one.
    bool isAgainstHive = false;
    /// From room to room, whose doors close until the aliens in it are dead.
    bool isThroughRooms = false;
    /// Something of their own that players can lose and repair.
    bool hasBase = true;
    bool hasGates = true;
    /// They only change hands, so no gun aims at them.
    bool areGatesSpared = false;
    /// Of a side, instead of its points.
    bool doKillsDecide = false;

    // ---- Waves

    DurationType end{};
    /// Where players fight each other, it depends on whether aliens come too.
    WaveTrigger nextWave = WaveTrigger::OnClear;
    enum class AfterLastWave { Nothing, FirstWave, NextStage, Victory };
    AfterLastWave afterLastWave = AfterLastWave::Nothing;
    enum class Prey {
        Base,
        /// To whichever the mode sends them next.
        OneBaseAfterTheOther,
        GateOfEitherSide,
        /// With each wave another.
        OnePlayer,
        EachAnyPlayer
    };
    Prey prey = Prey::Base;
    /// By banners and voices, where the level does so.
    bool announcesWaves = true;
    /// "Wave 3 / 8" says how far the players are.
    bool countsWaves = false;

    // ---- Displays

    enum class Clock { None, TimeLeft, TimePlayed, NextWave };
    /// While the mode counts down to nothing itself.
    Clock clock = Clock::None;
    /// The intercom asks to press the start button.
    bool asksForStart = true;
    /// The fallen see how it goes on until the end board says that it is lost.
    bool isDefeatToldByBoard = false;
    // Keys of texts. What to do, and why it was won, where the `MatchMode` says nothing.
    const char *task = "", *victory = "";

    // ---- Maps

    /// The editor begins such ones.
    bool hasNewMaps = false;
    /// Without so many stages that have a base, a map can't be played.
    int fewestBases = 0;
    /// Their template, if they are no gates.
    std::string base;

    /// The key of the mode's name, and of what one does in it.
    std::string Name() const { return std::string(NameOf(mode)); }
    std::string Description() const { return Name() + "Description"; }
    bool IsVersus() const { return sides != Sides::Together; }
    bool IsFreeForAll() const { return sides == Sides::EachAlone; }
    /// The players move on from a base, and its fall ends nothing any more.
    bool LeavesBasesBehind() const { return isStaged && isBaseDefended; }
};

/// In the order in which they are offered.
const std::vector<ModeTraits>& AllModes();
/// The same, but only those for which that is true: `ModesThat(&ModeTraits::hasNewMaps)`.
std::vector<GameType> ModesThat(const std::function<bool(const ModeTraits&)>& fit);
const ModeTraits& TraitsOf(GameType mode);
/// A null pointer if there is none of that name.
const ModeTraits* ModeCalled(std::string_view name);
/// Of the mode that is played or chosen.
const ModeTraits& ModeNow();
