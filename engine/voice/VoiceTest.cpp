/*
 * Tests the way of a voice from a microphone to the loudspeakers of another player, over a
 * simulated network. `Listen` runs all peers frame by frame and collects what Bob's loudspeakers
 * play; the helpers measure how loud it is, how much of it is one tone, and how like the original.
 * The tests change the line, the muting, the groups or the owner, and then look at `HearsAnn`,
 * `openings` or the sound. Two of them use `VoiceEncoder` and `Utterance` directly, without
 * running the peers.
 */
#include <gmock/gmock.h>

#include <complex>
#include <numbers>
#include <numeric>

#include "engine/maths/Random.h"
#include "engine/network/Classes.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Find.h"
#include "engine/sound/Classes.h"
#include "engine/sound/SoundRecorder.h"
#include "engine/sound/Sounds.h"
#include "engine/voice/Classes.h"
#include "engine/voice/VoiceChat.h"
#include "engine/voice/VoiceRecorder.h"
#include "engine/voice/VoiceSpeaker.h"

namespace {

constexpr float Frame = 1 / 90.0f;

/// How much of the left side's energy lies at this frequency, from 0 to 1.
float ShareOf(float hertz, const std::vector<float>& stereo) {
    std::complex<double> sum;
    // Not 0, so that silence gives a share of 0 instead of a division by zero.
    double energy = 1e-9;
    for (std::size_t i = 0; i < stereo.size() / 2; ++i) {
        const double sample = stereo[2 * i];
        sum += sample *
               std::polar(1.0, 2 * std::numbers::pi * hertz * static_cast<double>(i) / SoundRecorder::Rate);
        energy += sample * sample;
    }
    // For a pure tone of peak A over n frames, the sum has a length of about nA/2 and the energy
    // is nA²/2. As `stereo` holds 2n values, 4 · (nA/2)² / 2n / (nA²/2) gives 1.
    return static_cast<float>(4 * std::norm(sum) / static_cast<double>(stereo.size()) / energy);
}

float Loudness(const std::vector<float>& samples) {
    const auto add = [](float sum, float sample) { return sum + std::abs(sample); };
    return std::accumulate(samples.begin(), samples.end(), 0.0f, add) / static_cast<float>(samples.size());
}

/// How alike two rows of levels swell and fade, up to 1.
double Likeness(std::span<const float> one, std::span<const float> other) {
    // Without this, two rows would seem alike just because no level is below 0.
    const auto centred = [](std::span<const float> levels) {
        std::vector<float> result(levels.begin(), levels.end());
        // Levels are never negative, so the mean of their absolute values is their plain mean.
        const float mean = Loudness(result);
        for (float& level : result)
            level -= mean;
        return result;
    };
    const auto dot = [](const auto& a, const auto& b) {
        return std::inner_product(a.begin(), a.end(), b.begin(), 0.0);
    };
    const std::vector<float> a = centred(one), b = centred(other);
    return dot(a, b) / std::sqrt(dot(a, a) * dot(b, b));
}

/// Ann talks, and Bob has loudspeakers.
class Voice : public testing::Test {
protected:
    static ClassList Classes() {
        ClassList classes;
        AddNetworkClasses(classes);
        AddSoundClasses(classes);
        AddVoiceClasses(classes);
        return classes;
    }
    // Returns `peers`, so that the template is written within the initializer of `ann`, before a
    // game is added.
    static TestPeers& WithMouth(TestPeers& peers) {
        peers.Write("templates/Mouth.json", R"({"components": {"NetworkView": {}, "VoiceSpeaker": {},
            "VoiceRecorder": {"transmits": true}, "SoundSource": {"spatial": 0}}})");
        return peers;
    }

    void SetUp() override {
        bob.Do([&] { sounds->device = loudspeakers; });
        ann.Do([&] {
            // Looks at `microphone` only when one is opened, so a test can still replace it after
            // `SetUp`.
            voiceChat->openMicrophone = [&] { return ++openings, microphone(); };
            mouth = network->Create("Mouth", {}, {})->Get<VoiceRecorder>();
        });
    }
    std::vector<float> Listen(float seconds) {
        std::vector<float> heard;
        // Rounded, so that 0.1 seconds are 9 frames even when the division gives slightly less.
        for (long frames = std::lround(seconds / Frame); frames > 0; --frames) {
            peers.Run(Frame);
            std::ranges::copy(loudspeakers->Record(Frame), std::back_inserter(heard));
        }
        return heard;
    }
    /// Returns the `Likeness` of what is said and what is heard a moment later.
    double SendSpeech() {
        microphone = [] { return FileMicrophone(CONTENT_FOLDER "/sounds/voices/forces-under-attack.ogg"); };
        // A second reader of the same file, moved on by one frame whenever the peers are, tells
        // what Ann is saying.
        const std::unique_ptr<Microphone> same = microphone();
        std::vector<float> said, heard;
        for (int frame = 0; frame < 360; ++frame) {
            const std::vector<std::int16_t> samples = same->Take(Frame);
            // These levels are in units of 16-bit samples and the heard ones are not; `Likeness`
            // divides the scale out.
            said.push_back(Loudness({samples.begin(), samples.end()}));
            heard.push_back(Loudness(Listen(Frame)));
        }
        double best = 0;
        // What is heard lags by an unknown time, so lags of 0 to 49 frames are tried, up to about
        // 0.54 seconds. The last one ends at frame 49 + 300 = 349, within the 360.
        for (std::size_t late = 0; late < 50; ++late)
            best = std::max(best, Likeness(std::span(said).first(300), std::span(heard).subspan(late, 300)));
        return best;
    }
    bool HearsAnn(TestGame& game) {
        // Gives an utterance time to begin or to run out: it is over after three turns of 0.06
        // seconds without a packet.
        Listen(0.8f);
        return peers.RunUntil(game, [] { return FindFirst<VoiceSpeaker>()->IsPlaying(); }, 0);
    }

    std::function<std::unique_ptr<Microphone>()> microphone = [] { return ToneMicrophone(); };
    int openings = 0;
    // Stands before the games, as members are initialized in the order of their declaration.
    TestPeers peers{Classes()};
    TestGame& ann = WithMouth(peers).AddInRoom("Ann");
    TestGame& bob = peers.AddInRoom("Bob");
    std::shared_ptr<SoundRecorder> loudspeakers = std::make_shared<SoundRecorder>();
    Ref<VoiceRecorder> mouth;
};

