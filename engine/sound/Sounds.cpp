/*
 * Keeps every sound that plays as a Playback and tells the devices which of them are heard. Begin
 * adds one to the list under a number of its own, Receive moves their time on and lets mixer
 * groups give way, and Present follows their places, ranks them by level at the ears and hands one
 * list to tape and device alike. Time passes in Receive without a device too, so a silent game
 * behaves the same. What was heard in one Present is remembered for the next, where it counts in
 * favour of the same sounds.
 */
#include "engine/sound/Sounds.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "engine/content/Content.h"
#include "engine/objects/Find.h"
#include "engine/sound/Ears.h"
#include "engine/sound/Playback.h"
#include "engine/sound/SoundFile.h"

namespace {

// Without the file the mixer has no groups. Problems that the reader reports are logged, and the
// groups are used as far as they were read.
Mixer ReadMixer() {
    const std::string file = Game::Current()->content.PathOf("sounds/mixer.json");
    std::vector<MixerGroup> groups;
    if (std::filesystem::exists(file)) {
        Reader reader(Reader::Unknown::Report);
        TypeOf<std::vector<MixerGroup>>().Read(&groups, Content::Read(file), reader);
        for (const std::string& problem : reader.Problems())
            LogError(file + ": " + problem);
    }
    return Mixer(std::move(groups));
}

/// From 0, too far to be heard, to 1.
float Nearness(const SoundSettings& settings, float distance) {
    // The lower limit keeps the division sound when both distances are equal. With nearest 3 and
    // farthest 23, a distance of 13 gives 10 / 20 = 0.5.
    const float fading = std::max(settings.farthest - settings.nearest, 0.001f);
    return std::clamp((settings.farthest - distance) / fading, 0.0f, 1.0f);
}

/// The same for "impact.ogg", "impact-1.ogg" and "impact-2.ogg", which are one sound to the ear.
std::string KindOf(const std::string& path) {
    const std::string name = path.substr(0, path.size() - std::string_view(SoundKind::Ending).size());
    // Finds the last character that is no digit. Only a hyphen with digits after it is cut off:
    // "impact-12" becomes "impact", while "impact2" and "impact-" stay whole.
    const std::size_t end = name.find_last_not_of("0123456789");
    return end != name.npos && end + 1 < name.size() && name[end] == '-' ? name.substr(0, end) : name;
}

}  // namespace

Sounds::Sounds() : mixer(ReadMixer()) {}

Sounds::~Sounds() {
    // The device is shared and may outlive this object, so an empty list tells it that nothing is
    // to be heard any more.
    if (device)
        device->Play({});
}

// The playback is kept alive by the list alone, as nobody else holds it. Its settings and place
// are set before it starts.
void Sounds::PlayAt(const Sound& sound, Vector3 point, float volume, const std::string& group) {
    if (const std::shared_ptr<Playback> playback = Begin(sound)) {
        playback->settings = {.volume = volume, .group = group, .spatial = 1, .nearest = 3};
        playback->place = point;
        playback->Start();
    }
}

void Sounds::PlayInHead(const Sound& sound, const std::string& group) {
    if (const std::shared_ptr<Playback> playback = Begin(sound)) {
        playback->settings = {.group = group};
        playback->Start();
    }
}

std::shared_ptr<Playback> Sounds::Begin(const Sound& sound) {
    if (sound.IsNone())
        return nullptr;
    const std::string wanted = Game::Current()->content.PathOf(sound.File());
    // The path refers into `takes`, whose lists don't change once they are filled, so it stays
    // valid here.
    const std::string& path = TakeOf(wanted);
    const float length = LengthOf(path);
    // A length of 0 marks a file that couldn't be read, which LengthOf has logged.
    if (length == 0)
        return nullptr;
    playing.push_back(std::make_shared<Playback>(++count, path, length));
    // The kind comes from the wanted file, not from the chosen take, so that all takes share one
    // limit.
    playing.back()->kind = KindOf(wanted);
    return playing.back();
}

