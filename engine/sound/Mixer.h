#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

template <class T>
class ClassOf;

/// Sounds that are made louder, softer or duller together; an entry of `content/sounds/mixer.json`.
struct MixerGroup {
    /// Leaves all frequencies as they are.
    static constexpr float Open = 22000;

    std::string name;
    /// The group, further up in the list, that this one is a part of.
    std::string partOf;
    /// The groups, anywhere in the list, that are to be understood: while one of them is heard, this one is
    /// softer, but for those parts of it.
    std::vector<std::string> givesWayTo;
    /// In decibels.
    float volume = 0;
    /// In hertz; what is higher fades.
    float lowPass = Open;
    // The names by which the game changes the two.
    std::string volumeName;
    std::string lowPassName;
    /// How far it has given way, from 0 to 1.
    float wayGiven = 0;

    static void Describe(ClassOf<MixerGroup>& it);
};

/// Where all sounds of a game come together.
///
///     sounds->mixer.Set("MusicVolume", DecibelsOf(0.5f));
class Mixer {
public:
    explicit Mixer(std::vector<MixerGroup> groups = {});

    void Set(std::string_view name, float value);
    /// None when there is no such name.
    std::optional<float> Get(std::string_view name);

    /// To be told in each frame which groups are heard. The others make room quickly, and come back softly.
    void GiveWay(const std::function<bool(const std::string& group)>& isHeard, float seconds);

    bool Has(std::string_view group) const { return Find(group) != nullptr; }
    /// What the group and all that it is a part of make of a sound. Without a known name it is the first
    /// group.
    struct Change {
        float level = 1;
        float lowPass = MixerGroup::Open;
    };
    Change Through(std::string_view group) const;

private:
    const MixerGroup* Find(std::string_view group) const;
    float* FindValue(std::string_view name);
    bool IsWithin(const MixerGroup* group, std::string_view name) const;

    std::vector<MixerGroup> groups;
};
