/*
 * Tests the sound engine as a whole, from sources and mixer to what comes out of the device. The
 * fixture writes pure tones, encoded on the spot, and a mixer into a test game, and puts a head
 * with ears at x = 10. Most tests then set a device: a `SoundRecorder` when the samples matter, a
 * `Listing` when only the choice of sounds does, or real loudspeakers. Changes to the scene are
 * made inside `game.Do`, and `Step` or `Run` lets time pass afterwards. Expected values are worked
 * out from the tones and settings, so changing either changes the numbers.
 */
#include <gmock/gmock.h>
#include <vorbis/vorbisenc.h>

#include <cmath>
#include <cstring>
#include <numbers>
#include <set>

#include "engine/data/TemporaryFolder.h"
#include "engine/objects/Create.h"
#include "engine/sound/Classes.h"
#include "engine/sound/Decibels.h"
#include "engine/sound/Ears.h"
#include "engine/sound/Loudspeakers.h"
#include "engine/sound/Playback.h"
#include "engine/sound/SoundRecorder.h"
#include "engine/sound/SoundSource.h"
#include "engine/sound/SoundTape.h"
#include "engine/sound/Sounds.h"
#include "engine/testing/TestGame.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Loudspeakers that nobody hears; the library reads this when it is first used.
const int silent = setenv("ALSOFT_DRIVERS", "null", 1);

using Wave = std::function<float(float seconds)>;

/// A mono sound file.
std::string Encode(float seconds, const Wave& wave) {
    constexpr int Rate = 44100;
    vorbis_info info;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, 1, Rate, 0.6f);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    std::string file;
    ogg_page page;
    const auto write = [&](int (*next)(ogg_stream_state*, ogg_page*)) {
        while (next(&stream, &page) != 0) {
            file.append(reinterpret_cast<char*>(page.header), static_cast<std::size_t>(page.header_len));
            file.append(reinterpret_cast<char*>(page.body), static_cast<std::size_t>(page.body_len));
        }
    };
    ogg_packet packets[3];
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets)
        ogg_stream_packetin(&stream, &packet);
    // The three headers get pages of their own, since Vorbis in Ogg wants the sound to begin on a
    // fresh page.
    write(&ogg_stream_flush);

    const int count = static_cast<int>(std::lround(seconds * Rate));
    // With `<=`, a count that is a multiple of 1024 gets one more round of size 0, so the end is
    // reported there too. One second has 44100 samples: 43 full rounds and a last one of 68.
    for (int first = 0; first <= count; first += 1024) {
        const int size = std::min(1024, count - first);
        float* samples = vorbis_analysis_buffer(&state, 1024)[0];
        for (int i = 0; i < size; ++i)
            samples[i] = wave(static_cast<float>(first + i) / Rate);
        vorbis_analysis_wrote(&state, size);
        // Zero samples tell the encoder that the sound is over, and it then hands out the blocks
        // it has held back.
        if (size < 1024)
            vorbis_analysis_wrote(&state, 0);
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&state, &packets[0]) != 0)
                ogg_stream_packetin(&stream, &packets[0]);
            // This takes only pages that are full; the flush after the loop writes what remains.
            write(&ogg_stream_pageout);
        }
    }
    write(&ogg_stream_flush);
    // The info goes last, because the encoder's state refers to it until it is cleared itself.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

Wave Tone(float frequency) {
    // With a height of 0.5 its root mean square is about 0.35, which the limits of 0.2 in the
    // tests stay well below. The frequencies in use are whole numbers, so a clip of whole seconds
    // ends where its wave begins again and can loop smoothly.
    return
        [=](float seconds) { return 0.5f * std::sin(2 * std::numbers::pi_v<float> * frequency * seconds); };
}

struct Level {
    float left = 0, right = 0;
    // Adds the power of both ears, so moving a sound from the middle to one side doesn't change
    // it: 0.25 in each ear counts as much as 0.35 in one.
    float Both() const { return std::hypot(left, right); }
};

