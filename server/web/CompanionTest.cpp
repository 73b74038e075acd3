/*
 * Runs the real server program as separate processes and follows one port through damaged records,
 * the end of a game, a killed companion, a service for all and the end of the last game. Processes
 * of `sleep` stand for the games, and status 404 for the root address shows that somebody serves.
 */
#include "server/web/Companion.h"

#include <gmock/gmock.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "engine/data/TemporaryFolder.h"
#include "engine/web/WebClient.h"

namespace {

/// A program that is killed without warning.
class Program {
public:
    // The words are a copy of its own, since posix_spawnp takes pointers to writable text and a
    // null pointer as their end.
    explicit Program(std::vector<std::string> words) {
        std::vector<char*> pointers;
        for (std::string& word : words)
            pointers.push_back(word.data());
        pointers.push_back(nullptr);
        if (posix_spawnp(&id, pointers[0], nullptr, nullptr, pointers.data(), environ) != 0)
            throw std::runtime_error(words[0] + " did not start");
    }
    ~Program() { Kill(); }

    void Kill() {
        // With an id of 0, kill would hit the test's own process group. Waiting afterwards
        // collects the dead child, which would otherwise stay as a zombie.
        if (id > 0 && kill(id, SIGKILL) == 0)
            waitpid(id, nullptr, 0);
        id = 0;
    }
    bool HasEnded() {
        if (id > 0 && waitpid(id, nullptr, WNOHANG) == id)
            id = 0;
        return id == 0;
    }
    pid_t id = 0;
};

// Gives up after 200 tries with pauses of 50 ms, so after 10 s and whatever the condition itself
// takes.
bool Eventually(const std::function<bool()>& condition) {
    for (int tries = 0; tries < 200; ++tries, std::this_thread::sleep_for(std::chrono::milliseconds(50)))
        if (condition())
            return true;
    return false;
}

TEST(Companion, ServesUntilTheLastGameEndsAndLeavesThePortToAServiceForAll) {
    const TemporaryFolder folder;
    const auto anyFreePort = [&] {
        // The service is a temporary that ends with this statement, so the port it was given can
        // be taken by a program.
        return std::to_string(WebService({{.port = 0}, folder.Path() + "/any.sqlite"}).Port());
    };
    const std::string port = anyFreePort();
    const auto start = [&](const std::string& option, const std::string& value) {
        return std::vector<std::string>{
            SERVER_PROGRAM, option, value, "--web-port", port, "--database", folder.Path() + "/web.sqlite"};
    };
    const auto answers = [&] {
        WebClient client;
        const WebCall call = client.Send({.address = "http://127.0.0.1:" + port + "/"});
        for (; !call.IsDone(); client.Update())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return call.Reply().status == 404;
    };

    // A game that has nothing to do with these, and goes on for longer.
    Program stranger({"sleep", "100"});
    Program companionOfStranger({SERVER_PROGRAM, Companion::Option, std::to_string(stranger.id), "--web-port",
                                 anyFreePort(), "--database", folder.Path() + "/other.sqlite"});

    const std::string records = folder.Path() + "/web.sqlite";
    // This is no SQLite file, so the companion has to move it away before it can begin.
    std::ofstream(records) << std::string(5000, 'x');
    Program first({"sleep", "100"}), second({"sleep", "100"});
    Program companion(start(Companion::Option, std::to_string(first.id)));
    ASSERT_TRUE(Eventually(answers));
    EXPECT_TRUE(std::filesystem::exists(records + ".damaged-1")) << "nobody could have served from these";
    Program standby(start(Companion::Option, std::to_string(second.id)));
    std::this_thread::sleep_for(std::chrono::milliseconds(200));

    // The companion's own game is gone, but it still finds the standby on its port and therefore
    // stays.
    first.Kill();
    std::this_thread::sleep_for(std::chrono::seconds(1));
    EXPECT_TRUE(Eventually(answers)) << "the other game goes on";
    companion.Kill();
    EXPECT_TRUE(Eventually(answers));
    {
        Program service(start("--port", "0"));
        std::this_thread::sleep_for(std::chrono::seconds(1));
        EXPECT_TRUE(Eventually(answers));
        EXPECT_FALSE(service.HasEnded()) << "it got the port";
    }
    // One that stood back tries the port again only after 5 s, which is within the patience of
    // Eventually.
    EXPECT_TRUE(Eventually(answers)) << "the companion is back";
    // The stranger's companion still runs, but with another port, so it must not keep the standby
    // alive.
    second.Kill();
    EXPECT_TRUE(Eventually([&] { return standby.HasEnded(); }));
    EXPECT_FALSE(answers());
}

}  // namespace
