/*
 * Runs the panel in which a player asks to share a map: it has the draft checked, lists what was
 * found, and publishes once the checks are passed. Open keeps the wanted status and starts
 * MapChecks, whose news redraw the panel through ShowResults. SaveToCloud hands the status to
 * MapSharing, and its Published event comes back to ShowEnd, which closes the panel or tells the
 * problem. The count kept in changes ties the results to the draft they were made for, and when
 * the draft has moved on, the checks run again.
 */
#include "game/editor/sharing/ValidationEditorUI.h"

#include <algorithm>

#include "engine/panels/Box.h"
#include "engine/panels/Button.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/List.h"
#include "engine/panels/Text.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/sharing/MapChecks.h"
#include "game/editor/sharing/MapSharing.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/online/service/Nick.h"

namespace {

using Mark = MapChecks::Result::Mark;

// A mark that is none of the three named ones gets the clock and the quiet colour. The words are
// set as plain text because a title within them may contain tags.
void ShowLine(SceneObject& row, const MapChecks::Result& result) {
    const Ref<Text> sign = row.FindChild("Sign")->Get<Text>();
    sign->SetIcon(result.mark == Mark::Good    ? "check"
                  : result.mark == Mark::Poor  ? "warning"
                  : result.mark == Mark::Wrong ? "close"
                                               : "time");
    sign->SetColour(result.mark == Mark::Good    ? "own"
                    : result.mark == Mark::Poor  ? "warning"
                    : result.mark == Mark::Wrong ? "danger"
                                                 : "quiet");
    row.FindChild("Words")->Get<Text>()->SetPlainText(result.text);
}

}  // namespace

void ValidationEditorUI::Describe(ClassOf<ValidationEditorUI>& it) {
    it.Field("frame", &ValidationEditorUI::frame);
    it.Field("title", &ValidationEditorUI::title);
    it.Field("lines", &ValidationEditorUI::lines);
    it.Field("trouble", &ValidationEditorUI::trouble);
    it.Field("saveButton", &ValidationEditorUI::saveButton);
    it.Field("maker", &ValidationEditorUI::maker);
    it.Method("SaveToCloud", &ValidationEditorUI::SaveToCloud);
    it.Method("Close", &ValidationEditorUI::Close);
}

void ValidationEditorUI::OnCreated() {
    instance = *this;
    object.Get<MapChecks>()->Changed.Add(*this, &ValidationEditorUI::ShowResults);
    MapSharing::instance->Changed.Add(*this, &ValidationEditorUI::ShowResults);
    MapSharing::instance->Published.Add(*this, &ValidationEditorUI::ShowEnd);
}

// The draft isn't touched here: 1 asks to let others play the map, 2 to let them copy it as well.
// Opening an open panel is allowed and starts the checks anew for the new status.
void ValidationEditorUI::Open(int wanted) {
    status = wanted;
    // At a screen it lies where the panel of a chosen thing is.
    EditorSelection::instance->Clear();
    // Must come before the checks begin, since ShowResults does nothing while the frame is
    // inactive.
    frame->object.SetActive(true);
    RunValidation();
    Changed.Raise();
}

void ValidationEditorUI::Close() {
    object.Get<MapChecks>()->End();
    frame->object.SetActive(false);
    // Raised last, so that listeners who ask IsOpen already get false and show the draft's own
    // status again.
    Changed.Raise();
}

bool ValidationEditorUI::IsOpen() const {
    return frame->object.IsActiveSelf();
}

void ValidationEditorUI::RunValidation() {
    trouble->object.SetActive(false);
    // Noted before the checks begin, so a change made while they run leaves a different count and
    // is noticed afterwards.
    changes = MapDraft::instance->Changes();
    object.Get<MapChecks>()->Begin();
}

void ValidationEditorUI::OnFrame() {
    // This also runs while the panel is closed, as only the frame is switched off and not the
    // object that holds this component.
    if (!IsOpen())
        return;
    if (!EditorMenu::instance->Shows("Map"))
        return Close();
    // What was missing may have come.
    if (changes != MapDraft::instance->Changes() && object.Get<MapChecks>()->IsDone() &&
        !MapSharing::instance->IsPublishing())
        RunValidation();
    // Looked at in each frame, so the field goes away as soon as a name is accepted.
    maker->SetActive(!HasName());
    // A screen has room at its other side; in the hand it stands beside the menu.
    constexpr float Gap = 40;
    const Canvas& canvas = *object.GetAbove<Canvas>();
    // On a screen the offset is -40. In the hand a frame 600 wide is moved by 640, its own width
    // and the gap.
    frame->SetOffset({canvas.onScreen ? -Gap : frame->Extent().x + Gap, 0});
}

void ValidationEditorUI::ShowResults() {
    if (!IsOpen())
        return;
    const MapChecks& checks = *object.Get<MapChecks>();
    const bool isPublishing = MapSharing::instance->IsPublishing();
    const bool isReady = checks.IsPassed();
    std::vector<MapChecks::Result> results = checks.Results();
    // A result without words has nothing to tell and would leave an empty row.
    std::erase_if(results, [](const MapChecks::Result& result) { return result.text.empty(); });
    lines->Fill(results, ShowLine);
    // The first case that fits wins, so while the map is being sent the title says so, whatever
    // the checks have found.
    title->SetText(LocalizationManager::GetText(isPublishing       ? "MapIsSent"
                                                : !checks.IsDone() ? "Checking"
                                                : isReady          ? "ReadyToPublish"
                                                                   : "AlmostReady"));
    saveButton->SetLocked(!isReady);
    saveButton->SetUsable(!isPublishing);
    saveButton->SetMain(isReady);
}

void ValidationEditorUI::SaveToCloud() {
    // The results are of an older draft, so nothing is published now. The checks start again, and
    // the player has to press once more.
    if (changes != MapDraft::instance->Changes())
        return RunValidation();
    if (object.Get<MapChecks>()->IsPassed())
        MapSharing::instance->Publish(status);
}

void ValidationEditorUI::ShowEnd(bool isPublished, const std::string& problem) {
    if (isPublished) {
        // Only sharing is celebrated. A map that was taken back has status 0 and closes the panel
        // without a sound.
        if (MapDraft::instance->Map().status > 0)
            SoundManager::instance->PlayTaskComplete();
        return Close();
    }
    trouble->object.SetActive(true);
    trouble->SetPlainText(problem);
    // Undoing the publishing may have changed the draft. Without taking the new count, OnFrame
    // would start the checks again, and RunValidation would hide the problem just shown.
    changes = MapDraft::instance->Changes();
    ShowResults();
}
