/*
 * Finds out whether sound can be played here, by trying a PulseAudio server first and then ALSA's
 * default device. A yes is kept for the rest of the process, but a no is not, so each later call
 * looks again and notices a server or device that has come since.
 */
#include "engine/sound/SoundSystem.h"

#include <alsa/asoundlib.h>
#include <pulse/context.h>
#include <pulse/mainloop.h>

#include <atomic>
#include <cstdlib>
#include <memory>

namespace {

bool HasServer() {
    const std::unique_ptr<pa_mainloop, decltype(&pa_mainloop_free)> loop(pa_mainloop_new(), pa_mainloop_free);
    const std::unique_ptr<pa_context, decltype(&pa_context_unref)> context(
        pa_context_new(pa_mainloop_get_api(loop.get()), "Keltars"), pa_context_unref);
    // It must not start a server itself, only find one that runs.
    if (pa_context_connect(context.get(), nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr) < 0)
        return false;
    const auto state = [&] { return pa_context_get_state(context.get()); };
    // Connecting goes on in the background; each round waits for news until the context is ready
    // or has failed.
    while (PA_CONTEXT_IS_GOOD(state()) && state() != PA_CONTEXT_READY &&
           pa_mainloop_iterate(loop.get(), true, nullptr) >= 0) {
    }
    const bool isThere = state() == PA_CONTEXT_READY;
    pa_context_disconnect(context.get());
    return isThere;
}

void KeepQuiet(const char*, int, const char*, int, const char*, ...) {}

bool HasDevice() {
    // ALSA would print its errors to the terminal by default.
    snd_lib_error_set_handler(KeepQuiet);
    snd_pcm_t* device = nullptr;
    if (snd_pcm_open(&device, "default", SND_PCM_STREAM_PLAYBACK, SND_PCM_NONBLOCK) < 0)
        return false;
    snd_pcm_close(device);
    return true;
}

}  // namespace

bool HasSoundSystem() {
    // From then on the library has chosen, and its device may be in use.
    static std::atomic<bool> wasThere = false;
    // Whoever names the library's drivers may mean one that needs neither.
    if (!wasThere)
        wasThere = std::getenv("ALSOFT_DRIVERS") || HasServer() || HasDevice();
    return wasThere;
}
