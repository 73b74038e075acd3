#include "game/editor/things/EditorOptions.h"

#include <utility>

#include "engine/objects/SceneObject.h"
#include "game/foundation/settings/Saved.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

constexpr const char* AdvancedModeKey = "editorAdvandedMode";

}  // namespace

void EditorOptions::Describe(ClassOf<EditorOptions>&) {}

void EditorOptions::OnCreated() {
    instance = *this;
    Saved::Read(AdvancedModeKey, record.advancedMode);
}

void EditorOptions::OnFrame() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool isNow = rig && rig->climbingEnabled;
    if (std::exchange(isPrecise, isNow) != isNow)
        Changed.Raise();
}

void EditorOptions::Set(const Record& wanted) {
    if (wanted == record)
        return;
    if (wanted.advancedMode != record.advancedMode)
        Saved::Write(AdvancedModeKey, wanted.advancedMode);
    record = wanted;
    Changed.Raise();
}