class SoundOfGame : public testing::Test {
protected:
    SoundOfGame() : game(Classes()) {
        game.Write("sounds/low.ogg", Encode(1, Tone(200)));
        game.Write("sounds/high.ogg", Encode(1, Tone(6000)));
        game.Write("sounds/long.ogg", Encode(4, Tone(200)));
        // Volumes are in decibels and add up along `partOf`: Weapons is at -20, Guns at -20 + 6 =
        // -14, and Radio at -20 + 20 = 0.
        game.Write("sounds/mixer.json", R"([
            {"name": "All", "volumeName": "MasterVolume"},
            {"name": "Weapons", "partOf": "All", "givesWayTo": ["Radio"], "volume": -20, "volumeName": "WeaponsVolume", "lowPassName": "LowPass"},
            {"name": "Radio", "partOf": "Weapons", "volume": 20},
            {"name": "Guns", "partOf": "Weapons", "volume": 6}])");
        game.Do([&] {
            head = CreateEmpty("Head", {.position = Vector3{10, 0, 0}});
            head->Add<Ears>();
        });
    }
    static ClassList Classes() {
        ClassList classes;
        AddSoundClasses(classes);
        return classes;
    }

    Ref<SoundSource> Source(Vector3 position = {}) {
        return CreateEmpty("Source", {.position = position})->Add<SoundSource>();
    }
    /// What is heard in the next seconds.
    std::vector<float> Listen(SoundRecorder& recorder, float seconds) {
        std::vector<float> samples;
        // The tests reckon with 90 frames a second. Recording just as much after each step, 490
        // moments, keeps the recorder level with the game.
        for (int frames = static_cast<int>(std::lround(seconds * 90)); frames > 0; --frames) {
            game.Step();
            const std::vector<float> more = recorder.Record(1 / 90.0f);
            samples.insert(samples.end(), more.begin(), more.end());
        }
        return samples;
    }
    // The root mean square of each ear, from samples that alternate between left and right. There
    // must be some, or the division gives no number.
    static Level LevelOf(const std::vector<float>& samples) {
        Level level;
        for (std::size_t i = 0; i < samples.size(); i += 2) {
            level.left += samples[i] * samples[i];
            level.right += samples[i + 1] * samples[i + 1];
        }
        const float count = static_cast<float>(samples.size()) / 2;
        return {std::sqrt(level.left / count), std::sqrt(level.right / count)};
    }

    TestGame game;
    Ref<SceneObject> head;
};

