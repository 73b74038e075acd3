#pragma once

#include <condition_variable>
#include <map>
#include <mutex>
#include <string>

/// Lets each address wait for a mutex only once at a time, however many questions it asks; its others wait
/// for that one. So whoever asks for much keeps themselves waiting, and nobody else for long.
class AddressTurns {
public:
    /// The mutex, as a question from that address takes it.
    template <typename Mutex>
    class Lock {
    public:
        Lock(AddressTurns& all, Mutex& mutex, const std::string& address)
            : all(all), mutex(mutex), address(address) {}
        void lock() {
            all.Enter(address);
            mutex.lock();
        }
        void unlock() {
            mutex.unlock();
            all.Leave(address);
        }

    private:
        AddressTurns& all;
        Mutex& mutex;
        const std::string address;
    };

private:
    void Enter(const std::string& address);
    void Leave(const std::string& address);

    struct Line {
        bool isBusy = false;
        int waiting = 0;
        std::condition_variable next;
    };

    std::mutex turn;
    std::map<std::string, Line> lines;
};
