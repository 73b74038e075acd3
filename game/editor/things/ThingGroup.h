#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/classes/Ref.h"
#include "game/editor/draft/MapThings.h"

class EditorActor;

/// Things that are carried, copied and deleted as one: all that had the same `groupUID` when it was asked
/// for. A thing without one is a group of its own.
///
///     ThingGroup::Join({stone, agave});
///     for (const Ref<EditorActor>& one : stone->Group()) ...
///     stone->Group().Delete();
class ThingGroup {
public:
    using Things = std::vector<Ref<EditorActor>>;

    explicit ThingGroup(const EditorActor& thing);

    // The thing that was asked comes first.
    std::size_t size() const { return members.size(); }
    auto begin() const { return members.begin(); }
    auto end() const { return members.end(); }

    /// Makes one group of them, if there are several and they aren't one yet.
    static void Join(const Things& things);
    /// It is one thing alone, and of a kind that groups may have.
    bool MayJoin() const;
    /// All but what a match begins or ends with.
    static bool MayHave(const MapThing& thing);
    /// Of those that aren't locked, if there are any, and a zone only where all are zones. Its size is that
    /// of the group, whichever was chosen.
    Ref<EditorActor> Largest() const;
    /// Each goes its own way from here on.
    void Break() const;

    /// A group of what `copyOf` makes of each; its ids don't matter. The copies are this player's, who is
    /// told when the map may not have more of some. Returns that of the first, or none if there would be too
    /// many.
    Ref<EditorActor> Copy(const std::function<MapThing(const EditorActor&)>& copyOf) const;

    /// The key of a text, if this player can delete none of it; otherwise empty.
    std::string WhyItStays() const;
    /// Tells the player why some of it stays.
    void Delete() const;

private:
    Things Deletable() const;

    Things members;
};
