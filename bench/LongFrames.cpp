/*
 * Samples the thread that runs the frames: a watcher thread keeps sending it SIGPROF, and the
 * handler notes the thread's time since its last visit and the addresses of the calls then open.
 * Run makes a Frame of these notes if the frame took longer than the limit, and keeps just the
 * time of the others. Addresses get their names late, when LeaveOut or Told calls FindNames, since
 * that starts another program. The notes lie in globals, which Run starts afresh for each frame.
 */
#include "bench/LongFrames.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <pthread.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "engine/data/TemporaryFolder.h"
#include "engine/time/WorkShare.h"

namespace {

// This makes at most 4000 moments a second, so 20'000 last for about five seconds of one frame;
// what comes later counts in its time but belongs to no moment. Of a stack deeper than 96 calls,
// the outermost are lost.
constexpr std::chrono::microseconds Pause(250);
constexpr std::size_t MostMoments = 20'000, MostCalls = 96;
/// The signal's own.
constexpr int CallsOfSignal = 2;

struct Taken {
    double seconds;
    int depth;
    std::array<void*, MostCalls> calls;
};

// A signal finds only what is global.
std::vector<Taken> taken;
std::size_t takenCount = 0;
// lastLook is when the handler was last done, not when it began, so its own work falls into no
// moment; spentLooking adds that work up for Run to subtract.
double lastLook = 0, spentLooking = 0;
std::atomic<bool> isRunning = false, isOver = false;
std::thread watcher;

// Can interrupt the frame anywhere, so it puts back errno, which the interrupted code may be about
// to read. It asks isRunning again because a signal sent near the end of a frame can arrive after
// it. With lastLook at 1.0000 s, now at 1.0003 s and 0.05 ms for the backtrace, the moment gets
// 0.3 ms and spentLooking 0.05 ms.
void Look(int) {
    const int error = errno;
    const double now = ThreadSeconds();
    if (isRunning && takenCount < taken.size()) {
        Taken& moment = taken[takenCount++];
        moment.seconds = now - lastLook;
        moment.depth = backtrace(moment.calls.data(), int(moment.calls.size()));
        lastLook = ThreadSeconds();
        spentLooking += lastLook - now;
    }
    errno = error;
}

/// Without what it was called with, and without names of the standard library.
std::string Short(const nlohmann::json& symbol) {
    const auto has = [](const std::string& text, const char* part) {
        return text.find(part) != std::string::npos;
    };
    const std::string file = symbol.value("FileName", "");
    if (!has(file, "/engine/") && !has(file, "/game/"))
        return {};
    std::string name = symbol.value("FunctionName", "");
    // This has to go before the cut at the first bracket, since it begins with one itself. So
    // (anonymous namespace)::Nest::Grow(int) in /game/Nest.cpp becomes "Nest::Grow Nest.cpp".
    // Where the result is empty, CauseOf passes over the function, and its time shows in the
    // nearest named caller.
    for (const std::string nameless = "(anonymous namespace)::"; has(name, nameless.c_str());)
        name.erase(name.find(nameless), nameless.size());
    name = name.substr(0, name.find('('));
    if (has(name, "<") || has(name, "$"))
        return {};
    return name + " " + std::filesystem::path(file).filename().string();
}

std::string Rounded(double milliseconds) {
    char text[20];
    std::snprintf(text, sizeof text, "%.1f", milliseconds);
    return text;
}

}  // namespace

LongFrames::LongFrames(double remembered) : remembered(remembered) {
    // This and the first backtrace come before the handler is set, which must find its room ready
    // and shouldn't load anything inside a signal.
    taken.resize(MostMoments);
    // The first one loads what it needs.
    backtrace(taken[0].calls.data(), 1);
    struct sigaction action{};
    action.sa_handler = Look;
    action.sa_flags = SA_RESTART;
    sigaction(SIGPROF, &action, nullptr);
    // An earlier LongFrames has left it true.
    isOver = false;
    // pthread_self is called here, outside the new thread, so the signals go to the thread that
    // makes the object. Run has to be called on that same thread.
    watcher = std::thread([thread = pthread_self()] {
        while (!isOver) {
            std::this_thread::sleep_for(Pause);
            if (isRunning)
                pthread_kill(thread, SIGPROF);
        }
    });
}

