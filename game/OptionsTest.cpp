/*
 * Gives whole command lines to ReadOptions: good ones to see the fields that they set, and bad
 * ones to see that the message names what is wrong. Read splits a line at white space only, so a
 * value in these lines can't contain a space, and quotes would stay part of it.
 */
#include "game/Options.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>
#include <stdexcept>

namespace {

Options Read(const std::string& line) {
    std::istringstream words(line);
    return ReadOptions({std::istream_iterator<std::string>(words), {}});
}

TEST(Options, SayWhatToDo) {
    EXPECT_EQ(Read("").task, Options::Task::Play);
    EXPECT_EQ(Read("--check").task, Options::Task::Check);

    // --seconds stands before --headless, which shows that the task can be chosen by an option
    // other than the one that asks for it.
    const Options run = Read("--seconds 2.5 --headless --scene gallery/ground");
    EXPECT_EQ(run.task, Options::Task::Headless);
    EXPECT_EQ(run.scene, "gallery/ground");
    // 2.5 has an exact binary form, as have the 1.5 and the whole numbers below, so they are
    // compared without a tolerance.
    EXPECT_EQ(run.seconds, 2.5f);

    const Options look =
        Read("--look Tank --to tank.png --size 640x480 --from 0,1.5,-5 --at 0,1,0 --after 3");
    EXPECT_EQ(look.task, Options::Task::Look);
    EXPECT_EQ(look.scene, "Tank");
    EXPECT_EQ(look.picture, "tank.png");
    EXPECT_EQ(look.width, 640);
    EXPECT_EQ(look.height, 480);
    EXPECT_EQ(look.seconds, 3);
    ASSERT_TRUE(look.view);
    EXPECT_EQ(look.view->from, (Vector3{0, 1.5f, -5}));
    EXPECT_EQ(look.view->at, (Vector3{0, 1, 0}));
    // The view has to stay empty, not become one with two default points.
    EXPECT_FALSE(Read("--look Tank --to tank.png").view);
}

TEST(Options, MistakesAreNamed) {
    // Each line goes with a part of the message that it must bring. Often that is the word at
    // fault, but it can be the one that is missing: "--seconds 5" has to ask for --headless, and
    // "--look Tank" for --to.
    const std::pair<const char*, const char*> cases[] = {
        {"--hedless", "--hedless"},
        {"gallery/ground", "gallery/ground"},
        {"--headless", "--seconds"},
        {"--seconds 5", "--headless"},
        {"--headless --seconds", "--seconds needs"},
        {"--headless --seconds soon", "\"soon\""},
        {"--headless --seconds 5s", "\"5s\""},
        {"--headless --seconds -1", "\"-1\""},
        {"--headless --seconds inf", "\"inf\""},
        {"--headless --seconds 1 --seconds 2", "twice"},
        {"--headless --seconds 1 --to a.png", "--to does not go with --headless"},
        {"--script a.txt --headless --seconds 1", "either"},
        {"--script a.txt --check", "--script does not go with --check"},
        {"--script a.txt --with feet", "\"feet\""},
        {"--script a.txt --with valve/foot_controller", "\"valve/foot_controller\""},
        {"--with headset", "--script"},
        {"--check --look Tank", "--look does not go with --check"},
        {"--look Tank", "--to"},
        {"--look Tank --to tank.gif", "\"tank.gif\""},
        {"--look Tank --to a.png --size 640", "\"640\""},
        {"--look Tank --to a.png --size 0x480", "\"0x480\""},
        {"--look Tank --to a.png --size 99999x480", "\"99999x480\""},
        {"--look Tank --to a.png --from 1,2 --at 0,0,0", "\"1,2\""},
        {"--look Tank --to a.png --from 1,2,3", "--at"},
    };
    for (const auto& [line, part] : cases) {
        SCOPED_TRACE(line);
        // Caught by hand to get at the message. An exception of another type gets past this
        // handler and fails the test.
        try {
            Read(line);
            ADD_FAILURE() << "This was taken";
        } catch (const std::invalid_argument& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(part));
        }
    }
}

}  // namespace