// A live sound has neither file nor kind, and so is left out of the limits for equal sounds.
std::shared_ptr<Playback> Sounds::Begin(std::shared_ptr<const LiveSound> sound) {
    playing.push_back(std::make_shared<Playback>(++count, "", 1));
    playing.back()->live = std::move(sound);
    return playing.back();
}

void Sounds::Receive() {
    const float seconds = Game::Current()->clock.RealFrameTime();
    for (const auto& playback : playing)
        playback->Advance(seconds);
    // Erased only after all have advanced, so that those which ended in this frame no longer hold
    // other groups down.
    std::erase_if(playing, [](const auto& playback) { return playback->IsForgotten(); });
    const auto isHeard = [&](const std::string& group) {
        return std::ranges::any_of(playing, [&](const auto& playback) {
            // Between two words it stays quiet.
            return playback->settings.group == group && !playback->IsWaiting() && !playback->IsForgotten();
        });
    };
    mixer.GiveWay(isHeard, seconds);
}

void Sounds::Present() {
    for (const auto& playback : playing)
        playback->Follow();
    if (!device && !tape)
        return;
    // Must come before the choice, since levels are measured from the ears.
    FindEars();
    std::vector<HeardSound> heard;
    const std::vector<Candidate> chosen = ChooseLoudest();
    // Cleared only now, because ChooseLoudest still needs the numbers of the last time.
    heardBefore.clear();
    for (const Candidate& candidate : chosen) {
        heard.push_back(Hear(*candidate.playback, candidate.level));
        heardBefore.insert(candidate.playback->number);
    }
    for (const auto& listener : {tape, device})
        if (listener) {
            listener->UseHeadphones(hasHeadphones);
            listener->Play(heard);
        }
}

std::vector<Sounds::Candidate> Sounds::ChooseLoudest() {
    std::vector<Candidate> candidates;
    for (const auto& playback : playing) {
        if (playback->IsWaiting() || playback->IsForgotten() || playback->settings.pitch == 0)
            continue;
        // Those that are heard already stay until others are clearly louder, or they would take turns.
        const float level = LevelOf(*playback), bonus = heardBefore.contains(playback->number) ? 1.5f : 1;
        if (level > 0.001f)
            candidates.push_back({playback.get(), level, level * bonus});
    }
    // Sorted by rank, not by level: one already heard at 0.5 ranks at 0.75 and stays ahead of a
    // new one at 0.7. The level that is played has no such bonus.
    std::ranges::sort(candidates, std::greater(), &Candidate::rank);
    std::unordered_map<std::string_view, std::size_t> counts;
    std::size_t count = 0;
    // Goes from the highest rank down, so the loudest use up the limits first.
    std::erase_if(candidates, [&](const Candidate& candidate) {
        Playback& playback = *candidate.playback;
        // The order of these tests matters. IsDrowned notes the time of a new sound, so it isn't
        // asked once 64 are heard, and a drowned sound doesn't count among the 16 of its kind.
        const bool isHeard = count < MostHeard && !IsDrowned(playback) &&
                             (playback.live || counts[playback.kind]++ < MostOfOneSound);
        count += isHeard;
        return !isHeard;
    });
    return candidates;
}

bool Sounds::IsDrowned(Playback& playback) {
    constexpr double AtOnce = 0.05;
    // Judged only when first asked; the answer is then kept in the playback. Loops and live sounds
    // skip the test.
    if (std::exchange(playback.isNew, false) && !playback.loops && !playback.live) {
        std::array<double, 2>& last =
            lastHeard.try_emplace(playback.kind, std::array{-1.0, -1.0}).first->second;
        const double now = Game::Current()->clock.RealNow();
        // The older of the two times decides. After starts at 10.00 and 10.01, one at 10.02 is
        // drowned, being before 10.05, and isn't noted itself; one at 10.06 is heard again.
        playback.isDrowned = now < last.front() + AtOnce;
        if (!playback.isDrowned)
            last = {last.back(), now};
    }
    return playback.isDrowned;
}

