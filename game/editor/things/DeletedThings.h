#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"
#include "game/editor/draft/MapThings.h"
#include "game/editor/things/Buildings.h"
#include "game/editor/things/MovedThings.h"

class EditorActor;

/// Deletes things for all players, and brings back what this player has deleted here, the last first. What
/// was deleted or added is one of the `Deeds`; what came back by `BringBack` no longer is.
class DeletedThings : public Component {
public:
    using Things = std::vector<Ref<EditorActor>>;

    static void Describe(ClassOf<DeletedThings>&) {}

    /// None outside of the editor.
    static inline Instance<DeletedThings> instance;

    /// They go together, and come back together. What stood on them comes down, until then.
    void Delete(const Things& going);
    /// What went last: to where it was, or where it would be by now if the land got smaller or was shaped;
    /// and selected. The player is told when the map has no more room for it.
    void BringBack();
    /// So that this player can take it back.
    static void NoteAdded(const EditorActor& thing);
    /// What was just added goes as if it had never been there.
    static void PutBack(const EditorActor& added);

    /// It came back last, and nobody has moved it since.
    bool IsJustBack(const EditorActor& thing) const;

    /// What would come back next, as long as that is what the player may think of: after it went or another
    /// came back, and until something else is selected. Else a null pointer.
    const std::vector<MapThing>* Offered() const;
    /// The player doesn't want it.
    void LeaveOffer() { isOffered = false; }

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;

    struct Gone {
        std::vector<MapThing> things;
        /// Of the land at that time, and how high it was.
        Vector2 limits;
        FormerGround ground;
        /// The map could do without them.
        bool areFree = true;
        /// What stood on them.
        MovedThings fallen = {};

        /// What the `Deeds` call it.
        std::string What() const { return "gone/" + std::to_string(things.front().id); }
    };

    static Gone TakeAway(const Things& going);
    static bool Return(const Gone& gone);
    bool BringBack(const Gone& gone);
    static void NoteDeleted(const Gone& gone);
    /// After they came back.
    static void NoteReturned(const Gone& gone);
    static bool TakeBackAdded(int id);

    Ref<EditorActor> lastBack;
    std::vector<Gone> deleted;
    /// Since the last deed nothing else was selected.
    bool isOffered = false;
    /// Of the group that went then, what the map needs. It is still selected.
    Ref<EditorActor> stayed;
};
