/*
 * Lets two peers in one room send good and bad sounds, and checks through a listening device that
 * both hear just the good ones, at the right level.
 */
#include "game/spares/things/NetworkAudio.h"

#include <gmock/gmock.h>

#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Create.h"
#include "engine/sound/Sounds.h"
#include "game/Classes.h"

namespace {

// Its table has one sound, with the number 5; other names get -1.
class Noises : public NetworkAudio {
public:
    static void Describe(ClassOf<Noises>& it) { it.Inherits<NetworkAudio>(); }

private:
    int GetClipId(const Sound& clip) const override { return GetClipId(clip.name); }
    int GetClipId(const std::string& name) const override { return name == "battle/explosion" ? 5 : -1; }
    Sound GetClip(int clipId) const override { return {clipId == 5 ? "battle/explosion" : ""}; }
};

struct Listener : SoundDevice {
    // Levels are kept by the sound's number, so one that is reported again and again counts once.
    void Play(std::vector<HeardSound> heard) override {
        for (const HeardSound& sound : heard)
            levels[sound.number] = sound.level;
    }
    std::map<std::uint64_t, float> levels;
};

TEST(NetworkAudio, AllHearAKnownSoundOnceAndNeverLouderThanItIs) {
    TestPeers peers(AllClasses(), CONTENT_FOLDER);
    TestGame& ann = peers.AddInRoom("Ann");
    TestGame& bob = peers.AddInRoom("Bob");
    // No Noises exists yet, so this has to pass without effect.
    ann.Do([] { NetworkAudio::SendPlayClipAtPoint(5, {}, 1); });

    std::vector<std::shared_ptr<Listener>> listeners;
    for (TestGame* game : {&ann, &bob})
        game->Do([&] {
            sounds->device = listeners.emplace_back(std::make_shared<Listener>());
            // Has no view and is created first; the next one must take its place as the instance.
            CreateEmpty("Replaced")->Add<Noises>();
            CreateEmpty("Noises", {.prepare = [](SceneObject& made) {
                            made.Add<NetworkView>()->id = 100;
                            made.Add<Noises>();
                        }});
        });
    // Only the first two may be heard. The others have an unknown name, a position that isn't
    // finite and a volume that isn't a number.
    bob.Do([] {
        NetworkAudio::SendPlayClipAtPoint(Sound{"battle/explosion"}, {}, 0.5f);
        NetworkAudio::SendPlayClipAtPoint("battle/explosion", {}, 1000);
        NetworkAudio::SendPlayClipAtPoint("battle/wind", {}, 1);
        NetworkAudio::SendPlayClipAtPoint(5, {NAN, 0, 0}, 1);
        NetworkAudio::SendPlayClipAtPoint(5, {}, NAN);
    });
    peers.Run(0.3f);
    for (const auto& listener : listeners) {
        ASSERT_EQ(listener->levels.size(), 2u);
        // The volume of 1000 is cut to 1, twice the 0.5 of the sound sent before it.
        EXPECT_FLOAT_EQ(listener->levels.rbegin()->second, listener->levels.begin()->second * 2);
    }
}

}  // namespace
