#pragma once

#include <fstream>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/sound/SoundDevice.h"

class SoundRecorder;
class WaveFile;

/// Records a game in the game's own time, so that a slow machine leaves no gaps, until it is gone.
///
///     sounds->tape = std::make_shared<SoundTape>("battle.wav", std::vector<std::string>{"Music", "Speech"});
///
/// For measuring, `battle-music.wav` and `battle-speech.wav` have only what these groups play, and
/// `battle-rest.wav` all else. They are not limited as the mix is, so their peaks may be beyond full scale.
/// `battle.csv` has a line for each time that a sound was heard: its number, when that began and ended, its
/// name, group and highest level, and how many of its seconds were cut off.
class SoundTape : public SoundDevice {
public:
    /// Throws, naming the file, when one can't be written.
    SoundTape(const std::string& file, const std::vector<std::string>& groups);
    ~SoundTape() override;

    void Play(std::vector<HeardSound> heard) override;
    void UseHeadphones(bool on) override;

private:
    /// Of the sounds in some groups.
    struct Track {
        std::function<bool(const std::string& group)> takes;
        std::unique_ptr<SoundRecorder> recorder;
        std::unique_ptr<WaveFile> file;
    };
    struct Hearing {
        HeardSound sound;
        double begin = 0, end = 0;
    };

    bool Render(const std::vector<HeardSound>& heard, float seconds);
    void List(const std::vector<HeardSound>& heard);
    void Write(const Hearing& hearing);

    /// Of all sounds.
    const std::string folder;
    std::vector<Track> tracks;
    std::ofstream list;
    std::map<std::uint64_t, Hearing> hearings;
    /// In seconds since it began, and how much of them is not yet recorded.
    double now = 0, owed = 0;
    bool isBroken = false;
};
