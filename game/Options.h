#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/maths/Vector.h"

/// What the command line asks the program to do. `./play --help` explains the options to people.
struct Options {
    enum class Task { Play, Headless, Look, Check, Bake };

    Task task = Task::Play;
    /// To start with, to bake or to draw; a template too when it is to be drawn.
    std::string scene = "SceneLoader";
    /// How much game time passes: the whole headless run, or what happens before the picture.
    float seconds = 0;

    /// The file of a script that plays in place of a person, by mouse and keys or with a headset.
    std::string script;
    bool withHeadset = false;
    /// Of that headset, by the name that OpenXR has for them.
    std::string controllers = "oculus/touch_controller";

    /// Where a headless script keeps the player's progress; in a folder that is gone afterwards when empty.
    std::string data;

    /// A sound file, or "tone", in place of the microphone.
    std::string microphone;

    std::string picture;
    int width = 1280;
    int height = 720;
    struct View {
        Vector3 from, at;
    };
    /// The scene's own camera when there is none.
    std::optional<View> view;
    /// The path of an object: the cameras at and below it draw, side by side.
    std::string cameras;
    /// As without a graphics card.
    bool isPlain = false;
};

/// Throws `std::invalid_argument`, which says what to change.
Options ReadOptions(const std::vector<std::string>& arguments);
