#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/data/Records.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/time/SideTask.h"
#include "game/editor/draft/GuestWork.h"
#include "game/editor/draft/MapPart.h"
#include "game/editor/draft/MapThings.h"

/// The record of a map while players edit it together. It is the same for all of them: the master opens a
/// map, and whoever comes later gets it from there.
///
///     MapDraft& draft = *MapDraft::instance;
///     draft.Change("environment/fogDensity", 0.02f);
///     draft.Change("stages/0/Waves/waves/2", wave);
///     draft.Change("stages/0/Waves/waves/-", wave);    // one more
///     draft.Remove("stages/0/Waves/waves/2");
///     draft.Change({{"mainDifficulty", ToJson(name)}, {"stages/0/Waves", ToJson(waves)}});    // or neither
///
/// How parts are named is in `MapPart.h`. Others may be changing its neighbours, or another number of the
/// same wave. The master decides in which order changes count, so a guest sees its own a moment later. What
/// builds on a list that somebody else has changed in this moment is refused, and the player is told.
///
/// What lies in the land is not in this record, but in the scene: `Open` gives it, and `Save` takes it.
class MapDraft : public Component {
public:
    static void Describe(ClassOf<MapDraft>& it);

    /// None outside of the editor.
    static inline Instance<MapDraft> instance;

    // ---- Reading

    /// Empty until it is open.
    const MapRecords::World& Map() const { return map; }
    /// As it will be when all that this player has asked for is done. Make lists of those in here, or the
    /// last change of a busy guest is lost.
    const MapRecords::World& Expected() const;
    bool IsOpen() const { return isOpen; }
    /// All have left it for a match, and it is as they have left it: the `EditorMemory` is of this map.
    bool GoesOn() const { return goesOn; }
    Event<> Opened;
    /// With the name of the part, whoever has changed it. After a part was removed from a list, the next ones
    /// have moved up.
    Event<const std::string&> Changed;
    /// Nothing of what this player has asked for was done, since somebody else was faster.
    Event<> Outdated;

    // ---- Changing

    template <class T>
    void Change(const std::string& part, const T& value) {
        Ask(part, ToJson(value));
    }
    /// One of a list.
    void Remove(const std::string& part) { Ask(part, ""); }
    /// What belongs together: all of it, unless somebody else has changed some meanwhile. It is also taken
    /// back as a whole.
    void Change(const PartChanges& parts);
    /// Something in the land has changed.
    void NoteChange() { ++changes; }
    /// How many there were so far, in record and land.
    int Changes() const { return changes; }

    // ---- For the master

    /// As `ReadMap` gives it, or a new one with an id. Returns what lies in its land. It `GoesOn` if you say
    /// so.
    std::vector<MapThing> Open(MapRecords::World record, bool isAsLeft = false);
    /// What `Save` writes. Throws `MapRefused`.
    MapRecords::World RecordWith(const std::vector<MapThing>& things) const;
    /// On the disk of this player, whose own map it is from then on. Goes on while the game does, and ends
    /// with `Saved`.
    void Save(const std::vector<MapThing>& things);
    /// Others are about to come, who may change all of it. What it is now stays beside it (`BeforeGuests.h`).
    void KeepBeforeGuests(const std::vector<MapThing>& things);
    /// It follows within seconds. Until then nobody hears that an earlier one is done.
    void AwaitSave() { isSaveAwaited = true; }
    bool IsSaveAwaited() const { return isSaveAwaited; }
    /// Whether all is on the disk. If not, the old files are as they were.
    Event<bool> Saved;
    bool IsSaving() const { return isSaveAwaited || writing; }
    /// Since it was opened or saved.
    bool HasChanges() const { return changes != savedChanges; }
    /// What the caller of a remote call wants done to the map: at once for the master, and for guests within
    /// the time that they may take. False when they ask for too much, and it is dropped.
    bool DoForCaller(std::function<void()> work);
    /// What that begins beside the game counts, too.
    void ChargeCaller(double seconds) { guestWork.Charge(seconds); }
    void ChargeCallerBytes(std::size_t bytes) { guestWork.ChargeBytes(bytes); }
    /// A guest is to get an answer that is longer than its question: now, or else ask again in the next
    /// frame.
    bool MayAnswer(int player) { return guestWork.MayAnswer(player); }

    // ---- For guests

    /// What the master has saved is on this disk too.
    void NoteSaved() { savedChanges = changes; }
    /// The session is over. From here on this player changes and saves it alone, with all that the master
    /// hasn't answered.
    void GoOnAlone() {
        map = Expected();
        isAlone = true;
        requests.clear();
    }

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void Ask(const std::string& part, const std::string& json);
    /// With `isWhole` only as long as all parts are as this player sees them.
    void Send(const PartChanges& changes, bool isWhole);
    /// So that this player can take it back.
    void NoteDeed(const PartChanges& changes) const;
    /// Of each part, what it has to be for that.
    using Basis = std::vector<std::pair<std::string, std::string>>;
    static void NoteStep(const PartChanges& before, const Basis& after, const std::string& what = "");
    void Give(int player);
    bool FinishWriting();
    void FinishCopying();

    void AskForMap();
    /// Parts that change together, until the last one has come.
    struct Wanted {
        PartChanges changes;
        /// What the asker knew of each, or 0 where that doesn't matter.
        std::vector<int> marks;
        std::size_t size = 0;
    };
    void PrepareChange(const std::string& part, const std::string& json, int mark);
    /// With all that was prepared.
    void AskForChange(const std::string& part, const std::string& json, int mark, int number, int knownMoves,
                      int knownRefusals);
    bool IsOutdated(const Wanted& wanted, bool knowsLists) const;
    /// False when the map can't be so.
    bool Grant(int asker, int number, const PartChanges& wanted);
    void Refuse(int asker, int number, bool isOutdated);
    void PrepareNews(const std::string& part, const std::string& json);
    void TakeChange(const std::string& part, const std::string& json, int asker, int number);
    void TakeRefusal(int number, bool isOutdated);
    void Take(const PartChanges& news);
    void DropRequestsUpTo(int number);
    void TakeMap(int movesSoFar, bool isAsLeft);

    MapRecords::World map;
    /// None until somebody asks for it.
    mutable std::optional<MapRecords::World> expected;
    bool isOpen = false, goesOn = false;
    bool isAlone = false;
    /// Guests who have asked for it. Each gets it once, as soon as it is open.
    std::set<int> guests;
    struct Request {
        int number = 0;
        PartChanges changes;
    };
    /// Of this player, and not answered yet, the first first.
    std::vector<Request> requests;
    int lastRequest = 0;
    /// How often parts of lists have moved. Who has not heard of the last time may mean another one.
    int moves = 0;
    /// By the master, of each player; a guest counts its own. What was asked for before one heard of the last
    /// may build on what isn't there.
    std::map<int, int> refusals;
    /// Of each player.
    std::map<int, Wanted> prepared;
    PartChanges preparedNews;
    int changes = 0, savedChanges = 0;
    GuestWork guestWork;

    bool isSaveAwaited = false;
    std::optional<SideTask<std::string>> writing;
    int changesWritten = 0;
    std::optional<SideTask<std::string>> copying;
};
