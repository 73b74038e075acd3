/*
 * Works out how loud and how dull a sound becomes on its way through groups within groups. They
 * lie in one list, each behind the group it is a part of, and are looked up by name. Set changes
 * their values, GiveWay moves `wayGiven` a little in each frame, and Through reads both while it
 * walks from a group to the outermost one.
 */
#include "engine/sound/Mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/classes/ClassOf.h"
#include "engine/log/Log.h"
#include "engine/sound/Decibels.h"

void MixerGroup::Describe(ClassOf<MixerGroup>& it) {
    it.Field("name", &MixerGroup::name);
    it.Field("partOf", &MixerGroup::partOf);
    it.Field("givesWayTo", &MixerGroup::givesWayTo);
    it.Field("volume", &MixerGroup::volume);
    it.Field("lowPass", &MixerGroup::lowPass);
    it.Field("volumeName", &MixerGroup::volumeName);
    it.Field("lowPassName", &MixerGroup::lowPassName);
}

Mixer::Mixer(std::vector<MixerGroup> listed) {
    for (MixerGroup& group : listed) {
        // Only groups further up count, so none can be a part of itself.
        if (!group.partOf.empty() && !Has(group.partOf)) {
            LogError("The mixer has no group " + group.partOf + " above " + group.name);
            group.partOf.clear();
        }
        // Has sees only what was pushed before, so each step along `partOf` leads further up the
        // list and the walks in Through and IsWithin come to an end.
        groups.push_back(std::move(group));
    }
}

void Mixer::Set(std::string_view name, float value) {
    float* found = FindValue(name);
    // A volume that is not a number would silence the group, since LevelOf finds it not above the
    // silent level.
    if (found && !std::isnan(value))
        *found = value;
    else
        LogWarning("The mixer can't set " + std::string(name) + " to " + std::to_string(value));
}

std::optional<float> Mixer::Get(std::string_view name) {
    const float* found = FindValue(name);
    return found ? std::optional(*found) : std::nullopt;
}

void Mixer::GiveWay(const std::function<bool(const std::string& group)>& isHeard, float seconds) {
    constexpr float SecondsToGive = 0.1f, SecondsToReturn = 0.5f;
    for (MixerGroup& group : groups) {
        const bool gives = std::ranges::any_of(group.givesWayTo, isHeard);
        // A frame of 0.02 seconds adds 0.2 while giving way, but takes only 0.04 when returning.
        const float change = gives ? seconds / SecondsToGive : -seconds / SecondsToReturn;
        group.wayGiven = std::clamp(group.wayGiven + change, 0.0f, 1.0f);
    }
}

Mixer::Change Mixer::Through(std::string_view name) const {
    const MixerGroup* own = Find(name);
    if (!own && !groups.empty())
        own = &groups.front();
    constexpr float WayInDecibels = 8;
    Change change;
    for (const MixerGroup* group = own; group; group = Find(group->partOf)) {
        // Asks about the group where the walk began, not the one it has reached: a part that
        // others give way to isn't softened by its own parent.
        const bool isToBeHeard = std::ranges::any_of(
            group->givesWayTo, [&](const std::string& other) { return IsWithin(own, other); });
        const bool gives = group->wayGiven > 0 && !isToBeHeard;
        // Levels multiply as decibels add. Fully given way, a group at 0 decibels has LevelOf(-8),
        // about 0.4.
        change.level *= LevelOf(group->volume - (gives ? WayInDecibels * group->wayGiven : 0));
        change.lowPass = std::min(change.lowPass, group->lowPass);
    }
    return change;
}

bool Mixer::IsWithin(const MixerGroup* group, std::string_view name) const {
    while (group && group->name != name)
        group = Find(group->partOf);
    return group;
}

const MixerGroup* Mixer::Find(std::string_view name) const {
    const auto found = std::ranges::find(groups, name, &MixerGroup::name);
    return name.empty() || found == groups.end() ? nullptr : &*found;
}

float* Mixer::FindValue(std::string_view name) {
    for (MixerGroup& group : groups) {
        if (!name.empty() && group.volumeName == name)
            return &group.volume;
        if (!name.empty() && group.lowPassName == name)
            return &group.lowPass;
    }
    return nullptr;
}