TEST_F(SoundOfGame, IsHeardFromItsPlaceAndThroughItsGroup) {
    const auto recorder = std::make_shared<SoundRecorder>();
    Ref<SoundSource> source;
    game.Do([&] {
        sounds->device = recorder;
        source = Source();
        source->loop = true;
    });
    // Some levels can be worked out: evenly from 1 to 21 metres, 11 metres is halfway and gives
    // 0.5; -20 decibels are a factor of 0.1, and -14 one of 0.2. The tone of 6000 hertz lies three
    // octaves above a low-pass at 750, and 0.0016 is a 64th of 0.1, so each octave takes away
    // three quarters of the height. The deep tone of 200 hertz passes unchanged.
    const struct {
        const char* what;
        Vector3 way;  // from the head
        SoundSettings settings;
        float level;    // beside that of a plain sound
        float balance;  // from -1, left only, to 1, right only
        const char* clip = "low";
        float lowPass = MixerGroup::Open;
        float turn = 0;  // of the head
    } cases[] = {
        {"a plain sound", {80, 0, 0}, {}, 1, 0},
        {"half as loud", {}, {.volume = 0.5f}, 0.5f, 0},
        {"twice as loud", {}, {.volume = 2}, 2, 0},
        {"muted", {}, {.muted = true}, 0, 0},
        {"ahead", {0, 0, 1}, {.spatial = 1}, 1, 0},
        {"to the left", {-1, 0, 0}, {.spatial = 1}, 1, -1},
        {"to the right", {1, 0, 0}, {.spatial = 1}, 1, 1},
        {"ahead, but the head looks left", {0, 0, 1}, {.spatial = 1}, 1, 1, "low", MixerGroup::Open, -90},
        {"at some distance", {8, 0, 0}, {.spatial = 1}, 0.29f, 1},
        {"deep and far away", {44, 0, 0}, {.spatial = 1}, 0.05f, 1},
        {"high and far away", {44, 0, 0}, {.spatial = 1}, 0.029f, 1, "high"},
        {"halfway to silence, evenly",
         {11, 0, 0},
         {.spatial = 1, .nearest = 1, .farthest = 21, .fadesEvenly = true},
         0.5f,
         1},
        {"too far", {0, 0, 21}, {.spatial = 1, .nearest = 1, .farthest = 21}, 0, 0},
        {"hardly spatial", {-80, 0, 0}, {.spatial = 0.2f}, 0.8f, -0.1f},
        {"20 decibels down", {}, {.group = "Weapons"}, 0.1f, 0},
        {"14 decibels down", {}, {.group = "Guns"}, 0.2f, 0},
        {"deep, behind a low-pass", {}, {.group = "Weapons"}, 0.1f, 0, "low", 750},
        {"high", {}, {.group = "Weapons"}, 0.1f, 0, "high"},
        {"high, behind a low-pass", {}, {.group = "Weapons"}, 0.0016f, 0, "high", 750},
    };
    float plain = 0;
    for (const auto& it : cases) {
        game.Do([&] {
            // Only the head turns, while `way` stays in the directions of the world. Turned by -90
            // degrees it looks to the left, so what lay ahead is now on its right.
            head->transform.SetRotation(Quaternion::Euler({0, it.turn, 0}));
            source->transform.SetPosition(head->transform.Position() + it.way);
            // Assigns only the settings and leaves clip and loop alone. Whatever a case doesn't
            // name goes back to its default, so nothing is left over from the case before.
            static_cast<SoundSettings&>(*source) = it.settings;
            sounds->mixer.Set("LowPass", it.lowPass);
            source->Play({it.clip});
        });
        // Not measured, so that the change from the case before has died away.
        Listen(*recorder, 0.1f);
        const Level level = LevelOf(Listen(*recorder, 0.2f));
        // The first case sets the measure for all others, so the plain sound must stay first.
        if (plain == 0)
            plain = level.Both();
        // A fifth of the expected level is allowed. The small constant leaves some room where
        // silence is expected and a fifth would be nothing.
        EXPECT_NEAR(level.Both() / plain, it.level, it.level * 0.2f + 1e-4f) << it.what;
        // Multiplied out instead of divided, because silence has no balance.
        EXPECT_NEAR(level.right - level.left, it.balance * (level.right + level.left), 0.01f) << it.what;
    }
    // All other levels are relative, so this alone shows that the plain sound is loud enough to
    // measure.
    EXPECT_GT(plain, 0.2f);
}

TEST_F(SoundOfGame, TakesRealTimeAlsoWhenNobodyHearsIt) {
    // The low and high clips last 1 second and the long one 4. Pitch 2 halves the time, and a wait
    // is added to it: 0.5 + 1 = 1.5. Asked for twice, the first wait of 3 seconds is dropped, not
    // added. Where 0 is expected, the sound must be over, or never have begun, before the first
    // step.
    const struct {
        const char* what;
        std::function<void(SoundSource&)> play;
        float seconds;  // until it is over
    } cases[] = {
        {"the clip", [](SoundSource& it) { it.Play(); }, 1},
        {"another clip", [](SoundSource& it) { it.Play({"long"}); }, 4},
        {"faster", [](SoundSource& it) { it.pitch = 2, it.Play(); }, 0.5f},
        {"backwards", [](SoundSource& it) { it.pitch = -1, it.Play(); }, 1},
        {"later", [](SoundSource& it) { it.PlayAfter(0.5f); }, 1.5f},
        {"later, asked for twice", [](SoundSource& it) { it.PlayAfter(3), it.PlayAfter(0.5f); }, 1.5f},
        {"once", [](SoundSource& it) { it.PlayOnce({"high"}); }, 1},
        {"once, an octave higher", [](SoundSource& it) { it.PlayOnce({"high"}, 1, 2); }, 0.5f},
        {"once, though it loops", [](SoundSource& it) { it.loop = true, it.PlayOnce({"high"}); }, 1},
        {"another clip set meanwhile", [](SoundSource& it) { it.Play(), it.SetClip({"high"}); }, 0},
        {"stopped", [](SoundSource& it) { it.Play(), it.PlayOnce({"high"}), it.Stop(); }, 0},
        {"disabled", [](SoundSource& it) { it.Play(), it.SetEnabled(false), it.SetEnabled(true); }, 0},
        {"hidden", [](SoundSource& it) { it.object.SetActive(false), it.Play(), it.object.SetActive(true); },
         0},
        {"played when enabled",
         [](SoundSource& it) {
             // The source is already on when the flag is set, so it has to go off and on again for
             // the flag to matter.
             it.playWhenEnabled = true;
             it.SetEnabled(false);
             it.SetEnabled(true);
         },
         1},
        {"no clip", [](SoundSource& it) { it.Play({}); }, 0},
    };
    for (const auto& it : cases) {
        Ref<SoundSource> source;
        game.Do([&] {
            // The game stands still, yet the sounds must run on. No device is set either, so their
            // time can't depend on one.
            game.Get().clock.scale = 0;
            source = Source();
            source->SetClip({"low"});
            it.play(*source);
        });
        float seconds = 0;
        // The limit ends the loop for a sound that never stops; the comparison below then fails.
        for (; source->IsPlaying() && seconds < 10; seconds += 1 / 90.0f)
            game.Step();
        // Just over one frame, 0.011 seconds, since an end is only noticed at a step.
        EXPECT_NEAR(seconds, it.seconds, 0.012f) << it.what;
    }
}

