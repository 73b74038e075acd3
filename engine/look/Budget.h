#pragma once

#include <array>
#include <cstddef>

namespace filament {
class Engine;
}

/// The library has a fixed number of handles for what is on the card, and crashes when they run out. Whoever
/// makes many things takes a share of this first.
class Budget {
public:
    explicit Budget(filament::Engine& engine) : engine(engine) {}

    /// Scenery gets only a part of all, so that some is always left for what moves and may attack.
    enum class Use { Vital, Scenery };
    bool HasRoom(std::size_t handles, Use use) const;

    class Share {
    public:
        /// Throws when there are not so many left.
        Share(Budget& budget, std::size_t handles, Use use = Use::Vital);
        ~Share();
        Share(const Share&) = delete;

    private:
        Budget& budget;
        std::size_t handles;
        Use use;
    };

    /// The card has taken another frame.
    void NextFrame();

private:
    filament::Engine& engine;
    std::size_t taken = 0, takenByScenery = 0;
    /// What is given back is free only when the card gets to it; this frame's comes first.
    std::array<std::size_t, 3> returning{};
};