TEST_F(Voice, AToneIsHeardWithoutGapsHoweverUnevenlyItArrives) {
    peers.Weather() = {.delay = 0.1f, .jitter = 0.03f};
    Listen(1);
    float share = 0;
    for (int part = 0; part < 60; ++part) {
        // About 0.044 seconds, shorter than a packet, so that a gap isn't hidden by the sound
        // around it.
        const std::vector<float> heard = Listen(4 * Frame);
        EXPECT_GT(Loudness(heard), 0.05f) << part;
        share += ShareOf(440, heard) / 60;
    }
    EXPECT_GT(share, 0.95f);
    bob.Do([] {
        // The absolute values of a sine have a mean of 2/π of its peak: 0.16 for the tone's level
        // of 0.25.
        EXPECT_NEAR(Loudness(FindFirst<VoiceSpeaker>()->Samples(9600)), 0.16f, 0.04f);
        EXPECT_GT(FindFirst<SoundSource>()->Loudness(), 0.05f);
    });
}

TEST_F(Voice, AFileOnOneSideIsHeardOnTheOther) {
    EXPECT_GT(SendSpeech(), 0.95);
}

TEST_F(Voice, MostOfAFileIsHeardOverABadLine) {
    peers.Weather() = {.delay = 0.1f, .jitter = 0.03f, .loss = 0.05f};
    EXPECT_GT(SendSpeech(), 0.7);
}

