/*
 * Loads the player's editing options, changes them and tells listeners. One table ties each stored
 * key to a field of the record, and both loading and saving walk through it. Each change goes
 * through Set, which stores what differs and then raises Changed. The lock of all things is not in
 * the table: it is kept in editorMemory and is released when a map is opened that doesn't go on
 * from before.
 */
#include "game/editor/things/EditorOptions.h"

#include <utility>
#include <variant>

#include "engine/objects/SceneObject.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/draft/MapDraft.h"
#include "game/foundation/settings/Saved.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

using Record = EditorOptions::Record;

struct Option {
    /// It stands in files of players, so none may change.
    const char* key;
    // Which alternative it holds tells std::visit the type of the field, so one loop serves
    // switches and numbers. A field of another type needs another alternative here.
    std::variant<bool Record::*, float Record::*> field;
};
constexpr Option Options[] = {{"editorGridVisible", &Record::gridVisible},
                              {"editorSnapToGrid", &Record::snapToGrid},
                              {"editorGridSize", &Record::gridSize},
                              {"editorSnapRotate", &Record::snapRotate},
                              {"editorSnapDegrees", &Record::snapDegrees},
                              {"editorSnapObjects", &Record::snapObjects},
                              {"editorUniformScaling", &Record::uniformScaling},
                              {"editorFastClone", &Record::fastClone},
                              {"editorUsesGravity", &Record::usesGravity},
                              {"editorOcclusionsLocked", &Record::occlusionsLocked},
                              {"editorAutoSave", &Record::autoSave},
                              {"editorAutoBakeLights", &Record::autoBakeLights},
                              {"editorSlowWalk", &Record::slowWalk},
                              {"editorAddedHeight", &Record::addedHeight},
                              {"editorShowPlatform", &Record::showPlatform},
                              {"editorShowWalkable", &Record::showWalkable},
                              {"editorAdvandedMode", &Record::advancedMode}};

}  // namespace

void EditorOptions::Describe(ClassOf<EditorOptions>&) {}

void EditorOptions::OnCreated() {
    instance = *this;
    for (const Option& one : Options)
        std::visit([&](auto option) { Saved::Read(one.key, record.*option); }, one.field);
    // Taken from memory rather than from the preferences, so a new component finds the lock as the
    // last one left it.
    record.actorsLocked = editorMemory->isAllLocked;
}

void EditorOptions::OnFirstFrame() {
    MapDraft::instance->Opened.Add(*this, [this] {
        if (!MapDraft::instance->GoesOn())
            Set(&Record::actorsLocked, false);
    });
}

void EditorOptions::OnFrame() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool isNow = rig && rig->climbingEnabled;
    // Stores the new state and compares it with the old in one step, so listeners hear of each
    // switch once and not in every frame.
    if (std::exchange(isPrecise, isNow) != isNow)
        Changed.Raise();
}

void EditorOptions::Set(const Record& wanted) {
    // Setting what is already set neither writes nor raises the event.
    if (wanted == record)
        return;
    // The record is new before anything is written or raised, so listeners that call Now() see the
    // new values.
    const Record before = std::exchange(record, wanted);
    for (const Option& one : Options)
        std::visit(
            [&](auto option) {
                // Only what differs is written: a new gridSize touches one key and leaves the
                // others alone.
                if (record.*option != before.*option)
                    Saved::Write(one.key, record.*option);
            },
            one.field);
    editorMemory->isAllLocked = record.actorsLocked;
    Changed.Raise();
}
