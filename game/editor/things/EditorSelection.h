#pragma once

#include <utility>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

class EditorActor;

/// The things in the land that this player has chosen: in the hand, clicked from above, or pointed at with
/// the multitool, each with those that are in its group by now. Pages about a thing follow it.
class EditorSelection : public Component {
public:
    static void Describe(ClassOf<EditorSelection>& it);

    /// None outside of the editor.
    static inline Instance<EditorSelection> instance;

    /// Those that are gone are left out.
    std::vector<Ref<EditorActor>> Things() const;
    /// The one that was chosen, or none.
    Ref<EditorActor> Last() const;
    bool Has(const EditorActor& thing) const;
    Event<> Changed;

    void Select(const Ref<EditorActor>& thing);
    void Clear();
    /// The next press would choose them, so they are outlined. To be called in every frame.
    void PointAt(std::vector<Ref<EditorActor>> wanted) { wouldChoose = std::move(wanted); }
    void PointAt(const Ref<EditorActor>& thing) {
        PointAt(thing ? std::vector{thing} : std::vector<Ref<EditorActor>>());
    }
    /// If it is one alone.
    Ref<EditorActor> PointedAt() const { return pointedAt.size() == 1 ? pointedAt.front() : nullptr; }

private:
    void OnCreated() override { instance = *this; }
    void OnFrame() override;

    void Set(std::vector<Ref<EditorActor>> wanted);

    std::vector<Ref<EditorActor>> things;
    /// Of the map, by when their group was looked up.
    int changes = 0;
    /// What is shown as such, and what was pointed at since.
    std::vector<Ref<EditorActor>> pointedAt, wouldChoose;
};
