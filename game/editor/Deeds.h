#pragma once

#include <functional>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// What this player has done to the map and can take back, the last first, whatever it was done to:
///
///     Deeds::instance->Note({.isThere = [=] { return Knows(number); }, .takeBack = [=] { Undo(number); }});
///
/// Each kind of deed keeps for itself what it needs for that. Another map has none.
class Deeds : public Component {
public:
    static void Describe(ClassOf<Deeds>&) {}

    /// None outside of the editor.
    static inline Instance<Deeds> instance;

    struct Deed {
        /// False once it was taken back, also in another way, or can't be any more. Then it is forgotten.
        std::function<bool()> isThere;
        /// May refuse, and tell the player why: then it stays the next one.
        std::function<void()> takeBack;
    };

    void Note(Deed deed);
    bool HasAny();
    void TakeBackLast();

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;

    std::vector<Deed> deeds;
};