TEST_F(SoundOfGame, LoopsWithoutASeam) {
    // The time is what 4.25 seconds leave after whole rounds. At pitch 2 the clip of 1 second has
    // moved on by 8.5, which leaves 0.5; backwards, the long clip starts at its end and stands at
    // 4 - 0.25 = 3.75.
    const struct {
        const char* clip;
        float pitch;
        float time;  // after 4.25 seconds
    } cases[] = {
        {"low", 1, 0.25f}, {"low", -1, 0.75f}, {"low", 2, 0.5f}, {"long", 1, 0.25f}, {"long", -1, 3.75f}};
    const auto recorder = std::make_shared<SoundRecorder>();
    for (const auto& it : cases) {
        SCOPED_TRACE(it.clip + std::to_string(it.pitch));
        Ref<SoundSource> source;
        game.Do([&] {
            sounds->device = recorder;
            source = Source();
            source->loop = true;
            source->pitch = it.pitch;
            source->Play({it.clip});
        });
        Listen(*recorder, 0.1f);
        // Together with the 0.1 seconds before, this makes the 4.25 of the table. Even the long
        // clip passes its seam once in that time.
        const std::vector<float> samples = Listen(*recorder, 4.15f);
        EXPECT_NEAR(source->Time(), it.time, 0.03f);
        const Level level = LevelOf(samples);
        EXPECT_GT(level.left, 0.2f);
        // A seam would show as a jump between neighbours. They are two apart, because the ears
        // take turns.
        float steepest = 0;
        for (std::size_t i = 2; i < samples.size(); ++i)
            steepest = std::max(steepest, std::abs(samples[i] - samples[i - 2]));
        // The steepest step of a pure tone is its height times 2 pi times its frequency over the
        // rate, and its height is the root mean square times the root of 2. For a height of 0.5 at
        // 200 hertz that is about 0.014. Pitch 2 doubles the frequency, and with it the step.
        const float ofTone =
            level.left * std::numbers::sqrt2_v<float> * 2 * std::numbers::pi_v<float> * 200 / 44100;
        EXPECT_LT(steepest, ofTone * std::abs(it.pitch) * 1.1f);
        game.Do([&] { source->object.Destroy(); });
        // Lets the old sound die away, so that it isn't measured with the next case.
        Listen(*recorder, 0.1f);
    }
}

