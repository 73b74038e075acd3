#pragma once

#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/rooms/RoomData.h"
#include "engine/time/Routine.h"
#include "engine/time/SideTask.h"
#include "game/editor/draft/MapThings.h"

/// Gives all who edit a map the files that its master has saved, so that each of them has the same on the
/// disk, and can play it; and gives them to who joins a match on a map that no web service has just so: it
/// may only be tried, or have been changed since. It belongs to the session launcher, whose calls arrive
/// before the scene of a room.
///
/// Files travel in small pieces, of which each is answered: calls come in order, and whatever else players do
/// must not wait for a picture.
class MapCopies : public Component {
public:
    static void Describe(ClassOf<MapCopies>& it);

    static inline Instance<MapCopies> instance;

    // ---- For the master

    /// What lies on its disk now. Newcomers get that too.
    void Give(const MapRecords::World& map);
    /// Nobody is waiting for it any more.
    bool HaveAll() const;

    // ---- For a guest

    /// Who has just joined a match on a map that isn't here. Ends once it is, or can't be had.
    Routine AskForPlayed();
    /// This player has changed something in the map, and so keeps it once the master is gone.
    static void NoteWork() { *hasWorked = true; }
    /// The session is over: what there is now becomes a map of this player's own, with an id of its own, and
    /// ends with `MapDraft::Saved`.
    void Keep(const std::vector<MapThing>& things);
    /// Where the map lies that was kept, or that it could not be saved: in the player's language, and told
    /// once. Empty when there is nothing to tell.
    static std::string TakeNews();

private:
    using Files = std::map<std::string, std::string>;

    struct Piece {
        std::string name, bytes;
        bool isFirst;
    };
    struct Guest {
        /// What it has got, or is on its way, needn't travel again: a hash of each file by its name.
        std::map<std::string, std::size_t> has;
        std::deque<Piece> pieces;
        int unanswered = 0;
        enum class State { Getting, Writing, Done } state = State::Getting;
        /// In real time. Who takes longer is not waited for.
        double patience = 0;
    };

    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void Collect(const MapRecords::World& map);
    void GiveTo(int player);
    void SendOn(int player, Guest& guest);

    void TakePiece(const std::string& name, const std::string& bytes, bool isFirst);
    void NotePiece();
    void TakeCopy(const std::vector<std::string>& names);
    void NoteCopy();
    void AskForCopy();
    void RefuseCopy() { isAsking = false; }

    void OnRoomLeft(Ending why);
    /// The master has gone from a match on this map, or on the way there or back.
    void KeepTried(const std::string& old);
    void TellInMenu();

    // ---- Of the master
    Files files;
    std::map<int, Guest> guests;

    // ---- Of a guest
    bool isAsking = false;
    Files received;
    std::optional<SideTask<bool>> writing;
    // Each scene has a launcher of its own.
    static inline PerGame<bool> hasWorked{false};
    /// Of the maps that its master has sent in this scene.
    static inline PerGame<std::set<std::string>> idsOfScene;
    /// What the player doesn't know yet.
    struct News {
        /// Of the copy.
        std::string title;
        bool isKept = false;
        /// The match has gone on without them.
        bool hasMasterLeft = false;
    };
    static inline PerGame<std::optional<News>> news;
};
