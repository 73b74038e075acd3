/*
 * Downloads, copies and deletes maps, each as a routine that `work` holds, so that a second
 * request is dropped while one runs. Playing and editing go through `Get`, copying starts its own
 * download, and all of them end in `Follow`, which calls the continuation only when the map has
 * arrived. Deleting asks the player first; then `DeleteEverywhere` stops the upload, asks the web
 * service and removes the map from this device last. Whoever passes a continuation can't count on
 * its being called: it is left out after a failure, a refusal or a dropped request.
 */
#include "game/online/maps/MapActions.h"

#include "engine/text/Guid.h"
#include "engine/text/Strings.h"
#include "game/editor/EditorTravel.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/MapDialogs.h"
#include "game/online/maps/MapUploads.h"
#include "game/online/service/ServicePaths.h"
#include "game/world/map/MapFolder.h"

namespace {

void Complain(const std::string& text) {
    MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"), WithoutTags(text));
}

/// Whether it is private stands in its record, which may lie on another device.
bool MayOthersHave(const std::string& uid) {
    // Empty if the map is not among one's own here, or if it has no record that can be found.
    const std::optional<MapRecords::World> here = Contains(OwnMaps(), uid) ? FindMap(uid) : std::nullopt;
    // Without a record an uploaded map counts as one that others may have. With a record, its
    // status has to be above 0. A map that was never uploaded gives false in either case.
    return WasUploaded(uid) && (!here || here->status > 0);
}

}  // namespace

void MapActions::GetToPlay(const wsMapInfo& map, const Thumbnail& picture, std::function<void()> then) {
    Get(map, picture, true, std::move(then));
}

void MapActions::Get(const wsMapInfo& map, const Thumbnail& picture, bool isToPlay,
                     std::function<void()> then) {
    if (!work.IsDone())
        return;
    // Asked before anything is loaded. An empty reason means that the map can be opened.
    if (const std::string reason = CommunityMapsUIController::WhyTooNew(map.EditorVersion); !reason.empty())
        return Complain(reason);
    CommunityMapsUIController& maps = *CommunityMapsUIController::instance;
    // The copy of the web service repairs it.
    const bool isBroken = !isToPlay && Contains(OwnMaps(), map.MapId) && !FindMap(map.MapId);
    // The order matters: to play, even one's own map is loaded as it is for all. Otherwise one's
    // own on the service, or one listed here whose record can't be found, comes by `LoadOwnMap`,
    // and the rest by `LoadMapData`.
    const MapDownload download = isToPlay                         ? maps.LoadMapForAll(map.MapId)
                                 : map.isOwnOnService || isBroken ? maps.LoadOwnMap(map.MapId)
                                                                  : maps.LoadMapData(map.MapId);
    MapDialogs::instance->ShowDownload(download, map.MapName, picture);
    work = Start(Follow(download, std::move(then)));
}

void MapActions::Edit(const wsMapInfo& map, const Thumbnail& picture) {
    // Only the id is kept, as `map` is a reference that may not last until the download is done.
    Get(map, picture, false, [uid = map.MapId] {
        // It may come from another device of this player.
        if (!IsFixed(uid)) {
            NoteOwnMap(uid);
            NoteUploadedMap(uid);
            MapUploads::NoteArrival(CommunityMapsUIController::instance->thisWorld);
        }
        EditOwnMap(uid);
    });
}

void MapActions::Copy(const wsMapInfo& map, const Thumbnail& picture,
                      std::function<void(const std::string&)> then) {
    if (!work.IsDone())
        return;
    // The id is made up before the download, so that `then` can be told under which one the copy
    // lies.
    const std::string uid = NewGuid();
    const MapDownload download = CommunityMapsUIController::instance->CloneMap(map.MapId, uid);
    MapDialogs::instance->ShowDownload(download, map.MapName, picture);
    work = Start(Follow(download, [uid, then = std::move(then)] { then(uid); }));
}

// Both parameters are taken by value, since they have to outlive the wait.
Routine MapActions::Follow(MapDownload download, std::function<void()> then) {
    co_await download;
    if (download.HasFailed())
        Complain(download.Problem());
    // This is asked even after a failure; the routine goes on until the last check below.
    if (!download.Copy().empty()) {
        MainMenuController& menu = *MainMenuController::instance;
        menu.ShowMessage(WithoutTags(CommunityMapsUIController::instance->thisWorld.title),
                         WithoutTags(Filled("MapWasCopied", download.Copy())));
        // What follows may lead out of the menu; whoever has gone to another page wants to stay there.
        const MainMenuController::Section page = menu.currentSection;
        // The player first closes the message, so that `then` does not take it away unread.
        co_await Until([&menu] { return !menu.genericPanel->IsOpen(); });
        if (menu.currentSection != page)
            co_return;
    }
    // A download that has neither failed nor arrived ends here without a word and without `then`.
    if (download.HasArrived())
        then();
}

void MapActions::Delete(const wsMapInfo& map, std::function<void()> then) {
    // Another one may be shown by the time of the answer.
    MapDialogs::instance->AskToDelete(map.MapName, MayOthersHave(map.MapId),
                                      [this, uid = map.MapId, then = std::move(then)] {
                                          // Asked only now and not when the dialog opened, as
                                          // other work may have begun while it waited for the
                                          // player.
                                          if (work.IsDone())
                                              work = Start(DeleteEverywhere(uid, then));
                                      });
}

Routine MapActions::DeleteEverywhere(std::string uid, std::function<void()> then) {
    // The upload is stopped and its last call awaited before anything is deleted. Only then is it
    // asked whether the map was uploaded.
    const WebCall lastRecord = MapUploads::instance->Stop(uid);
    co_await lastRecord;
    // A map that was never uploaded needs no consent of the service and is deleted at once.
    if (WasUploaded(uid)) {
        const WebCall call = WebApi::instance->Send(
            ServicePaths::Maps,
            {{"t", "delete"}, {"u", CoreUser::instance->GetNickName()}, {"mapid", uid}, {"hash", ""}});
        co_await call;
        // It stays here as long as others still have it.
        if (const auto problem = FindObjection(call.Reply()))
            co_return Complain(problem->Text());
    }
    // The map has to be gone before `then`, which makes the lists search again.
    DeleteMap(uid);
    then();
}
