#pragma once

#include <chrono>
#include <condition_variable>
#include <list>
#include <map>
#include <mutex>
#include <string>

/// A mutex that goes next to the address whose last turn is longest ago. So many addresses that want it all
/// the time keep one another waiting, and whoever comes rarely is next. Every other turn is for whoever has
/// waited for longest: else thousands that come once each would keep out all who come again.
class RareFirst {
public:
    /// The mutex, as a question from that address takes it.
    class Lock {
    public:
        Lock(RareFirst& all, const std::string& address) : all(all), address(address) {}
        void lock() { all.Take(address); }
        void unlock() { all.Give(address); }

    private:
        RareFirst& all;
        const std::string address;
    };

    /// Before anybody takes it: so many may hold it at once.
    void Widen(int places) { free = places; }

private:
    using Clock = std::chrono::steady_clock;
    struct Waiting {
        const std::string& address;
        bool isNext = false;
        std::condition_variable turn = {};
    };

    void Take(const std::string& address);
    void Give(const std::string& address);
    Clock::time_point LastTurnOf(const std::string& address) const;

    std::mutex mutex;
    int free = 1;
    /// The last turn that somebody has waited for. It begins with the rare ones.
    bool isForLongest = true;
    /// Of the last minutes.
    std::map<std::string, Clock::time_point> lastTurns;
    /// In the order in which they came.
    std::list<Waiting*> waiting;
};
