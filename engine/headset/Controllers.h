#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/input/Key.h"
#include "engine/maths/Vector.h"

class Input;
struct XrAction_T;
struct XrActionSet_T;
struct XrInstance_T;
struct XrSession_T;
struct XrSpace_T;

/// What the player's hands hold: their buttons, places and shaking.
class Controllers {
public:
    /// Those that the game knows, as OpenXR calls them: "valve/index_controller".
    static std::vector<std::string> KnownKinds();

    Controllers(XrInstance_T* instance, XrSession_T* session);
    ~Controllers();
    Controllers(const Controllers&) = delete;

    void Read(Input& input);
    /// Nothing is held any more: the headset was taken off, or its menu or another program is in front. What
    /// the hands still hold when they are back does nothing before they have let go of it.
    void LetGo(Input& input);
    /// Where the hands will be at that time, seen from a space.
    void ReadPoses(Input& input, XrSpace_T* room, std::int64_t time) const;
    void Vibrate(Side side, float strength, float seconds, float frequency) const;

private:
    /// What the input has been told, so that an idle headset leaves other devices in peace.
    template <class T>
    struct Told {
        T value{};
        /// It is held from a time when it was not for the game.
        bool isStale = true;

        /// True when it has changed for the game. Pushed no farther than `rest`, it isn't held.
        bool Take(T now, float push, float rest);
    };
    struct Hand {
        std::uint64_t path = 0;
        XrSpace_T* grip = nullptr;
        XrSpace_T* aim = nullptr;
        /// What it holds.
        std::uint64_t kind = 0;
        std::vector<Told<float>> keys;
        Told<Vector2> stick;
        Told<bool> pad;
        Key half = Key::LeftLower;
    };

    std::uint64_t PathOf(const std::string& text) const;
    XrAction_T* Add(const char* name, int type) const;
    void SuggestBindings() const;
    /// None when this kind of controller can't tell.
    std::optional<float> PressureOf(XrAction_T* action, const Hand& hand) const;
    Vector2 PlaceOn(XrAction_T* action, const Hand& hand) const;
    /// In the middle also when a worn one leans by itself.
    Vector2 PlaceOfStick(const Hand& hand) const;
    void Read(Side side, Hand& hand, Input& input) const;
    std::string NameOfKind(std::uint64_t path) const;

    XrInstance_T* instance;
    XrSession_T* session;
    XrActionSet_T* set = nullptr;
    std::array<Hand, 2> hands;
    /// One for each of the keys that `Controllers.cpp` lists.
    std::vector<XrAction_T*> keys;
    XrAction_T* stick = nullptr;
    XrAction_T* pad = nullptr;
    XrAction_T* padPress = nullptr;
    XrAction_T* grip = nullptr;
    XrAction_T* aim = nullptr;
    XrAction_T* shaking = nullptr;
};