TEST_F(Voice, MutingAndSilenceEndIt) {
    EXPECT_TRUE(HearsAnn(bob));
    // Ann doesn't get her own voice back.
    EXPECT_FALSE(HearsAnn(ann));
    mouth->transmits = false;
    EXPECT_FALSE(HearsAnn(bob));
    EXPECT_LT(Loudness(Listen(0.1f)), 0.0001f);
    mouth->transmits = true;
    EXPECT_TRUE(HearsAnn(bob));
    // Muting leaves the microphone open, so talking again needs no second opening.
    EXPECT_EQ(openings, 1);

    // 0.002 of full scale is about 66, below the 327 at which the encoder takes a sample as loud.
    microphone = [] { return ToneMicrophone(440, 0.002f); };
    ann.Do([] {
        // Lets go of the microphone at once, so that even with `Connect` right behind it the faint
        // tone is opened anew.
        voiceChat->Disconnect();
        voiceChat->Connect();
    });
    EXPECT_FALSE(HearsAnn(bob));
    EXPECT_EQ(openings, 2);
}

TEST_F(Voice, AnObjectOfTheRoomOpensNoMicrophone) {
    // Comes before the first `Run`, as a single frame with Ann as the owner would open the
    // microphone.
    ann.Do([&] { mouth->object.Get<NetworkView>()->SetOwner(0); });
    peers.Run(0.2f);
    EXPECT_EQ(openings, 0);
}

TEST_F(Voice, AnObjectThatAnotherPlayerHandsOverOpensNoMicrophone) {
    // Otherwise Ann's own object would open it, and the test would say nothing about Bob's.
    mouth->transmits = false;
    // The object then has the right owner but was created by Bob, and `VoiceRecorder` asks for
    // both.
    bob.Do([] { network->Create("Mouth", {}, {})->Get<NetworkView>()->SetOwner(1); });
    peers.Run(0.2f);
    EXPECT_EQ(openings, 0);
}

TEST_F(Voice, AGroupIsHeardOnlyByItsMembersAlsoAfterACut) {
    TestGame& cat = peers.AddInRoom("Cat");
    bob.Do([] { voiceChat->group = 1; });
    cat.Do([] { voiceChat->group = 2; });
    // Ann still talks to group 0, which reaches Bob and Cat whatever their groups are.
    EXPECT_TRUE(HearsAnn(bob) && HearsAnn(cat));
    ann.Do([] { voiceChat->group = 1; });
    EXPECT_TRUE(HearsAnn(bob));
    EXPECT_FALSE(HearsAnn(cat));

    bob.Do([] { voiceChat->Disconnect(); });
    EXPECT_FALSE(HearsAnn(bob));

    mouth->transmits = false;
    peers.Cut(bob);
    ASSERT_TRUE(peers.RunUntil(bob, [] { return network->Client().CanReturn(); }));
    bob.Do([] { network->Connect({}, "test"); });
    ASSERT_TRUE(peers.RunUntil(bob, [] { return network->Client().IsConnected(); }));
    // Bob's `Disconnect` holds for the visit he left. The return counts as another one, so he
    // listens again, and his group is told to the room anew.
    bob.Do([] { network->Client().ReturnToRoom(); });
    mouth->transmits = true;
    EXPECT_TRUE(HearsAnn(bob));
}

TEST_F(Voice, AKeyThatIsPressedForTheFirstTimeFindsTheMicrophoneOpen) {
    mouth->transmits = false;
    Listen(0.5f);
    EXPECT_EQ(openings, 0) << "who is muted needs none";
    mouth->isReady = true;
    Listen(0.5f);
    EXPECT_EQ(openings, 1);
    EXPECT_FALSE(HearsAnn(bob));
}

