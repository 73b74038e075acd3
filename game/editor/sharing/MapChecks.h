#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/time/Routine.h"
#include "game/editor/draft/MapThings.h"

/// Finds out whether the edited map can be offered to all players.
class MapChecks : public Component {
public:
    static void Describe(ClassOf<MapChecks>&) {}

    struct Result {
        /// What is wrong has to be mended; what is poor needn't.
        enum class Mark { Good, Poor, Wrong, Unknown } mark = Mark::Good;
        /// For the player; empty for what doesn't concern this map.
        std::string text;
    };

    /// As the map is now. The service is asked, and the ways of the land are baked, so it takes some seconds.
    /// A service that doesn't answer is asked again and again.
    void Begin();
    void End() { work.Stop(); }
    bool IsDone() const;
    /// Those that are known by now; empty before the first time.
    const std::vector<Result>& Results() const { return results; }
    Event<> Changed;
    /// All is known, and nothing is wrong.
    bool IsPassed() const;

private:
    Routine Run();
    Routine AskForTitle();
    /// A new map whose name is another's gets the next free one, as "Desert 2" after "Desert".
    Routine FindFreeTitle();
    Routine SeeWhetherFree(std::string title);
    Routine FindWays();
    void Note(std::size_t place, Result::Mark mark, const std::string& text);

    std::vector<Result> results;
    bool isTitleKnown = false, isTitleFree = false;
    RoutineHandle work;
};
