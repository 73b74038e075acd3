#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/classes/Json.h"

/// Something that is being loaded in the background. The handle may be dropped; the load goes on.
class Load {
public:
    bool IsDone() const;
    /// Done without success; the log says why.
    bool HasFailed() const;

private:
    friend class Loads;

    std::shared_ptr<struct LoadState> state;
};

/// Reads texts of the content while the game goes on, and brings them in at the start of a later frame.
class Loads {
public:
    ~Loads();

    /// `bring` gets the text on the game's own thread and says whether all went well.
    Load Begin(const std::string& file, std::function<bool(const Json&)> bring);

    /// Brings in what has been read, in the order of the requests; waits for it if it may.
    void Finish(bool mayWait);

private:
    std::vector<std::shared_ptr<LoadState>> waiting;
};
