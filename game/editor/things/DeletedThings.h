#pragma once

#include <map>
#include <vector>

#include "engine/PerGame.h"
#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"
#include "game/editor/MapThings.h"

class EditorActor;

/// What this player has deleted here, and can bring back, the last first. Each is one of the `Deeds`.
class DeletedThings : public Component {
public:
    static void Describe(ClassOf<DeletedThings>&) {}

    /// None outside of the editor.
    static inline Instance<DeletedThings> instance;

    /// They went together, and come back together.
    void Note(const std::vector<Ref<EditorActor>>& going);
    /// To where they were, or where they would be by now if the land got smaller; and selected. The player is
    /// told when the map has no more room for them, and then it is false.
    bool BringBack();
    /// The thing that had this id in the network, also when it was deleted and came back since.
    Ref<EditorActor> Find(int id) const;
    /// It came back last, and nobody has moved it since.
    bool IsJustBack(const EditorActor& thing) const;

    /// What would come back next, the first of it, as long as that is what the player may think of: after it
    /// went or another came back, and until something else is selected. Else a null pointer.
    const MapThing* Offered() const;
    /// The player doesn't want it.
    void LeaveOffer() { isOffered = false; }

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;

    struct Deed {
        /// No other has it.
        int number;
        std::vector<MapThing> things;
        std::vector<int> ids;
        /// Of the land at that time, and how high it was below each of them.
        Vector2 limits;
        std::vector<float> grounds;
    };

    Ref<EditorActor> lastBack;
    std::vector<Deed> deleted;
    int lastNumber = 0;
    /// By the ids that they had before.
    std::map<int, int> idsOfReturned;
    /// Since the last deed nothing else was selected.
    bool isOffered = false;
    /// Of the group that went then, what the map needs. It is still selected.
    Ref<EditorActor> stayed;
};