const std::string& Sounds::TakeOf(const std::string& path) {
    auto& [paths, last] = takes[path];
    // The disk is searched once for each wanted file, so takes that are added later go unnoticed.
    if (paths.empty()) {
        const std::string name = path.substr(0, path.size() - std::string_view(SoundKind::Ending).size());
        std::string next = path;
        // The file itself is listed even if it doesn't exist, so the list is never empty. The
        // search ends at the first gap: without NAME-3, NAME-4 isn't found.
        do {
            paths.push_back(next);
            next = name + "-" + std::to_string(paths.size() + 1) + SoundKind::Ending;
        } while (std::filesystem::exists(next));
    }
    if (const int count = static_cast<int>(paths.size()); count > 1)
        last = (last + static_cast<std::size_t>(chance.Int(1, count))) % paths.size();
    return paths[last];
}

float Sounds::LengthOf(const std::string& path) {
    // A new entry starts at 0 and keeps that when reading fails, so a bad file is opened and
    // logged only once.
    const auto [length, isNew] = lengths.try_emplace(path);
    if (isNew)
        try {
            length->second = SoundFile(path).Seconds();
        } catch (const std::exception& error) {
            LogError(error.what());
        }
    return length->second;
}

void Sounds::FindEars() {
    // Without ears in the game, the last place and rotation stay in use.
    if (const Ref<Ears> ears = FindFirst<Ears>()) {
        earsPosition = ears->transform.Position();
        earsRotation = ears->transform.Rotation();
    }
}

float Sounds::LevelOf(const Playback& playback) const {
    const SoundSettings& settings = playback.settings;
    if (settings.muted)
        return 0;
    const float distance = Distance(playback.place, earsPosition);
    // Beyond the nearest distance, the power law is multiplied by four times the nearness, at most
    // 1, so that the last quarter of the way fades to nothing. Up to the nearest distance no
    // division takes place, which matters at distance 0.
    const float nearness = Nearness(settings, distance);
    // In open air it would be halved with each doubling; a game's distances are shorter than they look.
    const float left = settings.fadesEvenly || distance <= settings.nearest
                           ? nearness
                           : std::pow(settings.nearest / distance, 0.6f) * std::min(4 * nearness, 1.0f);
    // `spatial` blends between full level and the level left by distance: with 0.4 left and a
    // spatial of 0.5, it is 1 - 0.6 * 0.5 = 0.7.
    return settings.volume * mixer.Through(settings.group).level * (1 + (left - 1) * settings.spatial);
}

HeardSound Sounds::Hear(const Playback& playback, float level) const {
    constexpr float FromAfar = 3000;
    const SoundSettings& settings = playback.settings;
    // Turned into the ears' own frame, so that the direction is relative to the head.
    const Vector3 way = earsRotation.Inverse() * (playback.place - earsPosition);
    const float distance = way.Length();
    // The exponent for the low-pass: 0 leaves it open, 1 brings it down to 3000. The mixer's own
    // low-pass holds if it is lower.
    const float airs = settings.fadesEvenly ? 0 : (1 - Nearness(settings, distance)) * settings.spatial;
    // The length of the direction tells how clearly the sound has a side. At a distance of 0.1 and
    // a spatial of 1 it is 0.1 / 0.25 = 0.4; from 0.25 on it equals `spatial`.
    return {.number = playback.number,
            .path = playback.path,
            .group = settings.group,
            .time = playback.Time(),
            .length = playback.length,
            .loops = playback.loops,
            .pitch = settings.pitch,
            .level = level,
            .lowPass = std::min(mixer.Through(settings.group).lowPass,
                                MixerGroup::Open * std::pow(FromAfar / MixerGroup::Open, airs)),
            // What is at the head itself comes from no side.
            .direction = way / std::max(distance, 0.25f) * settings.spatial,
            .live = playback.live};
}
