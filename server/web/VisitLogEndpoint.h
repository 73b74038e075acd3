#pragma once

#include "server/web/MatchLogEndpoint.h"

/// Keeps, among the matches, who has begun or ended a lesson or a visit to the editor. Most who learn have
/// not chosen a name yet.
class VisitLogEndpoint : public MatchLogEndpoint {
public:
    static constexpr const char* Path = "/Games/Api/KeltarsLog.php";

    using MatchLogEndpoint::MatchLogEndpoint;

private:
    bool NeedsName() const override { return false; }
};
