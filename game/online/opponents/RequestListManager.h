#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/time/Routine.h"

/// Who waits for an opponent, as rows of the list of rooms. It asks as long as that is shown.
class RequestListManager : public Component {
public:
    static void Describe(ClassOf<RequestListManager>&) {}

    static inline Instance<RequestListManager> instance;

    struct RequestData {
        std::string id, username, mapname;

        static void Describe(ClassOf<RequestData>& it);
    };
    struct RequestInfo {
        std::vector<RequestData> Data;
        bool Result = false;

        static void Describe(ClassOf<RequestInfo>& it);
    };

    std::vector<RequestData> requestsData;

private:
    void OnCreated() override { instance = *this; }
    void OnFrame() override;

    Routine GetRequests();

    float untilNext = 0;
    RoutineHandle asking;
};
