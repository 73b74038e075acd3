#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

/// A headset that exists only in memory. It is a plug-in for the library for headsets, which loads it as it
/// does the software of any real one. Tests steer it by this, and see here what the game did.
struct TestRuntime {
    /// The one of this program.
    static TestRuntime& Get();

    /// Plugged in; once it is pulled out, every call fails.
    bool isThere = true;
    /// On a head; otherwise it wants no frames.
    bool isWorn = true;
    /// It runs on while nobody would see a picture, and doesn't wait then.
    bool wantsPictures = true;
    /// A menu of the headset is in front of the game.
    bool hasMenu = false;
    /// The player leaves the game by that menu.
    bool wantsExit = false;
    /// Knows where the floor is.
    bool hasFloor = true;
    /// The player asks it to count what they face as ahead. It does so two frames later, and takes this back.
    bool wantsCentre = false;
    /// In the headset's own space, where z points backward, and as seen from the middle of the floor.
    struct Pose {
        std::array<float, 3> position{};
        std::array<float, 4> orientation{0, 0, 0, 1};
        std::array<float, 3> velocity{};
    };
    Pose head{.position = {0, 1.7f, 0}};
    struct Hand {
        bool isTracked = true;
        /// By the ends of their paths, such as "trigger/value".
        std::vector<std::pair<std::string, float>> values;
        float stickX = 0, stickY = 0;
        /// Without one it drifts by itself.
        std::optional<Pose> pose;
    };
    std::array<Hand, 2> hands;
    /// What they hold.
    std::string kind = "valve/index_controller";

    /// With pictures for the eyes, and with nothing at all.
    int shownFrames = 0, emptyFrames = 0;
    /// Calls out of order, and whatever else a real headset refuses.
    std::vector<std::string> faults;
    struct Vibration {
        int hand = 0;
        float strength = 0, seconds = 0, frequency = 0;
    };
    std::vector<Vibration> vibrations;
    float refreshRate = 90;
    /// What an eye saw last: four bytes a pixel, row by row from the bottom.
    struct Picture {
        int width = 0, height = 0;
        std::vector<std::uint8_t> pixels;
    };
    std::array<Picture, 2> seen;
    /// A flat picture that the headset draws itself; in its own space, where z points backward.
    struct Quad {
        Picture picture;
        /// In the room in which the eyes are found, and not before the face.
        bool isInRoom = false;
        bool isSeeThrough = false;
        std::array<float, 3> position{};
        /// Where its front looks.
        std::array<float, 3> front{};
        float width = 0, height = 0;
    };
    /// Those of the last frame, from the lowest.
    std::vector<Quad> quads;
    /// How often it was given a picture, of whatever kind.
    int givenPictures = 0;
};
