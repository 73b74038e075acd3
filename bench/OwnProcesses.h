/*
 * Forks a child for each plan, which plays it, writes the result into a pipe and exits. The parent
 * keeps the read ends by process id, waits for whichever child ends first, and then has room to
 * begin the next plan.
 */
#pragma once

#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

/// Has each plan played in a process of its own, as many at a time as cores that this one may use
/// (`taskset`), and tells each result as it comes.
template <class Result, class Plan>
std::vector<Result> PlayInOwnProcesses(const std::vector<Plan>& plans,
                                       const std::function<Result(const Plan&)>& play,
                                       const std::function<void(const Plan&, const Result&)>& tell) {
    static_assert(std::is_trivially_copyable_v<Result>, "It comes through a pipe.");
    cpu_set_t cores;
    sched_getaffinity(0, sizeof cores, &cores);
    struct Running {
        std::size_t index;
        int result;
    };
    std::map<pid_t, Running> running;
    std::vector<Result> results(plans.size());
    const auto begin = [&](std::size_t index) {
        int pipeEnds[2];
        if (pipe(pipeEnds) != 0)
            throw std::runtime_error("There is no pipe left for a match.");
        const pid_t process = fork();
        if (process == 0) {
            const Result result = play(plans[index]);
            // The parent reads only once the child has ended, so a result has to fit into the
            // pipe's buffer.
            const bool isTold = write(pipeEnds[1], &result, sizeof result) == sizeof result;
            // Unlike exit, this doesn't flush output buffers copied from the parent, whose text
            // would then appear twice.
            _exit(isTold ? 0 : 1);
        }
        // Were this end still open here, a read after a crash would wait for ever instead of
        // finding the end of the pipe.
        close(pipeEnds[1]);
        running[process] = {index, pipeEnds[0]};
    };
    for (std::size_t next = 0; next < plans.size() || !running.empty();) {
        if (next < plans.size() && int(running.size()) < CPU_COUNT(&cores)) {
            begin(next++);
            continue;
        }
        const auto ended = running.find(wait(nullptr));
        // A child that was begun elsewhere isn't in the map and is passed over.
        if (ended == running.end())
            continue;
        const auto [index, result] = ended->second;
        if (read(result, &results[index], sizeof(Result)) != sizeof(Result))
            throw std::runtime_error("Match " + std::to_string(index + 1) + " has crashed.");
        close(result);
        running.erase(ended);
        tell(plans[index], results[index]);
    }
    return results;
}
