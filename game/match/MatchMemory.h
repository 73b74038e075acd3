#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/rooms/Person.h"

class ControllableActor;
class ZelvorActor;

/// Sees to it that nobody gains or loses by leaving a match and coming back: side, score, minerals, deaths
/// and what they have built are theirs again, and the match pays them once, also when they come back after
/// its end. Until then their side looks after their units. It sits beside the hub.
///
/// People are known by their `PersonOf`. Every peer remembers them, since any may be the next master, and a
/// newcomer is told.
class MatchMemory : public Component {
public:
    static void Describe(ClassOf<MatchMemory>& it);

    /// What their properties said when they left. Empty for who has not been here before.
    ValueTable RecordOf(const RoomPlayer& player) const;
    /// Those of all who have left and not come back.
    std::vector<ValueTable> RecordsOfAbsent() const;
    /// Those of them that count for a side. None where everybody fights alone.
    static std::vector<ValueTable> RecordsForSides();
    /// The match's time when the last of that side's rivals left it. None when nobody did, or before the
    /// start.
    std::optional<float> WhenRivalsLeft(int side) const;
    /// Which this player has built or won.
    void AddWork(const ZelvorActor& built);

private:
    /// As they left.
    struct Leaver {
        ValueTable record;
        /// Seconds of the match at their death; below 0 they were alive.
        float diedAt = -1;
        /// The same of their leaving; below 0 it had not begun.
        float leftAt = -1;
    };

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void SetMatchId(const std::string& id) { matchId = id; }
    /// The board pays at the end.
    void NotePaid();
    void NoteWork(int view, float supply);
    void NotePerson(const RoomPlayer& player) { persons[player.number] = PersonOf(player); }
    void Remember(const RoomPlayer& leaver, Ending why);
    void Welcome(int player);
    void GiveBackWorks(const RoomPlayer& returned) const;

    // On the newcomer's peer.
    /// It sees the board. The record is empty for who has missed all of the match.
    void JoinAfterTheEnd(bool victory, int winnerTeam, float seconds, const ValueTable& record);
    /// All who could have told are gone, and nothing leads on from here.
    void LeaveUnlessTold();
    void TakePersons(const ValueList& numbersAndPersons);
    void TakeLeaver(int person, const ValueTable& record, float diedAt, float leftAt);
    void Return(const Leaver& before);
    Routine DieAgain(Leaver before);

    /// Who has built it, if a player has.
    int BuilderOf(const ZelvorActor& actor) const;
    void FindCommanders();
    void LimitArmies();
    void Command(ControllableActor& unit) const;

    /// The same on all peers, and another each time the level is loaded.
    std::string matchId;
    /// By the numbers of all who have ever been here.
    std::map<int, int> persons;
    std::map<int, Leaver> leavers;
    /// By person: when those died who are dead.
    std::map<int, float> deaths;
    /// Supply, by view.
    std::map<int, float> works;
};
