#include "game/online/maps/MapActions.h"

#include "engine/text/Guid.h"
#include "game/editor/EditorTravel.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/MainMenuController.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/MapDialogs.h"

namespace {

void Complain(const std::string& text) {
    MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"), WithoutTags(text));
}

}  // namespace

void MapActions::Get(const wsMapInfo& map, const Thumbnail& picture, std::function<void()> then) {
    if (!work.IsDone())
        return;
    if (const std::string reason = CommunityMapsUIController::WhyTooNew(map.EditorVersion); !reason.empty())
        return Complain(reason);
    const MapDownload download = CommunityMapsUIController::instance->LoadMapData(map.MapId);
    MapDialogs::instance->ShowDownload(download, map.MapName, picture);
    work = Start(Follow(download, std::move(then)));
}

void MapActions::Edit(const wsMapInfo& map, const Thumbnail& picture) {
    Get(map, picture, [uid = map.MapId] {
        // It was made here once, and only the web service still had it.
        if (!IsFixed(uid)) {
            NoteOwnMap(uid);
            NoteUploadedMap(uid);
        }
        EditOwnMap(uid);
    });
}

void MapActions::Copy(const wsMapInfo& map, const Thumbnail& picture,
                      std::function<void(const std::string&)> then) {
    if (!work.IsDone())
        return;
    const std::string uid = NewGuid();
    const MapDownload download = CommunityMapsUIController::instance->CloneMap(map.MapId, uid);
    MapDialogs::instance->ShowDownload(download, map.MapName, picture);
    work = Start(Follow(download, [uid, then = std::move(then)] { then(uid); }));
}

Routine MapActions::Follow(MapDownload download, std::function<void()> then) {
    co_await download;
    if (download.HasFailed())
        Complain(download.Problem());
    else if (download.HasArrived())
        then();
}

void MapActions::Delete(const wsMapInfo& map, std::function<void()> then) {
    // Another one may be shown by the time of the answer.
    MapDialogs::instance->AskToDelete(map.MapName, [this, uid = map.MapId, then = std::move(then)] {
        if (work.IsDone())
            work = Start(DeleteEverywhere(uid, then));
    });
}

Routine MapActions::DeleteEverywhere(std::string uid, std::function<void()> then) {
    if (WasUploaded(uid)) {
        const WebCall call = WebApi::instance->Send(
            "/Games/Api/customMaps.php",
            {{"t", "delete"}, {"u", CoreUser::instance->GetNickName()}, {"mapid", uid}, {"hash", ""}});
        co_await call;
        // It stays here as long as others still have it.
        if (const auto problem = FindObjection(call.Reply()))
            co_return Complain(problem->Text());
    }
    DeleteMap(uid);
    then();
}
