/*
 * Writes what is heard into several sound files and a list, at the pace of the game's frames. Each
 * `Play` first updates the list, then renders as many whole moments as the frame time allows into
 * every track, each with its own recorder and file. A hearing stays in `hearings` while its number
 * is among the sounds heard, and becomes a line of the list once it is gone or the tape ends.
 */
#include "engine/sound/SoundTape.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/log/Log.h"
#include "engine/sound/SoundRecorder.h"
#include "engine/sound/WaveFile.h"
#include "engine/text/Utf8.h"

SoundTape::SoundTape(const std::string& file, const std::vector<std::string>& groups)
    : folder(Game::Current()->content.PathOf("sounds/")) {
    const std::filesystem::path path = file;
    // "out/battle.wav" becomes "out/battle", to which the other files add their endings.
    const std::string stem = (path.parent_path() / path.stem()).string();
    const auto add = [&](const std::string& name, bool isLimited, auto takes) {
        tracks.push_back({takes, std::make_unique<SoundRecorder>(isLimited),
                          std::make_unique<WaveFile>(name, SoundRecorder::Rate)});
    };
    add(file, true, [](const std::string&) { return true; });
    for (const std::string& group : groups)
        add(stem + "-" + LowerCase(group) + ".wav", false,
            [=](const std::string& other) { return other == group; });
    add(stem + "-rest.wav", false,
        [=](const std::string& other) { return std::ranges::count(groups, other) == 0; });
    list.open(stem + ".csv");
    list << "number,begin,end,sound,group,level,missing\n";
    // Flushed at once, so that a file that can't be written is noticed here and not at the end.
    if (!list.flush())
        throw std::runtime_error("The list " + stem + ".csv can't be written.");
}

SoundTape::~SoundTape() {
    // What still sounds at the end has no line yet.
    for (const auto& [number, hearing] : hearings)
        Write(hearing);
}

void SoundTape::Play(std::vector<HeardSound> heard) {
    List(heard);
    const double seconds = Game::Current()->clock.RealFrameTime();
    now += seconds;
    owed += seconds;
    const auto moments = static_cast<int>(owed * SoundRecorder::Rate);
    // The fraction of a moment is carried over, or sound and game would drift apart. A frame of
    // 0.0101 seconds is 445.41 moments: 445 are recorded and 0.41 stays owed.
    owed -= static_cast<double>(moments) / SoundRecorder::Rate;
    if (isBroken || Render(heard, static_cast<float>(moments) / SoundRecorder::Rate))
        return;
    isBroken = true;
    LogError("The recording can't be written further. Is the disk full?");
}

void SoundTape::UseHeadphones(bool on) {
    for (const Track& track : tracks)
        track.recorder->UseHeadphones(on);
}

bool SoundTape::Render(const std::vector<HeardSound>& heard, float seconds) {
    return std::ranges::all_of(tracks, [&](const Track& track) {
        std::vector<HeardSound> taken;
        std::ranges::copy_if(heard, std::back_inserter(taken), track.takes, &HeardSound::group);
        track.recorder->Play(std::move(taken));
        return track.file->Write(track.recorder->Record(seconds));
    });
}

void SoundTape::List(const std::vector<HeardSound>& heard) {
    for (const HeardSound& sound : heard) {
        const auto [found, isNew] = hearings.try_emplace(sound.number, Hearing{sound, now, now});
        Hearing& hearing = found->second;
        // It stays for a moment when it is over.
        if (sound.time != hearing.sound.time)
            hearing.end = now;
        // Kept aside, as the next line overwrites it with the level of this frame.
        const float highest = std::max(hearing.sound.level, sound.level);
        hearing.sound = sound;
        hearing.sound.level = highest;
    }
    std::erase_if(hearings, [&](const auto& entry) {
        const auto& [number, hearing] = entry;
        const bool isHeard = std::ranges::count(heard, number, &HeardSound::number) > 0;
        if (!isHeard)
            Write(hearing);
        return !isHeard;
    });
}

void SoundTape::Write(const Hearing& hearing) {
    const HeardSound& sound = hearing.sound;
    const std::string name = sound.path.starts_with(folder) ? sound.path.substr(folder.size()) : sound.path;
    double missing = 0;
    // Backwards, what is left is the way to the start. Forwards, a sound of 4 seconds stopped at 1
    // misses 3. A loop has no end to miss.
    if (!sound.loops)
        missing = sound.pitch < 0 ? sound.time : sound.length - sound.time;
    list << sound.number << ',' << hearing.begin << ',' << hearing.end << ','
         << name.substr(0, name.rfind('.')) << ',' << sound.group << ',' << sound.level << ','
         << std::max(missing, 0.0) << '\n';
}
