/*
 * These tests play sounds, speech and music in a running managed game and check what is heard. A
 * test passes a deed to `After` or `SaidAfter`, which run it inside the game through `HeardFrom`
 * and give back the clip that plays right afterwards. Between such steps `game.Run` lets seconds
 * pass, so that lines end, waiting news grow old and music fades. The expected times therefore
 * depend on the lengths of the clips and on the limits in `Speech`. The music tests first create
 * the "Level music" template, since `LevelMusicManager::instance` is read directly.
 */
#include "game/foundation/sound/SoundManager.h"

#include "engine/sound/SoundSource.h"
#include "engine/sound/Sounds.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/testing/ManagedGame.h"

namespace {

class SoundService : public testing::Test {
protected:
    void SetUp() override { game.Start(); }

    using Deed = std::function<void(SoundManager&)>;

    /// What the effects source plays after this, without its folder; empty when it is silent.
    std::string After(const Deed& deed) { return HeardFrom(&SoundManager::efxSource, deed); }
    /// The same for what the announcer says.
    std::string SaidAfter(const Deed& deed) { return HeardFrom(&SoundManager::announcer, deed); }
    std::string AfterVoice(const std::string& command) {
        return SaidAfter([&](SoundManager& manager) { manager.PlayVoice(command); });
    }
    // The pointer to a member lets one helper serve both sources. The source is read in the same
    // `Do` as the deed, so the answer is what the deed itself brought about.
    std::string HeardFrom(Ref<SoundSource> SoundManager::*place, const Deed& deed) {
        std::string heard;
        game.Do([&] {
            SoundManager& manager = *SoundManager::instance;
            deed(manager);
            const SoundSource& source = *(manager.*place);
            // "voices/left-60" gives "left-60". A name without a folder stays whole: `find`
            // returns `npos`, and `npos + 1` wraps around to 0.
            if (source.IsPlaying())
                heard = source.Clip().name.substr(source.Clip().name.find('/') + 1);
        });
        return heard;
    }

