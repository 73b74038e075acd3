#include "game/editor/sharing/MapSharing.h"

#include <utility>

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/text/Date.h"
#include "engine/text/Guid.h"
#include "game/editor/MapDraft.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/script/MapRule.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/ServicePaths.h"
#include "game/online/WebApi.h"
#include "game/online/maps/MapParcel.h"
#include "game/online/maps/MapUploads.h"
#include "game/world/map/MapFolder.h"

namespace {

const ServiceProblem MapWaitsForChecks{.key = "MapWaitsForChecks"};

}  // namespace

void MapSharing::Describe(ClassOf<MapSharing>&) {}

void MapSharing::OnCreated() {
    instance = *this;
    // Before the editor hears of it, and perhaps leaves.
    object.Get<MapDraft>()->Saved.Add(*this, &MapSharing::OnSaved);
    object.Get<MapDraft>()->Opened.Add(*this, &MapSharing::OnOpened);
}

void MapSharing::OnFirstFrame() {
    LogVisit();
}

void MapSharing::LogVisit() {
    const std::string nick = CoreUser::instance->GetNickName();
    if (WebApi::instance->Host().empty() || nick.empty())
        return;
    visit = WebApi::instance->Send(ServicePaths::Visits,
                                   {{"boardID", "Editor"},
                                    {"username", nick},
                                    {"desc", std::string(NameOf(AppSettings::instance->deviceType))},
                                    {"submitted", std::to_string(Date::Now().LocalSeconds())},
                                    {"difficulty", "Editor"},
                                    {"mode", "Editor Start"},
                                    {"win", "0"}});
}

std::string MapSharing::Reason() const {
    std::string text;
    for (const ServiceProblem& reason : reasons)
        text += (text.empty() ? "" : " ") + reason.Text();
    return text;
}

void MapSharing::Show(Place now, const std::vector<ServiceProblem>& why) {
    place = now;
    reasons = why;
    Changed.Raise();
}

void MapSharing::ShowOnlyHere(const std::optional<ServiceProblem>& problem) {
    std::vector<ServiceProblem> why;
    // Of a shared map, the version before may be there, and stays.
    if (statusBefore.value_or(0) == 0)
        why.push_back({.key = "MapIsOnlyHere"});
    if (problem)
        why.push_back(*problem);
    Show(Place::OnlyHere, why);
}

// ---- Bringing it there

void MapSharing::OnOpened() {
    const MapRecords::World& map = object.Get<MapDraft>()->Map();
    if (!network->Room().IsMaster())
        return;
    if (MapUploads::HasArrived(map))
        Show(Place::OnService);
    else if (map.status == 0)
        bringing = Start(Bring());
    else
        Show(Place::OnlyHere, {MapWaitsForChecks});
}

void MapSharing::OnSaved(bool isWhole) {
    if (!isWhole) {
        const ServiceProblem problem{.key = "MapNotSaved"};
        Show(Place::Failed, {problem});
        return EndPublishing(problem);
    }
    if (!network->Room().IsMaster())
        return;
    if (const std::string old = std::exchange(lostId, ""); !old.empty())
        DeleteMap(old);
    const std::optional<ServiceProblem> refused = std::exchange(refusal, std::nullopt);
    bringing.Stop();
    if (object.Get<MapDraft>()->Map().status == 0 || IsPublishing())
        bringing = Start(Bring());
    else
        Show(Place::OnlyHere, {refused.value_or(MapWaitsForChecks)});
}

Routine MapSharing::Bring() {
    const MapRecords::World& map = object.Get<MapDraft>()->Map();
    const MapUpload upload = MapUploads::instance->Send(map, ModifiersOf(map));
    Show(Place::UnderWay);
    co_await upload;
    if (upload.IsIdTaken() && TakeNewId())
        co_return;
    if (upload.HasArrived())
        Show(Place::OnService);
    else
        ShowOnlyHere(upload.Problem());
    EndPublishing(upload.Problem());
}

bool MapSharing::TakeNewId() {
    if (std::exchange(hasNewId, true))
        return false;
    MapDraft& draft = *object.Get<MapDraft>();
    const std::string uid = NewGuid();
    MapParcel::ByName pictures = MapParcel::FilesHere(draft.Map());
    pictures.erase(draft.Map().UID + ".txt");
    try {
        PlaceForOwnMap(uid)(pictures);
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return false;
    }
    lostId = draft.Map().UID;
    draft.Change("UID", uid);
    // Which brings it there again.
    WorldEditor::instance->Save();
    return true;
}

// ---- Publishing

void MapSharing::Publish(int status) {
    if (!network->Room().IsMaster() || IsPublishing())
        return;
    MapDraft& draft = *object.Get<MapDraft>();
    statusBefore = draft.Map().status;
    draft.Change("status", status);
    Show(Place::UnderWay);
    WorldEditor::instance->Save();
}

void MapSharing::EndPublishing(const std::optional<ServiceProblem>& problem) {
    const std::optional<int> before = std::exchange(statusBefore, std::nullopt);
    if (!before)
        return;
    MapDraft& draft = *object.Get<MapDraft>();
    if (problem && draft.Map().status != *before) {
        draft.Change("status", *before);
        refusal = problem;
        WorldEditor::instance->Save();
    }
    Published.Raise(!problem, problem ? problem->Text() : "");
}