TEST_F(Voice, WhatWasSaidBeforeTheKeyWasLetGoIsHeardThenAndNotWithTheNextWord) {
    VoiceEncoder encoder;
    // 600 is soft but above 327, so the encoder doesn't leave it out as silence.
    const std::vector<std::int16_t> loud(VoicePacket::Samples / 2, 20'000), soft(VoicePacket::Samples, 600);
    EXPECT_THAT(encoder.Encode(loud), testing::IsEmpty());
    const std::vector<std::string> rest = encoder.Finish();
    ASSERT_EQ(rest.size(), 1u);
    EXPECT_THAT(encoder.Finish(), testing::IsEmpty());

    Utterance utterance(VoicePacket::Unpack(rest[0]));
    for (const std::string& packet : encoder.Encode(soft))
        utterance.Add(VoicePacket::Unpack(packet));
    // The first packet is due after 1.5 · 0.06 = 0.09 seconds, so this plays it and leaves 0.05
    // until the second.
    utterance.Advance(0.1f);
    EXPECT_GT(Loudness(utterance.sound->Latest(VoicePacket::Samples)), 0.05f);
    utterance.Advance(VoicePacket::Seconds);
    // 600 is about 0.018 of full scale; a rest of the loud word would lift the level well above
    // that.
    EXPECT_LT(Loudness(utterance.sound->Latest(VoicePacket::Samples / 2)), 0.03f);
}

TEST_F(Voice, AfterAHiccupASpeakerSoonSpeaksWithoutDelayAgain) {
    // In packets: from the moment when a loud one comes until it is heard.
    const auto delayAfter = [](std::size_t calm, bool hasHiccup) {
        VoiceEncoder encoder;
        std::vector<std::string> packets;
        for (std::size_t packet = 0; packet < calm + 20; ++packet) {
            std::vector<std::int16_t> tone;
            for (int i = 0; i < VoicePacket::Samples; ++i)
                tone.push_back(
                    static_cast<std::int16_t>((packet < calm ? 600 : 20'000) * std::sin(i * 0.06)));
            // Even the soft tone passes 327 and each row fills one packet exactly, so there is a
            // first element every time.
            packets.push_back(encoder.Encode(tone).at(0));
        }
        Utterance utterance(VoicePacket::Unpack(packets[0]));
        // One packet comes in each turn. With a hiccup, turns 6 and 7 bring none and turn 8 brings
        // packets 6, 7 and 8, so more wait afterwards than an even line needs.
        for (std::size_t now = 1, next = 1; now < packets.size(); ++now) {
            utterance.Advance(VoicePacket::Seconds);
            // The soft tone has a mean level near 0.012 and the loud one near 0.39, so 0.1 tells
            // them apart.
            if (now > calm && Loudness(utterance.sound->Latest(VoicePacket::Samples)) > 0.1f)
                return static_cast<int>(now - calm);
            // Three come together.
            if (!hasHiccup || now < 6 || now > 7)
                for (; next <= now; ++next)
                    utterance.Add(VoicePacket::Unpack(packets[next]));
        }
        // The loop can return at most 19, so this stands for a loud tone that was never heard.
        return 100;
    };
    const int usual = delayAfter(10, false);
    // Only two turns after the hiccup, `IsLate` hasn't yet seen the eight it judges by. With 40
    // calm packets there are 32 turns, enough for several judgements.
    EXPECT_GT(delayAfter(10, true), usual);
    EXPECT_EQ(delayAfter(40, true), usual) << "two seconds later";
}

TEST_F(Voice, RubbishHarmsNobody) {
    mouth->transmits = false;
    Random random(5);
    for (int round = 0; round < 200; ++round) {
        ann.Do([&] {
            for (int i = 0; i < 5; ++i) {
                // The product of two draws favours short packets, from none to 299 bytes, so the
                // ones that `Hear` drops for having fewer than two bytes occur too.
                std::string bytes(static_cast<std::size_t>(random.Float() * random.Float() * 300), ' ');
                std::ranges::generate(
                    bytes, [&] { return static_cast<char>(static_cast<int>(random.Float() * 255)); });
                network->Client().SendVoice(0, bytes);
            }
        });
        Listen(Frame);
    }
    // What the rubbish began has run out by now, and no utterance stays behind.
    EXPECT_FALSE(HearsAnn(bob));
    mouth->transmits = true;
    Listen(0.5f);
    EXPECT_GT(ShareOf(440, Listen(0.1f)), 0.9f);
}

}  // namespace
