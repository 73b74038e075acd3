#pragma once

#include "server/web/MatchLogEndpoint.h"

/// Keeps, among the matches, who has begun or ended a lesson or a visit to the editor.
class VisitLogEndpoint : public MatchLogEndpoint {
public:
    static constexpr const char* Path = "/Games/Api/KeltarsLog.php";

    using MatchLogEndpoint::MatchLogEndpoint;
};
