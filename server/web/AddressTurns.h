#pragma once

#include <condition_variable>
#include <map>
#include <mutex>
#include <string>

/// Has only two questions of an address answered at a time, one of which may be slow; all others of that
/// address wait for these. So whoever asks for much keeps themselves waiting, and everybody else no longer
/// than two questions take.
class AddressTurns {
public:
    /// Waits until it begins, and lasts as long as it lives.
    class Turn {
    public:
        Turn(AddressTurns& all, const std::string& address);
        ~Turn();
        Turn(const Turn&) = delete;

    private:
        AddressTurns& all;
        const std::string address;
    };

private:
    struct Line {
        int answered = 0, waiting = 0;
        std::condition_variable next;
    };

    std::mutex mutex;
    std::map<std::string, Line> lines;
};
