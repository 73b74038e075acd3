#pragma once

#include <string>

/// How something sounds.
struct SoundSettings {
    float volume = 1;
    /// How fast it plays, and so how high; below 0 it plays backwards.
    float pitch = 1;
    bool muted = false;
    /// A group of the mixer.
    std::string group;

    /// 0 sounds the same wherever the ears are, 1 comes from its place and fades with the distance.
    float spatial = 0;
    /// In metres: up to there it is as loud as it can be, and from here on silent. Between them it gets
    /// softer and duller, as out of doors.
    float nearest = 1;
    float farthest = 50;
    /// It only gets softer, and evenly: for what is heard from near by.
    bool fadesEvenly = false;
};