LongFrames::~LongFrames() {
    // The watcher ends first, then the signal is ignored: a late one that met the default action
    // would end the program.
    isOver = true;
    watcher.join();
    std::signal(SIGPROF, SIG_IGN);
}

double LongFrames::Run(const std::function<void()>& frame, const std::string& part) {
    takenCount = 0;
    spentLooking = 0;
    const double start = lastLook = ThreadSeconds();
    isRunning = true;
    frame();
    isRunning = false;
    const double milliseconds = (ThreadSeconds() - start - spentLooking) * 1000;
    ++count;
    byPart[part].push_back(float(milliseconds));
    if (milliseconds <= remembered) {
        longest = std::max(longest, milliseconds);
    } else {
        Frame& kept = frames.emplace_back(milliseconds, count, part);
        for (std::size_t i = 0; i < takenCount; ++i)
            kept.moments.push_back(
                {taken[i].seconds * 1000,
                 std::vector<void*>(taken[i].calls.begin() + std::min(CallsOfSignal, taken[i].depth),
                                    taken[i].calls.begin() + taken[i].depth)});
    }
    return milliseconds;
}

void LongFrames::LeaveOut(const std::string& place, const std::string& caller) {
    FindNames();
    const auto isIn = [](const std::vector<std::string>& all, const std::string& wanted) {
        return std::ranges::any_of(all, [&](const std::string& one) { return one.find(wanted) != one.npos; });
    };
    const auto isLeftOutIn = [&](const std::vector<void*>& way) {
        for (std::size_t i = 0; i < way.size(); ++i)
            if (isIn(calls[way[i]].places, place) &&
                (caller.empty() || (i + 1 < way.size() && isIn(calls[way[i + 1]].names, caller))))
                return true;
        return false;
    };
    // The test also subtracts, which works because std::erase_if asks it just once for each
    // moment.
    for (Frame& frame : frames)
        std::erase_if(frame.moments, [&](const Moment& moment) {
            const bool isLeftOut = isLeftOutIn(moment.calls);
            frame.milliseconds -= isLeftOut ? moment.milliseconds : 0;
            return isLeftOut;
        });
    // With a limit of 8, a frame of 12 ms that loses 5 is forgotten, but its 7 ms go into longest,
    // so that Longest still knows of them.
    std::erase_if(frames, [&](const Frame& frame) {
        const bool isShort = frame.milliseconds <= remembered;
        longest = isShort ? std::max(longest, frame.milliseconds) : longest;
        return isShort;
    });
}

double LongFrames::Longest() const {
    double most = longest;
    for (const Frame& frame : frames)
        most = std::max(most, frame.milliseconds);
    return most;
}

double LongFrames::Median(const std::string& part) const {
    std::vector<float> sorted;
    for (const auto& [name, times] : byPart)
        if (part.empty() || name == part)
            sorted.insert(sorted.end(), times.begin(), times.end());
    // Of four times this is the third smallest; without any, it is the end, and the result is 0.
    const auto middle = sorted.begin() + std::ssize(sorted) / 2;
    std::ranges::nth_element(sorted, middle);
    return middle == sorted.end() ? 0 : *middle;
}

int LongFrames::Over(double milliseconds) const {
    return int(
        std::ranges::count_if(frames, [=](const Frame& frame) { return frame.milliseconds > milliseconds; }));
}

void LongFrames::FindNames() {
    std::set<void*> all;
    for (const Frame& frame : frames)
        for (const Moment& moment : frame.moments)
            for (void* call : moment.calls)
                if (!calls.contains(call))
                    all.insert(call);
    Dl_info program{};
    dladdr(reinterpret_cast<void*>(&Short), &program);
    const TemporaryFolder folder;
    const std::string questions = folder.Path() + "/calls", answers = folder.Path() + "/names";
    std::vector<void*> asked;
    {
        std::ofstream file(questions);
        for (void* call : all) {
            Dl_info info{};
            if (dladdr(call, &info) == 0)
                continue;
            // With the base at 0x5000, a return address of 0x6005 is written as 0x1004, which is
            // still inside the call. Functions of other libraries get a place but no name, so
            // LeaveOut can match them while CauseOf passes over them.
            if (info.dli_fbase == program.dli_fbase) {
                asked.push_back(call);
                // It returns to behind the call.
                file << "0x" << std::hex
                     << static_cast<char*>(call) - static_cast<char*>(program.dli_fbase) - 1 << '\n';
            } else if (info.dli_sname) {
                calls[call].places.push_back(info.dli_sname);
            }
        }
    }
    // The link is followed here because /proc/self would mean the symbolizer itself once that one
    // opens it.
    const std::string command = "llvm-symbolizer-19 --output-style=JSON --obj='" +
                                std::filesystem::read_symlink("/proc/self/exe").string() + "' < " +
                                questions + " > " + answers;
    if (asked.empty() || std::system(command.c_str()) != 0)
        return;
    std::ifstream file(answers);
    std::string line;
    for (std::size_t i = 0; i < asked.size() && std::getline(file, line); ++i) {
        Called& called = calls[asked[i]];
        for (const nlohmann::json& symbol : nlohmann::json::parse(line).value("Symbol", nlohmann::json()))
            if (const std::string name = Short(symbol); !name.empty()) {
                called.names.push_back(name);
                called.places.push_back(symbol.value("FileName", ""));
            }
    }
}

