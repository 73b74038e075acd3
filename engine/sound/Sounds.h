#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Random.h"
#include "engine/sound/Mixer.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundDevice.h"

class Playback;

/// All that sounds in a game.
///
///     sounds->PlayAt({"effects/explosion"}, transform.Position(), 0.8f, "Weapons");
class Sounds : public System {
public:
    Sounds();
    ~Sounds() override;

    Mixer mixer;
    /// Without one the game is silent; sounds still take their time.
    std::shared_ptr<SoundDevice> device;
    /// Gets the same as the device, which it doesn't need.
    std::shared_ptr<SoundDevice> tape;
    /// In place of loudspeakers.
    bool hasHeadphones = false;

    /// Plays a sound once, which then belongs to no object.
    void PlayAt(const Sound& sound, Vector3 point, float volume = 1, const std::string& group = "");
    /// The same for one that comes from no place.
    void PlayInHead(const Sound& sound, const std::string& group = "");

    /// For sources: it plays once it was started. Null when there is no such sound, which is logged.
    std::shared_ptr<Playback> Begin(const Sound& sound);
    std::shared_ptr<Playback> Begin(std::shared_ptr<const LiveSound> sound);

    void Receive() override;
    void Present() override;

private:
    /// More at once can't be told apart, so only the loudest are heard.
    static constexpr std::size_t MostHeard = 64, MostOfOneSound = MostHeard / 4;

    struct Candidate {
        Playback* playback;
        float level, rank;
    };
    struct Takes {
        std::vector<std::string> paths;
        std::size_t last = 0;
    };

    /// The file itself, or one of NAME-2.ogg, NAME-3.ogg and so on beside it; never the same twice running.
    const std::string& TakeOf(const std::string& path);
    float LengthOf(const std::string& path);
    void FindEars();
    std::vector<Candidate> ChooseLoudest();
    /// Of many equal sounds that begin at once, all but two would only add up.
    bool IsDrowned(Playback& playback);
    float LevelOf(const Playback& playback) const;
    HeardSound Hear(const Playback& playback, float level) const;

    std::vector<std::shared_ptr<Playback>> playing;
    std::uint64_t count = 0;
    std::set<std::uint64_t> heardBefore;
    /// In seconds, by file.
    std::map<std::string, float> lengths;
    /// By the file that is asked for.
    std::map<std::string, Takes> takes;
    /// When one of a kind was begun the last two times, in real time.
    std::map<std::string, std::array<double, 2>> lastHeard;
    /// Apart from the game's, since what is heard must change nothing else.
    Random chance{1};
    // Where the ears were last.
    Vector3 earsPosition;
    Quaternion earsRotation;
};

inline PerGame<Sounds> sounds;
