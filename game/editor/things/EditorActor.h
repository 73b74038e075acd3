#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/network/Streamed.h"
#include "engine/network/Timeline.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Bounds.h"
#include "game/editor/draft/MapThings.h"
#include "game/editor/things/Company.h"
#include "game/editor/things/ThingGroup.h"

class ThingInHand;
class ThingLook;

/// A thing of the map on the `MapTable`, the same for all players. Whoever moves it, by hand, with the mouse
/// or on a page, has it between `BeginCarry` and `EndCarry`; a `Company` does that for its whole group.
///
///     MapThing wanted = actor->Thing();
///     wanted.actor.Team = 1;
///     actor->Change(wanted);
///
/// The master decides in which order changes count, so a guest sees its own a moment later.
class EditorActor : public Component, public Streamed {
public:
    static void Describe(ClassOf<EditorActor>& it);

    /// By the id of its `Thing`. None while it is deleted.
    static Ref<EditorActor> Find(int id);
    /// For a new thing of this player: none in this map has it, or has had it since all came here.
    static int NewId();

    // ---- What it is

    /// As the map has it now. While somebody carries it, its place is still the old one.
    const MapThing& Thing() const { return thing; }
    /// With the place and the size that it has while it is carried.
    MapThing ThingAsSeen() const;
    MapThing ThingAt(const Company::Place& place) const;
    /// "Prop", "WarpGate", "PlayerSpawns": what the map calls it, or else the list in which it is.
    std::string Kind() const;
    ThingGroup Group() const { return ThingGroup(*this); }
    /// Whatever it was, and whoever has changed it.
    Event<> Changed;

    // ---- Changing it for all players

    /// Its id, kind and list stay. Of a guest's wishes place, size and group are granted, and a door's delay.
    void Change(const MapThing& wanted);
    /// Its creator and the master may delete it, but nobody the last one of what a match on this map needs
    /// once those are gone. The key of a text; empty when it may be deleted.
    std::string WhyItStays(const ThingGroup::Things& going = {}) const;
    /// With its group, so many metres of the played world beside them. While it is carried the copies are
    /// where it would be put down.
    Ref<EditorActor> Clone(Vector3 beside = {});

    /// As large as a thing may be, and as small. One that was smaller may stay so.
    Vector3 WithinLimits(Vector3 scale) const;

    /// The space that it takes on the table.
    Bounds Reach() const;
    /// A part of it is there, and not only the air in an arch.
    bool IsAt(Vector3 point) const;
    /// A zone has other things in it.
    bool IsZone() const;

    // ---- Carrying it

    /// From here on it goes where this player puts its `transform`, and the others see that. False, and
    /// nothing happens, while another player carries it.
    bool BeginCarry();
    /// Where it is now is its place in the map, or it goes back to where it was.
    void EndCarry(bool stays = true);
    bool IsCarried() const { return isCarried; }
    /// Out of this player's hand, to where that took it.
    void PutBack();
    /// By this player, since it came.
    bool WasMoved() const { return wasMoved; }
    /// On this computer nobody carries it meanwhile. The options can lock all things, or all hiding zones.
    void SetActorLocked(bool locked);
    bool IsLocked() const;
    /// This player has chosen it, or would with the next press.
    void ShowSelected(bool on);
    void ShowPointedAt(bool on);

private:
    void OnNetworkCreated(const ValueList& data) override;
    void OnFrame() override;
    void OnDisabled() override;
    void WriteState(ValueList& state) override;
    void ReadState(StateReader& state) override;

    /// But for its place, which `MovedThings` notes.
    static void NoteDeed(const MapThing& before, const MapThing& after);
    static void NoteLock(int id, bool locked);
    void AskForChange(const std::string& text, int number);
    void Grant(int asker, const std::string& text, int number);
    /// Nothing changes for others. The asker gets the thing as it is, which settles all up to that number.
    void Refuse(int asker, int number);
    void AnswerRefused();
    void TakeThing(int asker, const std::string& text, int number);

    void Show();
    Company::Place PlaceInMap() const;
    /// Whatever the options say.
    bool IsLockedAlone() const;
    void FollowOptions();
    /// The land has no room for it, with all that came before.
    bool IsTooMuch() const;
    void Go();
    void LoseToOther();
    std::string WhyItStaysFor(int player, const ThingGroup::Things& going) const;
    bool IsNeeded(const ThingGroup::Things& going) const;

    MapThing thing;
    bool isCarried = false, wasMoved = false;
    /// Changes of this player, and up to which the master has answered them. What comes meanwhile is older.
    int asked = 0, answered = 0;
    /// By the master: the guests who wait for its answer, and to which of their changes.
    std::map<int, int> refused;
    Ref<ThingLook> look;
    Ref<ThingInHand> inHand;

    /// Where another player carries it.
    Timeline<Company::Place> seen;
    double lastSeen = 0;
};
