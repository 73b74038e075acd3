/*
 * Carries saved versions of the edited map to the service and keeps track of where the map is.
 * Opening and saving a draft can lead to `Bring`, which awaits the upload and shows its outcome if
 * no newer version has taken over. `Publish` only changes the status and saves; `OnSaved` then
 * fixes the version to wait for, and `EndPublishing` restores the old status on failure.
 * `publishing`, `refusal` and `lostId` are read by the next save, so they have to be set before
 * `Save` is called.
 */
#include "game/editor/sharing/MapSharing.h"

#include <utility>

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/text/Date.h"
#include "engine/text/Guid.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/script/MapRule.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/maps/MapBrowser.h"
#include "game/online/maps/MapParcel.h"
#include "game/online/maps/MapUploads.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"
#include "game/world/map/MapFolder.h"

namespace {

const ServiceProblem MapWaitsForChecks{.key = "MapWaitsForChecks"};

/// None when it makes no sense.
std::optional<int> VersionIn(const std::string& record) {
    try {
        return MapRecords::World::LoadFromJSON(record).version;
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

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
    if (!publishing || publishing->statusBefore == 0)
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
    // A map noted as arrived is shown as shared at once; only afterwards is the service asked
    // whether it still has it.
    if (MapUploads::HasArrived(map)) {
        Show(Place::OnService);
        Start(BringIfLost());
    } else if (map.status == 0)
        Start(Bring());
    else
        Show(Place::OnlyHere, {MapWaitsForChecks});
}

Routine MapSharing::BringIfLost() {
    const MapRecords::World& map = object.Get<MapDraft>()->Map();
    const std::string uid = map.UID;
    const int version = map.version;
    const WebCall call = MapParcel::AskForRecord(uid);
    co_await call;
    const auto record = FetchedText(call.Reply());
    // With version 6 here, a record of version 4 means a loss, while an unreadable one counts as 6
    // and means none. Without a record only the `Unknown` status is a loss, so that other failures
    // don't cause an upload.
    const bool isLost = record ? VersionIn(*record).value_or(version) < version
                               : record.Problem().status == ServiceProblem::Unknown;
    if (!isLost)
        co_return;
    MapUploads::ForgetArrival(uid);
    // What was saved meanwhile goes its own way.
    if (map.UID != uid || map.version != version)
        co_return;
    // Its maker may have deleted a published one from another device.
    if (!record && map.status > 0)
        Show(Place::OnlyHere, {MapWaitsForChecks});
    else
        Start(Bring());
}

void MapSharing::OnSaved(bool isWhole) {
    if (!isWhole) {
        const ServiceProblem problem{.key = "MapNotSaved"};
        Show(Place::Failed, {problem});
        // Only the save that should carry the new status ends the publishing here. Once `version`
        // is set, the outcome is left to `Bring`.
        if (publishing && !publishing->version)
            EndPublishing(problem);
        return;
    }
    if (!network->Room().IsMaster())
        return;
    // The old map is deleted only when the draft has been saved whole under its new id; after a
    // failed save, `lostId` waits for the next.
    if (const std::string old = std::exchange(lostId, ""); !old.empty())
        DeleteMap(old);
    const std::optional<ServiceProblem> refused = std::exchange(refusal, std::nullopt);
    const MapRecords::World& map = object.Get<MapDraft>()->Map();
    // The first whole save after `Publish` carries the new status, so its version is the one to
    // wait for. Later saves of a published map are not sent.
    const bool isToPublish = publishing && !publishing->version;
    if (isToPublish)
        publishing->version = map.version;
    if (map.status == 0 || isToPublish)
        Start(Bring());
    else
        Show(Place::OnlyHere, {refused.value_or(MapWaitsForChecks)});
}

Routine MapSharing::Bring() {
    const MapRecords::World& map = object.Get<MapDraft>()->Map();
    const std::string uid = map.UID;
    const int version = sentLast = map.version;
    const MapUpload upload = MapUploads::instance->Send(map, ModifiersOf(map));
    Show(Place::UnderWay);
    co_await upload;
    // An upload that neither arrived nor has a problem gave way to another, which reports for
    // itself. `TakeNewId` comes last in the condition below, since it changes the draft and must
    // not run when another map is open by now.
    const bool isReplaced = !upload.HasArrived() && !upload.Problem();
    if (isReplaced || uid != map.UID || (upload.IsIdTaken() && TakeNewId()))
        co_return;
    // Else what is shown is that of a newer one.
    if (version == map.version && upload.HasArrived())
        Show(Place::OnService);
    else if (version == map.version)
        ShowOnlyHere(upload.Problem());
    // If version 5 is the first with the new status, an upload of version 4 says nothing about it.
    // If 5 fails when 6 has already been sent, 6 decides; if 5 arrives, the publishing is over.
    const bool hasNewStatus = publishing && publishing->version && version >= *publishing->version;
    // One that follows may still do it.
    if (hasNewStatus && (upload.HasArrived() || version == sentLast))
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
        // The files are copied before the draft changes, so a failure here leaves it with its old
        // id.
        PlaceForOwnMap(uid)(pictures);
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return false;
    }
    lostId = draft.Map().UID;
    draft.Change("UID", uid);
    // Without this the next save wouldn't count as the one to publish, and `OnSaved` would hold
    // back a map whose status isn't 0.
    if (publishing)
        publishing->version.reset();
    // Which brings it there again.
    WorldEditor::instance->Save();
    return true;
}

// ---- Publishing

void MapSharing::Publish(int status) {
    if (!network->Room().IsMaster() || IsPublishing())
        return;
    MapDraft& draft = *object.Get<MapDraft>();
    publishing = {draft.Map().status, std::nullopt};
    draft.Change("status", status);
    Show(Place::UnderWay);
    WorldEditor::instance->Save();
}

void MapSharing::EndPublishing(const std::optional<ServiceProblem>& problem) {
    // Needs a publishing under way. It is cleared first, so that the save below isn't taken for
    // another attempt and listeners of `Published` can publish again.
    const int before = std::exchange(publishing, std::nullopt)->statusBefore;
    MapDraft& draft = *object.Get<MapDraft>();
    // Refused on the way from 0 to 1, the map is saved with 0 again, and `OnSaved` sends it as a
    // private one. Refused from 2 to 1, it gets its 2 back, isn't sent, and the refusal is shown
    // as the reason.
    if (problem && draft.Map().status != before) {
        draft.Change("status", before);
        refusal = problem;
        WorldEditor::instance->Save();
    }
    // Its maker is told to look there for it.
    if (!problem && draft.Map().status > 0)
        MapBrowser::BeginWithNewest(ValueOf<GameType>(draft.Map().mainGameMode));
    Published.Raise(!problem, problem ? problem->Text() : "");
}
