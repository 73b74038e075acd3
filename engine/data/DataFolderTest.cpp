/*
 * Checks on a real disk that files and folders are there whole or not at all. A crash is played by
 * a forked child that dies by SIGKILL, a full disk by FullDisk, and the passing of a day by
 * setting write times back 25 hours. FilesIn counts what truly lies in a folder, while List leaves
 * out pending names, so comparing the two shows leftovers.
 */
#include "engine/data/DataFolder.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>

#include "engine/data/PendingFile.h"
#include "engine/data/PendingFolder.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/testing/ErrorOf.h"
#include "engine/testing/FullDisk.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::size_t FilesIn(const std::string& path) {
    const std::filesystem::directory_iterator files(path);
    return static_cast<std::size_t>(std::distance(begin(files), end(files)));
}

TEST(DataFolder, KeepsFilesAndFolders) {
    const TemporaryFolder place;
    DataFolder folder(place.Path() + "/new/data");
    // The length of 5 keeps the zero byte in the text. Line ends and a byte that is not UTF-8
    // would show a conversion, and 100,005 bytes take Read more than one part.
    const std::string bytes = std::string("a\0\r\n\xFF", 5) + std::string(100'000, 'x');
    folder.Write("maps/one/picture.png", bytes);
    folder.Write("maps/two.txt", "");
    folder.CreateFolder("maps/empty");

    // A second DataFolder reads it, so the bytes must come from the disk.
    EXPECT_EQ(DataFolder(place.Path() + "/new/data").Read("maps/one/picture.png"), bytes);
    EXPECT_EQ(folder.Read("maps/two.txt"), "");
    EXPECT_THAT(folder.List("maps"), ElementsAre("empty", "one", "two.txt"));
    folder.Delete("maps/one");
    folder.Delete("maps/was never there");
    folder.CreateFolder("maps/another");
    // The slash at the end must not keep the folder from being deleted.
    folder.Delete("maps/another/");
    EXPECT_THAT(folder.List("maps"), ElementsAre("empty", "two.txt"));

    // One file that is gone and one name that is a folder: both must throw with the whole path.
    for (const char* unreadable : {"maps/one/picture.png", "maps"})
        EXPECT_THAT(ErrorOf([&] { folder.Read(unreadable); }), HasSubstr(folder.PathOf(unreadable)));
}

TEST(DataFolder, RefusesNamesThatLeadOutOfIt) {
    const TemporaryFolder place;
    DataFolder folder(place.Path() + "/data");
    folder.Write("progress.txt", "level 9");
    // "../data2/x" would slip through a mere comparison of how the paths begin, since "data2"
    // starts with "data".
    for (const std::string& name : std::initializer_list<std::string>{
             "..", "../data2/x", "maps/../../x", "/etc/passwd", "x/..", std::string("x\0y", 3)})
        EXPECT_THROW(folder.PathOf(name), std::invalid_argument) << name;
    // Different spellings of the data folder itself. The file read below shows that nothing was
    // deleted on the way.
    for (const char* whole : {"", ".", "./", "./.", ".//."})
        EXPECT_THROW(folder.Delete(whole), std::invalid_argument) << whole;
    EXPECT_EQ(folder.Read("progress.txt"), "level 9");
}

TEST(DataFolder, KeepsTheOldFileWhenTheDiskIsFull) {
    const TemporaryFolder place;
    DataFolder folder(place.Path());
    folder.Write("progress.txt", "level 9");
    {
        // The block ends the shortage before the checks below. 20,000 characters do not fit into
        // the 10,000 given here.
        const FullDisk disk(10'000);
        EXPECT_THAT(ErrorOf([&] { folder.Write("progress.txt", std::string(20'000, 'x')); }),
                    HasSubstr("Cannot write " + folder.PathOf("progress.txt")));
    }
    EXPECT_EQ(folder.Read("progress.txt"), "level 9");
    // Only progress.txt: the unfinished file has been cleared away too.
    EXPECT_EQ(FilesIn(place.Path()), 1u);
}

TEST(DataFolder, SurvivesAGameThatIsKilledWhileItWrites) {
    const TemporaryFolder place;
    DataFolder folder(place.Path());
    folder.Write("progress.txt", "level 9");
    const pid_t game = fork();
    if (game == 0) {
        PendingFile file(folder.PathOf("progress.txt"));
        file.Write("lev");
        // SIGKILL runs no destructors, so the pending file stays behind as after a real crash,
        // without Finish.
        kill(getpid(), SIGKILL);
    }
    waitpid(game, nullptr, 0);
    EXPECT_EQ(folder.Read("progress.txt"), "level 9");
    EXPECT_THAT(folder.List(), ElementsAre("progress.txt"));

    // What was left behind may still be in use today, and is gone tomorrow.
    ASSERT_EQ(FilesIn(place.Path()), 2u);
    // Made only for its constructor, which tidies up. The leftover is minutes old at most and has
    // to stay.
    DataFolder(place.Path());
    EXPECT_EQ(FilesIn(place.Path()), 2u);
    for (const auto& file : std::filesystem::directory_iterator(place.Path()))
        last_write_time(file, std::filesystem::file_time_type::clock::now() - std::chrono::hours(25));
    DataFolder(place.Path());
    EXPECT_EQ(FilesIn(place.Path()), 1u);
    EXPECT_EQ(folder.Read("progress.txt"), "level 9");
}

TEST(DataFolder, HasNoHalfFolderWhenTheGameIsKilledWhileItDeletes) {
    const TemporaryFolder place;
    DataFolder folder(place.Path());
    // Enough files that deleting them takes a while, so that the kill can land in the middle.
    constexpr int Files = 3000;
    // The second round can meet what the first left under the pending name, which Delete has to
    // clear before it renames.
    for (int round = 0; round < 2; ++round) {
        folder.CreateFolder("map");
        for (int file = 0; file < Files; ++file)
            std::ofstream(folder.PathOf("map/" + std::to_string(file)));
        const pid_t game = fork();
        if (game == 0) {
            folder.Delete("map");
            // Leaves without destructors, since the child's copy of `place` would otherwise clean
            // up the folder that the parent is still using.
            _exit(0);
        }
        // A missing folder sets `gone` and gives an end iterator, so the count is 0 and not an
        // exception.
        const auto isWhole = [&] {
            std::error_code gone;
            const std::filesystem::directory_iterator files(folder.PathOf("map"), gone);
            return std::distance(begin(files), end(files)) == Files;
        };
        // Watches without a pause, so that the kill follows as soon as the folder is seen to
        // change. From then on "map" must be gone, not merely smaller.
        while (isWhole()) {
        }
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        EXPECT_THAT(folder.List(), testing::IsEmpty()) << "round " << round;
    }
}

TEST(PendingFolder, IsThereWholeOrNotAtAllWhenTheGameIsKilled) {
    const TemporaryFolder place;
    const std::vector<std::string> names{"record.txt", "heights.png", "weights.png"};
    // The version stands at the start of each named file and is the name of a fourth, so a mixture
    // of two versions would show.
    const auto put = [&](int version) {
        PendingFolder next(place.Path() + "/map");
        for (const std::string& name : names)
            next.Write(name, std::to_string(version) + std::string(20'000, 'x'));
        next.Write(std::to_string(version), "");
        next.Finish();
    };
    put(0);
    for (int round = 0; round < 40; ++round) {
        const pid_t game = fork();
        // The child replaces the folder over and over until it is killed. Each round starts its
        // versions 100,000 higher, which keeps them apart from those of earlier rounds.
        if (game == 0)
            for (int version = round * 100'000;; ++version)
                put(version);
        // The kill moves by 313 microseconds a round, from 10,000 to 22,207, to hit different
        // steps of the replacement.
        std::this_thread::sleep_for(std::chrono::microseconds(10'000 + round * 313));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        // Its constructor may first have to bring back the old version, so it comes before the
        // reads.
        const DataFolder folder(place.Path());
        const std::string whole = folder.Read("map/record.txt");
        EXPECT_EQ(folder.List("map").size(), 4u);
        // stoi stops at the first x: "100005xxx" gives 100005, the name of the file that must lie
        // beside it.
        EXPECT_TRUE(folder.Exists("map/" + std::to_string(std::stoi(whole))));
        // Compared inside EXPECT_TRUE, so that a failure does not print 20,000 characters twice.
        for (const std::string& name : names)
            EXPECT_TRUE(folder.Read("map/" + name) == whole) << "round " << round << ", " << name;
    }
    // Makes the leftovers a day old, so that the next DataFolder deletes them and only "map"
    // remains.
    for (const auto& file : std::filesystem::directory_iterator(place.Path()))
        last_write_time(file, std::filesystem::file_time_type::clock::now() - std::chrono::hours(25));
    EXPECT_THAT(DataFolder(place.Path()).List(), ElementsAre("map"));
    EXPECT_EQ(FilesIn(place.Path()), 1u);
}

TEST(PendingFolder, BringsBackTheOnlyVersionThatACrashHasLeft) {
    const TemporaryFolder place;
    // The state after a crash in which the old folder had been moved aside and the new one was not
    // yet in place.
    DataFolder(place.Path()).Write("lost.replaced/record.txt", "old");
    DataFolder(place.Path()).Write("whole/record.txt", "new");
    // The second was killed a moment later.
    std::filesystem::create_directory(place.Path() + "/whole.replaced");
    const DataFolder folder(place.Path());
    EXPECT_THAT(folder.List(), ElementsAre("lost", "whole"));
    EXPECT_EQ(folder.Read("lost/record.txt"), "old");
    EXPECT_EQ(folder.Read("whole/record.txt"), "new");
}

TEST(PendingFolder, LeavesNothingOnAFullDisk) {
    const TemporaryFolder place;
    {
        const FullDisk disk(10'000);
        EXPECT_THAT(ErrorOf([&] {
                        PendingFolder next(place.Path() + "/map");
                        next.Write("record.txt", "{}");
                        // The first file fits and the second does not, so the failure comes when
                        // the folder is half written.
                        next.Write("heights.png", std::string(20'000, 'x'));
                        next.Finish();
                    }),
                    HasSubstr("Cannot write"));
    }
    // Counts pending names too, so not even the part that fitted may remain.
    EXPECT_EQ(FilesIn(place.Path()), 0u);
}

}  // namespace