    // GoogleTest builds a new fixture for each test, so each has its own game.
    ManagedGame game;
};

TEST_F(SoundService, EveryOperationHasItsSound) {
    using S = SoundManager;
    // Each row pairs a method without parameters with the clip it must start, so a new effect
    // needs only a new row.
    const std::pair<void (S::*)(), const char*> effects[] = {
        {&S::PlayButtonMouseOver, "mouse-over"},
        {&S::PlayButtonMouseClick, "mouse-click"},
        {&S::PlayOpenMenu, "open-menu"},
        {&S::PlayCloseMenu, "close-menu"},
        {&S::PlayLevelComplete, "level-complete"},
        {&S::PlayLevelFailed, "level-failed"},
        {&S::NotValid, "instantiation-failed"},
        {&S::PlayWaveCleared, "wave-cleared"},
        {&S::PlayTaskComplete, "task-complete"},
        {&S::PlayConnectedToRoom, "connection-established"},
        {&S::PlayDisConnectedFromRoom, "disconnected"},
        {&S::PlayTeleported, "teleported"},
        {&S::PlayRespawn, "respawn"},
        {&S::PlayMaterialize, "materialize"},
        {&S::PlayForcePull, "force-pull"},
        {&S::PlayAutoReload, "auto-reload"},
        {&S::PlayJump, "jump"},
        {&S::PlayJumpActivating, "jump-activating"},
        {&S::PlayError, "error"},
        {&S::PlayStructureSelected, "structure-selected"},
        {&S::PlayResearchCompleted, "armory-research-completed"},
        {&S::PlayItemSnapped, "item-snapped"},
        {&S::PlayLootMinerals, "loot-minerals"},
        {&S::PlayLootHealth, "loot-health"},
        {&S::PlayLootWeapons, "loot-weapons"},
        {&S::PlayLootArtefact, "loot-artefact"}};
    for (const auto& [play, sound] : effects) {
        // Without this stop, a sound that gives way to the one before it, as teleporting does to a
        // jump, would fail because of its place in the table.
        EXPECT_EQ(After([](S& manager) { manager.efxSource->Stop(); }), "");
        EXPECT_EQ(After(play), sound);
    }
    // The first element is spelled out as a `std::pair` so that the compiler can deduce the type
    // of the whole list.
    for (const auto& [command, sound] : {std::pair{"BaseAttack", "base-under-attack"},
                                         {"MinerAttack", "miner-under-attack"},
                                         {"Defeat", "defeat"},
                                         {"NoSupply", "not-enough-supply"},
                                         {"NoMinerals", "not-enough-minerals"},
                                         {"AttackGroup", "attack-group-created"},
                                         {"ForcesAttack", "forces-under-attack"}}) {
        // A line still being said would hold back the next one unless that were more urgent.
        EXPECT_EQ(SaidAfter([](S& manager) { manager.announcer->Stop(); }), "");
        EXPECT_EQ(AfterVoice(command), sound);
    }
}

TEST_F(SoundService, SomeSoundsGiveWay) {
    After(&SoundManager::PlayJump);
    for (const auto shy :
         {&SoundManager::PlayTeleported, &SoundManager::PlayOpenMenu, &SoundManager::PlayButtonMouseOver})
        EXPECT_EQ(After(shy), "jump");
    // Whether a sound gives way depends on what is playing: teleporting left the jump alone, but
    // replaces the error.
    After(&SoundManager::PlayError);
    EXPECT_EQ(After(&SoundManager::PlayTeleported), "teleported");
}

TEST_F(SoundService, OnlyMoreUrgentNewsCutTheAnnouncerOff) {
    const auto countDown = [](SoundManager& manager) {
        manager.Announce({"voices/left-60"}, Speech::Urgency::Countdown);
    };
    // An empty deed changes nothing, so this only listens.
    const auto saysNow = [&] { return SaidAfter([](SoundManager&) {}); };

    EXPECT_EQ(AfterVoice("NoMinerals"), "not-enough-minerals");
    for (const auto sound : {&SoundManager::PlayAutoReload, &SoundManager::PlayOpenMenu,
                             &SoundManager::PlayCloseMenu, &SoundManager::PlayMaterialize})
        EXPECT_EQ(SaidAfter(sound), "not-enough-minerals");
    // The last of the four effects was started while the announcer went on talking: the two
    // sources don't silence each other.
    EXPECT_EQ(After([](SoundManager&) {}), "materialize");

    EXPECT_EQ(AfterVoice("BaseAttack"), "base-under-attack");
    EXPECT_EQ(SaidAfter(countDown), "left-60");
    // The most urgent of those that wait is said next, and nothing after it.
    for (const char* command : {"NoSupply", "MinerAttack", "NoMinerals"})
        EXPECT_EQ(AfterVoice(command), "left-60");
    // The announcer has one place among the waiting lines, and "MinerAttack" holds it against the
    // less urgent "NoMinerals". The 2.2 seconds have to cover the rest of the number and the 0.6
    // seconds of breath after it, yet stay below the 5 seconds of patience.
    game.Run(2.2f);
    EXPECT_EQ(saysNow(), "miner-under-attack");
    game.Run(3);
    EXPECT_EQ(saysNow(), "");
}

TEST_F(SoundService, NewsThatWaitTooLongAreDropped) {
    // An outcome empties the waiting list only when it begins, so news that come later can still
    // queue behind it.
    SaidAfter([](SoundManager& manager) {
        manager.Announce({"introductions/desert-protect"}, Speech::Urgency::Outcome);
    });
    EXPECT_EQ(AfterVoice("NoMinerals"), "desert-protect");
    // Patience runs down while another line is heard. After 8 seconds the 5 of the waiting news
    // are long over, and the introduction has ended as well.
    game.Run(8);
    EXPECT_EQ(SaidAfter([](SoundManager&) {}), "");
}

TEST_F(SoundService, WhatIsBeingSaidIsNotBegunAgain) {
    const auto announce = [](SoundManager& manager) { manager.PlayVoice("BaseAttack"); };
    After(announce);
    game.Run(0.5f);
    After(announce);
    // Had the second call begun the line again, the time would be near 0 instead of 0.5.
    game.Do([] { EXPECT_NEAR(SoundManager::instance->announcer->Time(), 0.5f, 0.05f); });
    game.Run(4);
    // Once the line has ended, the same words count as new and are said again.
    EXPECT_EQ(SaidAfter(announce), "base-under-attack");
}

TEST_F(SoundService, RepeatedWarningsOfAnAttackAreShortAndWaitForSilence) {
    EXPECT_EQ(AfterVoice("ForcesAttack"), "forces-under-attack");
    // Counted from the first warning, the second comes at 5 seconds and is the short one. The one
    // at 14 seconds doesn't interrupt the talk of supply, and the one at 16 is heard in full
    // again.
    game.Run(5);
    EXPECT_EQ(AfterVoice("ForcesAttack"), "forces-under-attack-secondary");
    game.Run(9);
    AfterVoice("NoSupply");
    EXPECT_EQ(AfterVoice("ForcesAttack"), "not-enough-supply");
    game.Run(2);
    EXPECT_EQ(AfterVoice("ForcesAttack"), "forces-under-attack");
}

TEST_F(SoundService, NoTwoSpeakersTalkAtOnce) {
    using enum Speech::Urgency;
    Ref<SoundSource> robot, pilot;
    game.Do([&] {
        robot = CreateEmpty("Robot")->Add<SoundSource>();
        pilot = CreateEmpty("Pilot")->Add<SoundSource>();
    });
    const auto say = [&](const Ref<SoundSource>& who, const char* line, Speech::Urgency urgency) {
        game.Do([&] { speech->Say(*who, {line}, urgency); });
    };
    // Checks all three possible speakers together, so a line that overlaps another can't go
    // unnoticed.
    const auto expect = [&](bool robotSpeaks, bool pilotSpeaks, const char* announced) {
        EXPECT_EQ(robot->IsPlaying(), robotSpeaks);
        EXPECT_EQ(pilot->IsPlaying(), pilotSpeaks);
        EXPECT_EQ(SaidAfter([](SoundManager&) {}), announced);
    };
    // 7.2 seconds long.
    say(robot, "lessons/dock-welcome", Warning);
    // An aside never queues, so this praise is lost at once, while the briefing after it waits for
    // up to 5 seconds.
    say(pilot, "voices/good-kill-1", Aside);
    say(pilot, "briefings/desert", Story);
    game.Run(4);
    AfterVoice("BaseAttack");
    expect(true, false, "");
    // Now 7.6 seconds have passed since the robot began. Its 7.2 seconds are over, the briefing
    // was dropped at 5, and the warning queued at 4 still had patience left.
    game.Run(3.6f);
    expect(false, false, "base-under-attack");
    // The briefing has waited too long.
    game.Run(3);
    expect(false, false, "");

    say(robot, "lessons/dock-welcome", Warning);
    say(pilot, "briefings/desert", Story);
    // A countdown cuts the robot off but, unlike an outcome, leaves the waiting briefing in place.
    SaidAfter([](SoundManager& manager) { manager.Announce({"voices/left-1"}, Countdown); });
    expect(false, false, "left-1");
    // Enough for the number and its breath, and less than the briefing's patience, so the pilot
    // gets his turn.
    game.Run(2);
    expect(false, true, "");
    game.Do([&] { speech->Hush(*pilot); });
    expect(false, false, "");
}

TEST_F(SoundService, UnitsAnswerWhileNobodyElseSpeaks) {
    Ref<SoundSource> soldier, comrade, pilot;
    game.Do([&] {
        for (Ref<SoundSource>* unit : {&soldier, &comrade, &pilot})
            *unit = CreateEmpty("Unit")->Add<SoundSource>();
    });
    const auto answer = [&](const Ref<SoundSource>& unit, const char* line) {
        // With a pause of 0 the answer is due at once, so `speakers` can be read without running
        // the game.
        game.Do([&] { speech->Answer(*unit, {line}, 0); });
    };
    const auto speakers = [&] {
        return std::array{soldier->IsPlaying(), comrade->IsPlaying(), pilot->IsPlaying()};
    };
    answer(soldier, "voices/soldier-ordered-1");
    // One speaks for all that answer the same.
    answer(comrade, "voices/soldier-ordered-1");
    // The extra parentheses keep the preprocessor from splitting the braces at their commas into
    // several macro arguments.
    EXPECT_EQ(speakers(), (std::array{true, false, false}));
    // A different answer replaces the one being said, because both are asides.
    answer(pilot, "voices/pilot-ordered-1");
    EXPECT_EQ(speakers(), (std::array{false, false, true}));

    // News wait for the answer, and from then on nobody answers.
    EXPECT_EQ(AfterVoice("NoSupply"), "");
    answer(soldier, "voices/soldier-ordered-1");
    EXPECT_EQ(speakers(), (std::array{false, false, true}));
    game.Run(2);
    EXPECT_EQ(SaidAfter([](SoundManager&) {}), "not-enough-supply");
    // The announcement is no aside, so it keeps units quiet even though nothing waits any more.
    answer(soldier, "voices/soldier-ordered-1");
    EXPECT_EQ(speakers(), (std::array{false, false, false}));
}

TEST_F(SoundService, RandomSoundsVaryInClipAndPitch) {
    std::set<std::string> clips;
    std::set<float> pitches;
    // If both clips are equally likely, 20 rounds miss one of them about once in 500,000 runs.
    for (int i = 0; i < 20; ++i)
        clips.insert(After([&](SoundManager& manager) {
            manager.RandomizeSfx({manager.Jump, manager.Error});
            pitches.insert(manager.efxSource->pitch);
        }));
    EXPECT_EQ(clips, (std::set<std::string>{"jump", "error"}));
    // More than ten pitches from two clips show that the pitch is drawn anew and doesn't belong to
    // the clip.
    EXPECT_GT(pitches.size(), 10);
    // A set is sorted, so its first and last elements are the lowest and the highest pitch.
    EXPECT_GE(*pitches.begin(), 0.95f);
    EXPECT_LE(*pitches.rbegin(), 1.05f);
}

TEST_F(SoundService, TheMixerHasWhatOthersSetAndMutesPlayersAsSaved) {
    // `SetUp` has already started a game. This second start writes the preferences that the checks
    // below expect to find in the mixer.
    game.Start([](AppSettings&) {
        Saved::Write("mutePlayers", true);
        Saved::Write("SFXVolume", 0.5f);
    });
    game.Do([] {
        Mixer& mixer = sounds->mixer;
        EXPECT_EQ(mixer.Get("PlayerVoice"), -80);
        EXPECT_NEAR(mixer.Through(SoundManager::instance->efxSource->group).level, 0.5f, 0.001f);
        for (const char* name :
             {"LowPassMusic", "LowPassUnits", "LowPassWeapons", "LowPassSoundEffect", "LowPassUI"})
            EXPECT_TRUE(mixer.Get(name)) << name;
        for (const char* group : {"Sound Effects", "Units", "Weapons"})
            EXPECT_TRUE(mixer.Has(group)) << group;
    });
}

/// The music that is loudest.
SoundSource& Music() {
    const auto sources = LevelMusicManager::instance->object.GetAll<SoundSource>();
    // A source that doesn't play counts as -1 and so loses even to one playing at volume 0. There
    // must be at least one source; when none plays, the first is returned.
    return **std::ranges::max_element(sources, {}, [](const Ref<SoundSource>& source) {
        return source->IsPlaying() ? source->volume : -1;
    });
}

TEST_F(SoundService, MusicFollowsTheMatchAndIsSofterAmongOthers) {
    game.With([](AppSettings& settings) {
        Create(*Template("Level music"));
        LevelMusicManager& music = *LevelMusicManager::instance;
        music.audioTracks.at(1).volume = 0.8f;
        music.PlayClip("victory");
        EXPECT_TRUE(music.IsPlaying() && !Music().loop);

        settings.GameMode = AppSettings::GameNetWorkModeTypes::MultiPlayer;
        music.PlayClip("combat");
        // A tag without a track must leave the combat music playing.
        music.PlayClip("unknown");
    });
    game.Run(4);
    game.Do([] {
        LevelMusicManager& music = *LevelMusicManager::instance;
        // With this set, neither another clip nor a stop may interrupt the music that plays.
        music.alwaysOnMusic = true;
        music.PlayClip("desert");
        music.StopMusic();
        EXPECT_EQ(Music().Clip().name, "music/combat");
        // Half of the 0.8 set above, since the match is now one with several players.
        EXPECT_EQ(Music().volume, 0.4f);
        EXPECT_TRUE(music.IsPlaying() && Music().loop);

        music.alwaysOnMusic = false;
        music.StopMusic();
        EXPECT_FALSE(music.IsPlaying());
    });
}

TEST_F(SoundService, MusicGoesOnWhereItWasAndFades) {
    const auto play = [&](const char* tag, float seconds) {
        game.Do([&] { LevelMusicManager::instance->PlayClip(tag); });
        game.Run(seconds);
    };
    const auto expect = [&](const char* clip, float time) {
        game.Do([&] {
            EXPECT_EQ(Music().Clip().name, clip);
            EXPECT_NEAR(Music().Time(), time, 0.05f);
        });
    };
    game.Do([] { Create(*Template("Level music")); });
    play("desert", 3);
    // Asking for the music that already plays doesn't restart it: 3 + 2 seconds make the 5
    // expected next.
    play("desert", 2);
    expect("music/desert", 5);

    play("combat", 0.75f);
    game.Do([] {
        const auto sources = LevelMusicManager::instance->object.GetAll<SoundSource>();
        // A failed `ASSERT_EQ` leaves only this lambda; the test itself goes on.
        ASSERT_EQ(sources.size(), 2u);
        for (const Ref<SoundSource>& source : sources) {
            EXPECT_TRUE(source->IsPlaying());
            // Both volumes lie strictly between the bounds, which shows the old clip still fading
            // out while the new one fades in.
            EXPECT_GT(source->volume, 0.2f);
            EXPECT_LT(source->volume, 0.4f);
        }
    });
    // 0.75 + 3.25 seconds make the 4 of the combat music, and by then the other source has
    // stopped.
    game.Run(3.25f);
    expect("music/combat", 4);
    game.Do([] {
        for (const Ref<SoundSource>& source : LevelMusicManager::instance->object.GetAll<SoundSource>())
            EXPECT_EQ(source->IsPlaying(), source->Clip().name == "music/combat");
    });

    play("desert", 3);
    // The clip resumes at 5, where it was when the other was asked for, and adds 3. What was heard
    // of it while fading out doesn't count. Likewise combat goes on from 4 to 7.
    expect("music/desert", 8);
    play("combat", 3);
    expect("music/combat", 7);
}

}  // namespace
