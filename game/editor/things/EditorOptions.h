#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

/// How this player likes to edit, kept among the preferences; only `actorsLocked` ends with the work on a
/// map. Pages change it, whatever is edited reads it:
///
///     EditorOptions::instance->Set(&EditorOptions::Record::snapToGrid, true);
///     if (EditorOptions::instance->Now().snapToGrid) ...
class EditorOptions : public Component {
public:
    static void Describe(ClassOf<EditorOptions>& it);

    /// None outside of the editor.
    static inline Instance<EditorOptions> instance;

    /// Lengths are metres on the table.
    struct Record {
        bool gridVisible = false;
        bool snapToGrid = false;
        float gridSize = 0.1f;
        bool snapRotate = false;
        float snapDegrees = 90;
        /// Pieces join where they fit together.
        bool snapObjects = true;

        /// Hands scale all three sides alike.
        bool uniformScaling = true;
        /// Grip and trigger together leave a copy of what the hand holds.
        bool fastClone = false;
        /// What is let go of falls to the ground.
        bool usesGravity = true;

        /// Nothing can be moved, or no zone that hides what isn't seen.
        bool actorsLocked = false, occlusionsLocked = false;

        bool autoSave = true;
        /// Of the ground on the table, after each change.
        bool autoBakeLights = true;
        /// The table is so small that a push of the stick would go past all of it.
        bool slowWalk = true;
        /// By how much this player stands higher than the calibration has it.
        float addedHeight = 0;
        bool showPlatform = false;
        bool showWalkable = false;
        bool advancedMode = true;

        bool operator==(const Record&) const = default;
    };

    const Record& Now() const { return record; }
    /// The hands are made for fine work now.
    bool IsPrecise() const { return isPrecise; }
    /// Also when the hands are.
    Event<> Changed;

    template <class T>
    void Set(T Record::*option, std::type_identity_t<T> value) {
        Record wanted = record;
        wanted.*option = value;
        Set(wanted);
    }
    void Set(const Record& wanted);

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    Record record;
    bool isPrecise = false;
};
