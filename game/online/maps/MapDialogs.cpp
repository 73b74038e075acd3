/*
 * Shows three dialogs over the menus: a download's progress, the question before a deletion, and a
 * score board. OnCreated publishes instance and binds the buttons. ShowDownload starts Follow,
 * which goes on beside the game's frames, while AskToDelete keeps an action for the confirm button
 * to run.
 */
#include "game/online/maps/MapDialogs.h"

#include <cmath>

#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/online/LeaderBoardUIController.h"

void MapDialogs::Describe(ClassOf<MapDialogs>& it) {
    it.Field("download", &MapDialogs::download);
    it.Field("deletion", &MapDialogs::deletion);
    it.Field("scores", &MapDialogs::scores);
    it.Field("picture", &MapDialogs::picture);
    it.Field("share", &MapDialogs::share);
    it.Field("progress", &MapDialogs::progress);
    it.Field("confirm", &MapDialogs::confirm);
    it.Field("board", &MapDialogs::board);
    it.Method("ShowScores", &MapDialogs::ShowScores);
}

void MapDialogs::OnCreated() {
    instance = *this;
    confirm->Pressed.Add(*this, [this] {
        // Closed first, so that a question which confirmed() asks in turn stays open.
        deletion->Close();
        confirmed();
    });
    download->safeAnswer->Pressed.Add(*this, [] { CommunityMapsUIController::instance->CancelDownload(); });
}

void MapDialogs::ShowDownload(const MapDownload& map, const std::string& name,
                              const std::shared_ptr<const Image>& thumbnail) {
    download->SetTitle(WithoutTags(name));
    picture->object.SetActive(bool(thumbnail));
    picture->SetImage(thumbnail);
    // Two Follow routines would write to the same bar, and the end of the older would close the
    // dialog of the newer.
    following.Stop();
    following = Start(Follow(map));
}

Routine MapDialogs::Follow(MapDownload map) {
    // What is done within 0.4 seconds skips the loop, so its dialog stays shut. Progress is shown
    // in whole percent: 0.256 gives 26.
    constexpr float ShortestWait = 0.4f;
    co_await RealSeconds(ShortestWait);
    while (!map.IsDone()) {
        progress->SetValue(map.Progress());
        share->SetText(Filled("Percent", std::to_string(std::lround(map.Progress() * 100))));
        if (!download->IsOpen())
            download->Open();
        co_await NextFrame();
    }
    download->Close();
}

void MapDialogs::AskToDelete(const std::string& name, bool isShared, std::function<void()> whenSure) {
    confirmed = std::move(whenSure);
    deletion->SetTitle(WithoutTags(name));
    deletion->SetText(LocalizationManager::GetText(isShared ? "DeleteSharedMap" : "DeleteMapQuestion"));
    deletion->Open();
}

void MapDialogs::ShowScores(const std::string& leaderBoardId) {
    scores->Open();
    board->ShowLevelRanking(leaderBoardId);
}