TEST_F(SoundOfGame, ShowsWhatAClipSoundsLike) {
    Ref<SoundSource> source;
    game.Do([&] {
        source = Source();
        // Loudness and spectrum come from the clip itself, so muting the source must not change
        // them.
        source->muted = true;
        source->Play({"high"});
    });
    game.Step();
    // The mean height of a sine is 2 / pi of its peak, here about 0.32.
    EXPECT_NEAR(source->Loudness(), 0.5f * 2 / std::numbers::pi_v<float>, 0.01f);
    const std::array<float, 64> bands = source->Spectrum();
    // Bands are 375 hertz wide, so 6000 hertz falls into band 6000 / 375 = 16, with the tone's
    // height of 0.5. The others must stay near 0.
    for (std::size_t i = 0; i < bands.size(); ++i)
        EXPECT_NEAR(bands[i], i == 16 ? 0.5f : 0, 0.04f) << i;
    // The clip lasts 1 second and has already run for a step, so it is over now and both must
    // answer with zeros.
    game.Run(1);
    EXPECT_EQ(source->Loudness(), 0);
    EXPECT_THAT(source->Spectrum(), testing::Each(0));
}

// Keeps the list of the latest frame and plays nothing, for tests of which sounds are chosen and
// how loud they are.
struct Listing : SoundDevice {
    std::vector<HeardSound> heard;
    void Play(std::vector<HeardSound> sounds) override { heard = std::move(sounds); }
};

TEST_F(SoundOfGame, OnlyTheLoudestOfManyAreHeard) {
    const auto device = std::make_shared<Listing>();
    const std::string tone = Encode(4, Tone(200));
    // Ten kinds, because a single sound may only take a part of all places, as
    // `NoSoundTakesAllRoomFromOthers` shows.
    for (int kind = 0; kind < 10; ++kind)
        game.Write("sounds/kind" + std::to_string(kind) + ".ogg", tone);
    game.Do([&] { sounds->device = device; });
    for (int i = 0; i < 200; ++i) {
        game.Do([&] {
            // As 37 and 200 have no common factor, `i * 37 % 200` meets each number from 0 to 199
            // once. The sounds therefore stand a quarter of a metre apart, from 0 to 49.75 metres
            // from the head, in a mixed order.
            sounds->PlayAt({"kind" + std::to_string(i % 10)},
                           {10.0f + static_cast<float>(i * 37 % 200) / 4, 0, 0});
        });
        // All have started after 1 second, and each lasts 4, so none is over when they are
        // counted.
        if (i % 20 == 19)
            game.Run(0.1f);
    }
    EXPECT_EQ(device->heard.size(), 64u);
    std::set<std::uint64_t> numbers;
    // The nearest 64, a quarter of a metre apart, lie within 16 metres, and at that distance a
    // level of (3 / 16) to the power of 0.6, about 0.37, is expected. The factor leaves room for
    // softer ones that keep their place.
    for (const HeardSound& sound : device->heard) {
        // Those that were heard before may be a little softer than others that are not.
        EXPECT_GT(sound.level * 1.5f, std::pow(3 / 16.0f, 0.6f) - 0.01f);
        numbers.insert(sound.number);
    }
    // Half a metre changes the order of nearly equal sounds, but must not make them take each
    // other's places.
    game.Do([&] { head->transform.SetPosition({10.5f, 0, 0}); });
    game.Step();
    for (const HeardSound& sound : device->heard)
        EXPECT_TRUE(numbers.contains(sound.number));
    game.Run(5);
    EXPECT_THAT(device->heard, IsEmpty());
}

TEST_F(SoundOfGame, HasSeveralTakesWhereTheyStandBesideIt) {
    // There is no fourth, so the takes end at the third and the fifth must never turn up.
    for (const char* file : {"bark", "bark-2", "bark-3", "bark-5"})
        game.Write("sounds/" + std::string(file) + ".ogg", Encode(0.1f, Tone(200)));
    game.Do([&] {
        std::set<std::string> heard;
        std::string last;
        for (int i = 0; i < 50; ++i) {
            const std::string take = sounds->Begin({"bark"})->path;
            // A take must not follow itself.
            EXPECT_NE(take, last);
            heard.insert(last = take);
        }
        EXPECT_THAT(heard,
                    ElementsAre(HasSubstr("bark-2.ogg"), HasSubstr("bark-3.ogg"), HasSubstr("bark.ogg")));
        // Named with its number, a take is a sound of its own and the others don't stand in for
        // it.
        EXPECT_THAT(sounds->Begin({"bark-2"})->path, HasSubstr("bark-2.ogg"));
    });
}

