/*
 * Fetches the open match requests at intervals, fills in what they lack and has the room browser
 * refresh itself. OnFrame counts down and starts GetRequests, which replaces the shared list once
 * a usable reply has come. A failed or refused reply leaves the former rows standing.
 */
#include "game/online/opponents/RequestListManager.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/multiplayer/sessions/RoomBrowser.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/Nick.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

void RequestListManager::RequestData::Describe(ClassOf<RequestData>& it) {
    it.Field("id", &RequestData::id);
    it.Field("username", &RequestData::username);
    it.Field("mapname", &RequestData::mapname);
}

void RequestListManager::RequestInfo::Describe(ClassOf<RequestInfo>& it) {
    it.Field("Data", &RequestInfo::Data);
    it.Field("Result", &RequestInfo::Result);
}

void RequestListManager::OnFrame() {
    constexpr float SecondsBetweenLists = 5;
    // The count starts at 0, so the first frame already asks.
    if ((untilNext -= Game::Current()->clock.RealFrameTime()) > 0)
        return;
    // Set before the check below, so a player without a name is looked at again after five
    // seconds, not on the next frame. Setting it afresh also means that one frame of 12 seconds
    // leads to one request, not two.
    untilNext = SecondsBetweenLists;
    if (HasName() && !WebApi::instance->Host().empty())
        asking = Start(GetRequests());
}

Routine RequestListManager::GetRequests() {
    const WebCall call =
        WebApi::instance->Send(ServicePaths::Matchmaking, {{"a", "GetAllActiveRequests"},
                                                           {"g", AppSettings::instance->RequestsGameID},
                                                           {"u", CoreUser::instance->GetNickName()},
                                                           {"r", "20"}});
    co_await call;
    const auto info = FetchedRecord<RequestInfo>(call.Reply());
    // Result starts as false, so a reply must set it before its rows are taken.
    if (!info || !info->Result)
        co_return;
    requestsData = info->Data;
    // Whoever takes it up decides where.
    for (RequestData& each : requestsData)
        if (each.mapname.empty())
            each.mapname = AppSettings::instance->GetMapName(MatchMakerController::instance->mapName);
    // Comes after the map names are filled in, so that the browser finds complete rows.
    RoomBrowser::instance->Refresh();
}
