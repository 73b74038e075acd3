#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// What this player has done to the map and can take back, the last first, whatever it was done to; and what
/// was taken back and can be done again, until something else is done:
///
///     void SetFog(float fog) {
///         Deeds::instance->Note({.isAsLeft = [=] { return Sky::instance->fog == fog; },
///                                .takeBack = [before = Sky::instance->fog] {
///                                    SetFog(before);
///                                    return true;
///                                }});
///         ...
///     }
///
/// A deed can also be taken back after a match on the map, in another scene. So it keeps values and ids,
/// never `this` or a `Ref`, and finds the rest when its time has come; note it in a static function. What is
/// noted within one frame is one deed, and goes back as a whole or not at all. What is noted while one is
/// taken back, as in the example, does it again. Another map has none.
class Deeds : public Component {
public:
    static void Describe(ClassOf<Deeds>&) {}

    /// None outside of the editor.
    static inline Instance<Deeds> instance;

    struct Deed {
        /// False once it was taken back in another way. Then it is forgotten. Without it, only `TakeBackLast`
        /// does that.
        std::function<bool()> isThere = nullptr;
        /// False when somebody else has changed it since. Then it stays, with all that was done in the same
        /// go, and the player is told.
        std::function<bool()> isAsLeft = nullptr;
        /// True once somebody has deleted what it was done to. The rest of the same go can be taken back.
        std::function<bool()> isDeleted = nullptr;
        /// False when it refuses, and has told the player why: then it stays the next one.
        std::function<bool()> takeBack;
        /// All that one press of a hand or of the mouse does to the same is one deed, like the drag of a
        /// slider.
        std::string what = "";
        /// Those of the `EditorMenu` that show it, as its `Show` takes them, where nothing else does. When
        /// this is taken back, the first opens unless one is open.
        std::vector<std::string> pages = {};
        /// Of the things that go or move when this is taken back. What others have put onto them comes down.
        std::vector<int> things = {};
    };
    struct Step {
        std::vector<Deed> parts;
        /// In real time. Nothing joins what was done again.
        double notedAt = -1;
    };
    using Steps = std::vector<Step>;

    void Note(Deed deed);
    /// Drops what this player has done under that name: see `Deed::what`.
    static void Forget(const std::string& what);
    static bool HasAny();
    void TakeBackLast();
    static bool HasUndone();
    void DoAgain();

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override;

    void FollowPress();

    static bool HasAny(Steps& some);
    void GoBack(Steps& from, Steps& to);
    /// Puts what leads forward again into `reverse`. False when some of it refuses; then all is as before.
    bool TakeBack(const std::vector<Deed>& parts);

    /// What leads forward again, while something is taken back.
    std::optional<Step> reverse;
    double pressedAt = 0, heldAt = -1;
};
