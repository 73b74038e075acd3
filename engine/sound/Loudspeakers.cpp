#include "engine/sound/Loudspeakers.h"

#include <AL/alc.h>
#include <AL/alext.h>

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/sound/SoundVoices.h"

namespace {

/// A battle adds up to more than full scale, which would crackle.
constexpr int Limited[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};

/// Feeds the device from a thread of its own, so that music goes on while a frame takes long.
class Loudspeakers : public SoundDevice {
public:
    explicit Loudspeakers(ALCdevice* device) : voices(device, Limited), thread([this] { Run(); }) {}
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
    void Run() {
        std::unique_lock lock(mutex);
        while (!isOver) {
            const std::vector<HeardSound> now = sounds;
            isChanged = false;
            const bool areInEars = hasHeadphones;
            lock.unlock();
            voices.UseHeadphones(areInEars);
            voices.Play(now);
            lock.lock();
            changed.wait_for(lock, std::chrono::milliseconds(50), [&] { return isChanged || isOver; });
        }
    }

    SoundVoices voices;
    std::mutex mutex;
    std::condition_variable changed;
    std::vector<HeardSound> sounds;
    bool isChanged = false;
    bool hasHeadphones = false;
    bool isOver = false;
    std::thread thread;
};

}  // namespace

std::shared_ptr<SoundDevice> OpenLoudspeakers() {
    ALCdevice* device = alcOpenDevice(nullptr);
    return device ? std::make_shared<Loudspeakers>(device) : nullptr;
}