TEST_F(SoundOfGame, NoSoundTakesAllRoomFromOthers) {
    const auto device = std::make_shared<Listing>();
    // Its takes count as one.
    game.Write("sounds/long-2.ogg", Encode(4, Tone(200)));
    game.Do([&] {
        sounds->device = device;
        // Five start at the same moment, and only the two nearest may be heard, at 1 and 4 metres,
        // whatever their order here.
        for (const float away : {9, 4, 7, 1, 5})
            sounds->PlayAt({"long"}, {10 + away, 0, 0});
    });
    game.Step();
    ASSERT_EQ(device->heard.size(), 2u);
    // The softer one comes last, at 4 metres: (3 / 4) to the power of 0.6 is about 0.84.
    EXPECT_NEAR(device->heard.back().level, std::pow(3 / 4.0f, 0.6f), 0.01f);
    // Spread over 1.2 seconds, the starts are no longer simultaneous, and none of the sounds is
    // over yet. Now the limit for one sound counts.
    for (int i = 0; i < 20; ++i) {
        game.Run(0.06f);
        game.Do([&] { sounds->PlayAt({"long"}, {10, 0, 0}); });
    }
    // Much farther away than the rest, it still gets a place: 16 for the long sound and 1 for
    // this.
    game.Do([&] { sounds->PlayAt({"low"}, {30, 0, 0}); });
    game.Step();
    EXPECT_EQ(device->heard.size(), 17u);
}

TEST_F(SoundOfGame, HeadphonesLetBothEarsHear) {
    const auto recorder = std::make_shared<SoundRecorder>();
    game.Do([&] {
        sounds->device = recorder;
        // The head is at 10, so this is one metre to its left.
        const Ref<SoundSource> source = Source({9, 0, 0});
        source->loop = true;
        source->spatial = 1;
        source->Play({"low"});
    });
    // Off again at the end, to show that the change works both ways while a sound plays.
    for (const bool on : {false, true, false}) {
        game.Do([&] { sounds->hasHeadphones = on; });
        Listen(*recorder, 0.2f);
        const Level level = LevelOf(Listen(*recorder, 0.2f));
        EXPECT_GT(level.left, 0.1f);
        // Without headphones, hardly anything of a sound on the left may reach the right ear; with
        // them, more than a quarter of it must.
        EXPECT_EQ(level.right > level.left / 4, on);
    }
}

TEST_F(SoundOfGame, ATapeHasTheMixItsGroupsAndAList) {
    TemporaryFolder folder;
    game.Do([&] {
        sounds->tape =
            std::make_shared<SoundTape>(folder.Path() + "/a.wav", std::vector<std::string>{"Radio"});
        // The low sound fills the first second in the Radio group. The long one has no group and
        // plays from 0.5 until it is stopped at 1.5. Only the low one is old enough to measure at
        // 0.1 to 0.4, and only the long one is left at 1.1 to 1.4.
        sounds->PlayInHead({"low"}, "Radio");
    });
    game.Run(0.5f);
    Ref<SoundSource> source;
    game.Do([&] {
        source = Source();
        source->Play({"long"});
    });
    game.Run(1);
    game.Do([&] { source->Stop(); });
    game.Run(0.5f);
    // The tape writes its last lines and lets go of its files when it is destroyed, so this must
    // come before they are read.
    game.Do([] { sounds->tape.reset(); });

    const auto loudness = [&](const char* name, float from, float to) {
        std::ifstream file(folder.Path() + "/" + name, std::ios::binary);
        const std::string bytes(std::istreambuf_iterator<char>(file), {});
        // The samples are floats and follow a header of 44 bytes.
        std::vector<float> samples((bytes.size() - 44) / sizeof(float));
        std::memcpy(samples.data(), bytes.data() + 44, samples.size() * sizeof(float));
        // Two seconds with two ears each; a few samples may be lost to rounding.
        EXPECT_NEAR(samples.size(), 2 * 2 * SoundRecorder::Rate, 10) << name;
        const auto at = [&](float seconds) {
            // Doubled after rounding, so that a part always begins with a left sample.
            return samples.begin() + std::lround(seconds * SoundRecorder::Rate) * 2;
        };
        return LevelOf({at(from), at(to)}).left;
    };
    EXPECT_GT(loudness("a.wav", 0.1f, 0.4f), 0.2f);
    EXPECT_GT(loudness("a.wav", 1.1f, 1.4f), 0.2f);
    EXPECT_GT(loudness("a-radio.wav", 0.1f, 0.4f), 0.2f);
    EXPECT_LT(loudness("a-radio.wav", 1.1f, 1.4f), 0.01f);
    EXPECT_LT(loudness("a-rest.wav", 0.1f, 0.4f), 0.01f);
    EXPECT_GT(loudness("a-rest.wav", 1.1f, 1.4f), 0.2f);

    std::ifstream list(folder.Path() + "/a.csv");
    std::string title, first, second;
    std::getline(std::getline(std::getline(list, title), first), second);
    // The first sound ran out by itself, so nothing is missing. The second was stopped after about
    // 1 of its 4 seconds and misses about 3; its group is empty.
    EXPECT_THAT(first, testing::MatchesRegex("1,0,0.98.*,low,Radio,1,0"));
    EXPECT_THAT(second, testing::MatchesRegex("2,0.5,1.4.*,long,,1,3.*"));
}