std::string LongFrames::CauseOf(const Frame& frame, std::string& deepest) const {
    // A call that takes nearly all of the one above it tells more than that.
    constexpr double NearlyAll = 0.85, Least = 0.25;
    struct Way {
        double milliseconds;
        std::vector<const std::string*> calls;
    };
    std::vector<Way> ways;
    for (const Moment& moment : frame.moments) {
        Way& way = ways.emplace_back(moment.milliseconds);
        for (auto call = moment.calls.rbegin(); call != moment.calls.rend(); ++call)
            if (const auto found = calls.find(*call); found != calls.end())
                for (auto name = found->second.names.rbegin(); name != found->second.names.rend(); ++name)
                    way.calls.push_back(&*name);
    }
    std::string told, last;
    double lastTime = frame.milliseconds;
    const auto tell = [&] {
        if (last.empty())
            return;
        told += (told.empty() ? "" : " > ") + last + " " + Rounded(lastTime);
        deepest = last;
    };
    // Say that of 20 ms, 20 are in Step, 19 in Update below it, 9 in Think, 8.5 in Find and then 3
    // in the next. 19 is nearly all of 20, so Update takes the place of Step. 9 isn't, so "Update
    // 20.0" is told and 9 becomes the new measure. Find replaces Think, and 3, less than a quarter
    // of the frame, ends the way: "Update 20.0 > Find 9.0".
    for (std::size_t depth = 0;; ++depth) {
        std::map<std::string, double> shares;
        for (const Way& way : ways)
            if (depth < way.calls.size())
                shares[*way.calls[depth]] += way.milliseconds;
        const auto most =
            std::ranges::max_element(shares, {}, [](const auto& share) { return share.second; });
        if (most == shares.end() || most->second < frame.milliseconds * Least)
            break;
        if (most->second < lastTime * NearlyAll) {
            tell();
            lastTime = most->second;
        }
        last = most->first;
        std::erase_if(ways, [&](const Way& way) {
            return depth >= way.calls.size() || *way.calls[depth] != most->first;
        });
    }
    tell();
    return told;
}

std::string LongFrames::Told(std::size_t most) {
    FindNames();
    std::vector<const Frame*> sorted;
    for (const Frame& frame : frames)
        sorted.push_back(&frame);
    std::ranges::stable_sort(sorted, std::greater(), &Frame::milliseconds);
    struct Cause {
        int frames = 0;
        double longest = 0;
    };
    std::map<std::string, Cause> causes;
    std::string told;
    for (std::size_t i = 0; i < sorted.size(); ++i) {
        // Stays if CauseOf finds no named function with a large enough share.
        std::string deepest = "unknown";
        const std::string way = CauseOf(*sorted[i], deepest);
        if (i < most)
            told += Rounded(sorted[i]->milliseconds) + " ms, frame " + std::to_string(sorted[i]->number) +
                    " " + sorted[i]->part + ": " + way + "\n";
        // Counts all the remembered frames, also those beyond the first ones that are told singly.
        Cause& cause = causes[deepest];
        ++cause.frames;
        cause.longest = std::max(cause.longest, sorted[i]->milliseconds);
    }
    for (const auto& [name, cause] : causes)
        told += std::to_string(cause.frames) + " x " + name + ", up to " + Rounded(cause.longest) + " ms\n";
    return told;
}
