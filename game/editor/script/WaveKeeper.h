#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "game/match/waves/Wave.h"

/// Keeps the waves that a `CustomWaveCreatorController` below it shows and changes. Others may change them
/// too.
class WaveKeeper : public Component {
public:
    static void Describe(ClassOf<WaveKeeper>&) {}

    virtual const std::vector<Wave>& Waves() const = 0;
    /// Lists of the same battle that may be copied; each has the name of its difficulty.
    virtual std::vector<WaveManagerConfig> Others() const { return {}; }
    /// The difficulty whose waves come as long as there are none here; empty when none do.
    virtual std::string PlayedInstead() const { return ""; }

    // They may take a moment, and end with `Changed`.
    virtual void Change(int place, const Wave& wave) = 0;
    virtual void Add(const Wave& wave) = 0;
    virtual void Remove(int place) = 0;
    virtual void Replace(const std::vector<Wave>& waves) = 0;

    Event<> Changed;
    /// That one is gone, and those behind it have moved up. Comes before `Changed`.
    Event<int> Removed;
};
