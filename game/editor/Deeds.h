#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// What this player has done to the map and can take back, the last first, whatever it was done to:
///
///     Deeds::instance->Note({.isAsLeft = [=] { return Value() == after; },
///                            .takeBack = [=] { return SetValue(before); }});
///
/// Each kind of deed keeps for itself what it needs for that. What is noted within one frame is one deed, and
/// what is done to take one back is none. Another map has none.
class Deeds : public Component {
public:
    static void Describe(ClassOf<Deeds>&) {}

    /// None outside of the editor.
    static inline Instance<Deeds> instance;

    struct Deed {
        /// False once it was taken back in another way. Then it is forgotten. Without it, only `TakeBackLast`
        /// does that.
        std::function<bool()> isThere = nullptr;
        /// False when somebody else has changed it since. Then it stays, and the player is told.
        std::function<bool()> isAsLeft = nullptr;
        /// False when it refuses, and has told the player why: then it stays the next one.
        std::function<bool()> takeBack;
        /// All that one press of a hand or of the mouse does to the same is one deed, like the drag of a
        /// slider.
        std::string what = "";
    };

    void Note(Deed deed);
    bool HasAny();
    void TakeBackLast();

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override { FollowPress(); }

    void FollowPress();

    struct Step {
        std::vector<Deed> parts;
        /// In real time.
        double notedAt = 0;
    };
    std::vector<Step> steps;
    bool isTakingBack = false;
    double pressedAt = 0, heldAt = -1;
};