TEST_F(SoundOfGame, AMissingOrDamagedSoundIsLoggedOnce) {
    std::string scratched = Encode(4, [](float seconds) { return Tone(200 + 2000 * seconds)(seconds); });
    // Begins in the middle, so the headers at the front stay whole and the file can still be
    // opened.
    std::fill_n(scratched.begin() + static_cast<std::ptrdiff_t>(scratched.size() / 2), 700, 'x');
    game.Write("sounds/scratched.ogg", scratched);
    game.Write("sounds/text.ogg", "la la la");
    const auto recorder = std::make_shared<SoundRecorder>();
    game.Do([&] {
        sounds->device = recorder;
        for (const char* name : {"text", "text", "missing", "scratched"})
            sounds->PlayAt({name}, {});
    });
    // Longer than the scratched sound's 4 seconds, so that it is played across the damage to its
    // end.
    Listen(*recorder, 4.5f);
    // The text was asked for twice but is reported once, and the scratched sound not at all.
    EXPECT_THAT(game.TakeErrors(),
                ElementsAre(HasSubstr("sounds/text.ogg"), HasSubstr("sounds/missing.ogg")));
}

TEST_F(SoundOfGame, OthersGiveWayToSpeechAndComeBackSoftly) {
    const auto decibels = [&](const char* group) {
        float level = 0;
        // The level through a group includes all groups above it.
        game.Do([&] { level = sounds->mixer.Through(group).level; });
        return DecibelsOf(level);
    };
    game.Do([] { sounds->PlayInHead({"low"}, "Weapons"); });
    game.Run(0.3f);
    EXPECT_NEAR(decibels("Weapons"), -20, 0.01f);
    game.Do([] { sounds->PlayInHead({"low"}, "Radio"); });
    // Weapons sinks by 8 decibels while Radio speaks, and Guns, 6 above it, sinks along to -22.
    // Radio is itself part of Weapons but stays at 0, or speech would be softened by its own
    // sounding.
    game.Run(0.15f);
    EXPECT_NEAR(decibels("Weapons"), -28, 0.01f);
    EXPECT_NEAR(decibels("Guns"), -22, 0.01f);
    EXPECT_NEAR(decibels("Radio"), 0, 0.01f);
    // The first 0.85 seconds bring the speech to its end. Half a second after that, Weapons is
    // halfway back between -28 and -20.
    game.Run(0.85f + 0.25f + 0.25f);
    EXPECT_NEAR(decibels("Weapons"), -24, 0.5f);
    game.Run(0.3f);
    EXPECT_NEAR(decibels("Weapons"), -20, 0.01f);
}

