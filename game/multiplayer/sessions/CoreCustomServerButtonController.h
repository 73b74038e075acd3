#pragma once

#include <string>

#include "engine/time/Routine.h"
#include "game/multiplayer/sessions/SessionRow.h"

class TextField;

/// A row of a list of sessions, as a way in: it gets the map, asks for the password, and then enters or
/// creates the room.
class CoreCustomServerButtonController : public SessionRow {
public:
    static void Describe(ClassOf<CoreCustomServerButtonController>& it);

    /// What its button does: `RowClicked`, for a players' map once that is here.
    void Choose();
    void RowClicked();
    void EnterRoom();
    /// The player's answer; the room's master checks it.
    void CheckRoomPassword(const Ref<TextField>& input);

    void DownloadCommunityMapContent(const std::string& uid);
    void CheckLoadoutBeforeEnter();

    void AnswerToPlayerRequest(const std::string& id) { errand = Start(AnswerToRequest(id)); }

    /// For a map, the web, or the player's answer in a dialog: it has to stay what it is meanwhile.
    bool IsWaiting() const;

private:
    void ChooseMap(const std::string& level, const std::string& uid);
    void OpenBattle();
    Routine Download(std::string uid);
    Routine AnswerToRequest(std::string id);

    /// A download or a web request.
    RoutineHandle errand;
};
