#include "engine/sound/Sounds.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>

#include "engine/content/Content.h"
#include "engine/objects/Find.h"
#include "engine/sound/Ears.h"
#include "engine/sound/Playback.h"
#include "engine/sound/SoundFile.h"

namespace {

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

}  // namespace

Sounds::Sounds() : mixer(ReadMixer()) {}

Sounds::~Sounds() {
    if (device)
        device->Play({});
}

void Sounds::PlayAt(const Sound& sound, Vector3 point, float volume, const std::string& group) {
    if (const std::shared_ptr<Playback> playback = Begin(sound)) {
        playback->settings = {.volume = volume, .group = group, .spatial = 1};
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
    const std::string& path = TakeOf(Game::Current()->content.PathOf(sound.File()));
    const float length = LengthOf(path);
    if (length == 0)
        return nullptr;
    return playing.emplace_back(std::make_shared<Playback>(++count, path, length));
}

std::shared_ptr<Playback> Sounds::Begin(std::shared_ptr<const LiveSound> sound) {
    playing.push_back(std::make_shared<Playback>(++count, "", 1));
    playing.back()->live = std::move(sound);
    return playing.back();
}

void Sounds::Receive() {
    const float seconds = Game::Current()->clock.RealFrameTime();
    for (const auto& playback : playing)
        playback->Advance(seconds);
    std::erase_if(playing, [](const auto& playback) { return playback->IsForgotten(); });
    const auto isHeard = [&](const std::string& group) {
        return std::ranges::any_of(playing, [&](const auto& playback) {
            return playback->settings.group == group && !playback->IsWaiting() && !playback->IsOver();
        });
    };
    mixer.GiveWay(isHeard, seconds);
}

void Sounds::Present() {
    for (const auto& playback : playing)
        playback->Follow();
    if (!device && !tape)
        return;
    FindEars();
    std::vector<HeardSound> heard;
    for (const auto& playback : playing)
        if (!playback->IsWaiting() && !playback->IsForgotten())
            if (const HeardSound sound = Hear(*playback); sound.level > 0.001f && sound.pitch != 0)
                heard.push_back(sound);
    if (heard.size() > MostHeard) {
        // Those that are heard already stay until others are clearly louder, or they would take turns.
        const auto rank = [&](const HeardSound& sound) {
            return sound.level * (heardBefore.contains(sound.number) ? 1.5f : 1);
        };
        std::ranges::nth_element(heard, heard.begin() + MostHeard, std::greater(), rank);
        heard.resize(MostHeard);
    }
    heardBefore.clear();
    for (const HeardSound& sound : heard)
        heardBefore.insert(sound.number);
    if (tape)
        tape->Play(heard);
    if (device)
        device->Play(std::move(heard));
}

const std::string& Sounds::TakeOf(const std::string& path) {
    auto& [paths, last] = takes[path];
    if (paths.empty()) {
        const std::string name = path.substr(0, path.size() - std::string_view(SoundKind::Ending).size());
        std::string next = path;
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
    const auto [found, isNew] = lengths.try_emplace(path);
    if (isNew)
        try {
            found->second = SoundFile(path).Seconds();
        } catch (const std::exception& error) {
            LogError(error.what());
        }
    return found->second;
}

void Sounds::FindEars() {
    if (const Ref<Ears> ears = FindFirst<Ears>()) {
        earsPosition = ears->transform.Position();
        earsRotation = ears->transform.Rotation();
    }
}

HeardSound Sounds::Hear(const Playback& playback) const {
    const SoundSettings& settings = playback.settings;
    const Vector3 way = earsRotation.Inverse() * (playback.place - earsPosition);
    const float distance = way.Length();
    const float fading = std::max(settings.farthest - settings.nearest, 0.001f);
    const float nearness = std::clamp((settings.farthest - distance) / fading, 0.0f, 1.0f);
    const Mixer::Change change = mixer.Through(settings.group);
    return {.number = playback.number,
            .path = playback.path,
            .group = settings.group,
            .time = playback.Time(),
            .length = playback.length,
            .loops = playback.loops,
            .pitch = settings.pitch,
            .level =
                settings.muted ? 0 : settings.volume * change.level * (1 + (nearness - 1) * settings.spatial),
            .lowPass = change.lowPass,
            // What is at the head itself comes from no side.
            .direction = way / std::max(distance, 0.25f) * settings.spatial,
            .live = playback.live};
}
