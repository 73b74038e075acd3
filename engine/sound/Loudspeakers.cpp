#include "engine/sound/Loudspeakers.h"

#include <AL/alc.h>
#include <AL/alext.h>

#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/sound/SoundSystem.h"
#include "engine/sound/SoundVoices.h"

namespace {

/// A battle adds up to more than full scale, which would crackle.
constexpr int Limited[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};

/// Feeds the device from a thread of its own, so that music goes on while a frame takes long.
class Loudspeakers : public SoundDevice {
public:
    Loudspeakers() : thread([this] { Run(); }) {}
    ~Loudspeakers() override {
        {
            const std::lock_guard lock(mutex);
            isOver = true;
        }
        changed.notify_one();
        thread.join();
    }

    void Play(std::vector<HeardSound> heard) override {
        {
            const std::lock_guard lock(mutex);
            sounds = std::move(heard);
            isChanged = true;
        }
        changed.notify_one();
    }

    void UseHeadphones(bool on) override {
        const std::lock_guard lock(mutex);
        hasHeadphones = on;
    }

private:
    using Clock = std::chrono::steady_clock;

    void Run() {
        std::unique_ptr<SoundVoices> voices = Open();
        Clock::time_point lastTry = Clock::now();
        std::unique_lock lock(mutex);
        while (!isOver) {
            const std::vector<HeardSound> now = sounds;
            isChanged = false;
            const bool areInEars = hasHeadphones;
            lock.unlock();
            if ((!voices || !voices->AreHeard()) && Clock::now() - lastTry > std::chrono::seconds(2)) {
                voices.reset();
                voices = Open();
                lastTry = Clock::now();
            }
            if (voices) {
                voices->UseHeadphones(areInEars);
                voices->Play(now);
            }
            lock.lock();
            changed.wait_for(lock, std::chrono::milliseconds(50), [&] { return isChanged || isOver; });
        }
    }

    /// Null when there are none now: some devices can be opened, and then take no sounds.
    static std::unique_ptr<SoundVoices> Open() {
        ALCdevice* const device = HasSoundSystem() ? alcOpenDevice(nullptr) : nullptr;
        try {
            return device ? std::make_unique<SoundVoices>(device, Limited) : nullptr;
        } catch (const std::runtime_error&) {
            return nullptr;
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::vector<HeardSound> sounds;
    bool isChanged = false;
    bool hasHeadphones = false;
    bool isOver = false;
    std::thread thread;
};

/// The library reads the player's files first, and would let the game's overrule them.
bool HasOwnSettings() {
    const char* const home = std::getenv("HOME");
    const char* const chosen = std::getenv("XDG_CONFIG_HOME");
    const std::filesystem::path house(home ? home : "");
    const std::filesystem::path folder =
        chosen && *chosen ? std::filesystem::path(chosen) : house / ".config";
    std::error_code unreadable;
    return std::filesystem::exists(folder / "alsoft.conf", unreadable) ||
           std::filesystem::exists(house / ".alsoftrc", unreadable);
}

}  // namespace

std::shared_ptr<SoundDevice> OpenLoudspeakers(SoundDelay delay) {
    // The library reads its settings once, before its first device. A player's own choice holds.
    const char* settings = delay == SoundDelay::Short ? "sounds/short-delay.conf" : "sounds/safe-delay.conf";
    if (!HasOwnSettings())
        setenv("ALSOFT_CONF", Game::Current()->content.PathOf(settings).c_str(), false);
    // It would tell at each try that there is still no device.
    setenv("ALSOFT_LOGLEVEL", "0", false);
    return std::make_shared<Loudspeakers>();
}
