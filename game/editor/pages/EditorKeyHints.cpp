/*
 * Chooses in each late frame which strip of key hints fits what the player is doing, and hides the
 * others. `Wanted` makes that choice from the loading screen, the selection, the mouse and the
 * tool. After that, `OnLateFrame` switches the parts within the strips and sets the keys of the
 * texts that name the tool's job and the menu's next page. Nothing has to report a change, as the
 * state is read anew each time; only the costly verdict on deleting is kept, for as long as the
 * same thing is judged.
 */
#include "game/editor/pages/EditorKeyHints.h"

#include "game/editor/draft/Deeds.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/SelectionKeys.h"
#include "game/editor/things/TableMouse.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

// Runs each frame, so a text is translated only when its key differs from the one it had.
void SetKey(const std::vector<Ref<LocalizationUIText>>& texts, const std::string& key) {
    for (const Ref<LocalizationUIText>& text : texts)
        if (std::exchange(text->key, key) != key)
            text->TranslateText();
}

}  // namespace

void EditorKeyHints::Describe(ClassOf<EditorKeyHints>& it) {
    it.Field("walking", &EditorKeyHints::walking);
    it.Field("holding", &EditorKeyHints::holding);
    it.Field("aiming", &EditorKeyHints::aiming);
    it.Field("overseeing", &EditorKeyHints::overseeing);
    it.Field("carrying", &EditorKeyHints::carrying);
    it.Field("selected", &EditorKeyHints::selected);
    it.Field("dragging", &EditorKeyHints::dragging);
    it.Field("deleting", &EditorKeyHints::deleting);
    it.Field("undoing", &EditorKeyHints::undoing);
    it.Field("redoing", &EditorKeyHints::redoing);
    it.Field("copying", &EditorKeyHints::copying);
    it.Field("working", &EditorKeyHints::working);
    it.Field("draggingByCrosshair", &EditorKeyHints::draggingByCrosshair);
    it.Field("copyingByMouse", &EditorKeyHints::copyingByMouse);
    it.Field("onlyFromAbove", &EditorKeyHints::onlyFromAbove);
    it.Field("onlyAtTable", &EditorKeyHints::onlyAtTable);
    it.Field("pagesOfMenu", &EditorKeyHints::pagesOfMenu);
    it.Field("jobsOfTool", &EditorKeyHints::jobsOfTool);
}

void EditorKeyHints::OnLateFrame() {
    const Ref<SceneObject> wanted = Wanted();
    // When nothing is wanted, `wanted` is empty and matches none of the strips, so all of them go.
    for (const Ref<SceneObject>& strip : {walking, holding, aiming, overseeing, carrying, selected, working})
        strip->SetActive(strip == wanted);
    if (wanted == selected) {
        // `Wanted` returns this strip only when there is a last selected thing, so it can be used
        // here without a check.
        const EditorActor& thing = *EditorSelection::instance->Last();
        dragging->SetActive(!thing.IsLocked());
        // In a large land that takes too long for each frame.
        if (const Ref<EditorActor> last = std::exchange(judged, thing.object.Get<EditorActor>());
            last != judged)
            canGo = thing.Group().WhyItStays().empty();
        // `canGo` stems from when this thing was first judged, while `MayDelete` is asked anew
        // each frame. Both must agree.
        deleting->SetActive(canGo && SelectionKeys::MayDelete());
    }
    if (wanted == holding)
        copying->SetActive(EditorOptions::instance->Now().fastClone);
    for (const Ref<SceneObject>& part : undoing)
        part->SetActive(Deeds::instance->HasAny());
    for (const Ref<SceneObject>& part : redoing)
        part->SetActive(Deeds::instance->HasUndone());
    const FPSController& flat = *object.GetAbove<FPSController>();
    const bool isFromAbove = flat.IsFromAbove();
    const bool isOverThing = TableMouse::instance && TableMouse::instance->IsOverThing();
    if (wanted == walking)
        draggingByCrosshair->SetActive(isOverThing);
    if (wanted == carrying)
        copyingByMouse->SetActive(flat.IsMouseFree());
    for (const Ref<SceneObject>& part : onlyFromAbove)
        part->SetActive(isFromAbove);
    for (const Ref<SceneObject>& part : onlyAtTable)
        part->SetActive(!isFromAbove);
    // With the tool in hand and a thing under the crosshair, the hint about carrying takes the
    // place of the tool's own job.
    const std::string job =
        wanted == aiming && isOverThing ? "HintCarry" : GroundTool::instance->GetJob().title;
    SetKey(jobsOfTool, job);
    if (EditorMenu::instance)
        SetKey(pagesOfMenu, EditorMenu::instance->TitleOfNext());
}

// The order decides. A carried thing comes first, whatever the mouse or the tool does. Next comes
// the free mouse, for which a tool at work outranks a selection. Without a free mouse, a selected
// thing that isn't carried has no say: only the multitool in hand counts. So a thing selected from
// above leads to `selected`, and the same thing with the mouse bound leads to `aiming` or
// `walking`.
Ref<SceneObject> EditorKeyHints::Wanted() const {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    // No hints before the player has a character, or while the loading screen covers the view.
    if (!rig.myCharacter || (loading && loading->IsVisible()))
        return {};
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    const bool isCarried = thing && thing->IsCarried();
    const Ref<TableMouse> mouse = TableMouse::instance;
    if (isCarried)
        return mouse && mouse->IsCarrying() ? carrying : holding;
    if (mouse && object.GetAbove<FPSController>()->IsMouseFree()) {
        if (!GroundTool::instance->IsResting())
            return working;
        return thing ? selected : overseeing;
    }
    return rig.HoldsMultitool() ? aiming : walking;
}