TEST_F(SoundOfGame, TheMixerTakesNothingThatIsWrong) {
    TestGame other;
    other.Write("sounds/mixer.json",
                R"([{"name": "A", "partOf": "B", "volumeName": "Loud"}, {"name": "B", "volum": 2}])");
    other.Do([&] {
        Mixer& mixer = sounds->mixer;
        // A wrong field and a parent that isn't found are both reported, but A remains usable, as
        // the lines below show.
        EXPECT_THAT(other.TakeErrors(), ElementsAre(HasSubstr("volum"), HasSubstr("no group B above A")));
        // A factor of 0 has no finite decibels, yet it must be taken and give silence.
        mixer.Set("Loud", DecibelsOf(0));
        EXPECT_EQ(mixer.Through("A").level, 0);
        mixer.Set("Loud", DecibelsOf(0.5f));
        // Neither this nor the unknown name may change anything: the level stays at 0.5, and each
        // gives a warning.
        mixer.Set("Loud", NAN);
        mixer.Set("Quiet", 3);
        EXPECT_NEAR(mixer.Through("A").level, 0.5f, 1e-5f);
        EXPECT_FALSE(mixer.Get("Quiet"));
        EXPECT_EQ(other.Get().log.Count(LogLevel::Warning), 2);
    });
}

TEST_F(SoundOfGame, LoudspeakersKeepUpWithWhateverChanges) {
    game.Do([&] { sounds->device = OpenLoudspeakers(SoundDelay::Short); });
    // Sources come, run backwards and are destroyed while the loudspeakers play in real time.
    // Nothing is compared: it is enough that the game gets through.
    for (int frame = 0; frame < 30; ++frame) {
        game.Do([&] {
            const Ref<SoundSource> source = Source({static_cast<float>(frame), 0, 0});
            source->pitch = frame % 2 == 0 ? 1 : -1;
            source->Play({frame % 3 == 0 ? "long" : "low"});
            source->object.DestroyAfter(0.1f);
        });
        game.Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
}

TEST_F(SoundOfGame, LoudspeakersThatComeLaterAreHeard) {
    // In a process whose sound library has chosen nothing yet.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const TemporaryFolder folder;
    const auto waits = [&] {
        const std::string settings = folder.Path() + "/settings", heard = folder.Path() + "/heard.wav";
        // The library's wave driver writes what it plays into this file, which shows later whether
        // anything was heard.
        std::ofstream(settings) << "[wave]\nfile = " << heard << "\n";
        setenv("ALSOFT_CONF", settings.c_str(), true);
        // With no server at this path and no ALSA settings, neither can be found. The variable set
        // for all tests must go too, since it counts as a sound system by itself.
        setenv("PULSE_SERVER", (folder.Path() + "/missing").c_str(), true);
        setenv("ALSA_CONFIG_PATH", "/dev/null", true);
        unsetenv("ALSOFT_DRIVERS");
        const auto play = [&](int frames) {
            for (; frames > 0; --frames) {
                game.Step();
                std::this_thread::sleep_for(std::chrono::milliseconds(50));
            }
        };
        game.Do([&] {
            sounds->device = OpenLoudspeakers(SoundDelay::Short);
            const Ref<SoundSource> source = Source();
            source->loop = true;
            source->Play({"low"});
        });
        play(5);
        // No file yet means that the wave driver has not been opened.
        const bool wasSilent = !std::filesystem::exists(heard);
        // From here on there is a sound system, and the loudspeakers must find it while the loop
        // is still playing.
        setenv("ALSOFT_DRIVERS", "wave", true);
        play(50);
        // Closes the loudspeakers before their file is read.
        game.Do([] { sounds->device.reset(); });
        std::ifstream file(heard, std::ios::binary);
        const std::string bytes(std::istreambuf_iterator<char>(file), {});
        // Silence would be almost nothing but zero bytes, while a tone has few.
        const bool isHeard = std::ranges::count(bytes, 0) < std::ssize(bytes) / 2;
        // Leaves at once, without tidying up. Only 42 means success, so an ordinary exit can't
        // pass for it.
        std::_Exit(wasSilent && isHeard ? 42 : 0);
    };
    // The empty pattern also demands that nothing was printed to the error output while no sound
    // system was there.
    EXPECT_EXIT(waits(), testing::ExitedWithCode(42), "^$");
}

}  // namespace
