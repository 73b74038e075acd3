/*
 * Keeps the page about the map in step with the shared `MapDraft`, and sends the player's edits
 * back to it. Texts go in a circle: a field whose typing has ended passes through `ChangeText` to
 * the draft, and the draft's `Changed` calls `Show`, which fills the page from the draft again.
 * The thumbnail follows the photos and the saves in the same way. The save and table buttons are
 * instead worked out anew in every frame, as they also depend on the room, the sharing and the
 * platform. The other methods hand a press on to the editor or its parts.
 */
#include "game/editor/pages/WorldEditorUI.h"

#include <utility>

#include "engine/network/Network.h"
#include "engine/panels/Button.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Typing.h"
#include "engine/text/Utf8.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/sharing/MapSharing.h"
#include "game/editor/sharing/ValidationEditorUI.h"
#include "game/editor/things/PlatformSizeController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/world/map/MapFolder.h"

void WorldEditorUI::Describe(ClassOf<WorldEditorUI>& it) {
    it.Field("mapName", &WorldEditorUI::mapName);
    it.Field("mapDescription", &WorldEditorUI::mapDescription);
    it.Field("descriptionButton", &WorldEditorUI::descriptionButton);
    it.Field("descriptionField", &WorldEditorUI::descriptionField);
    it.Field("thumbnail", &WorldEditorUI::thumbnail);
    it.Field("gameType", &WorldEditorUI::gameType);
    it.Field("saveButton", &WorldEditorUI::saveButton);
    it.Field("tableButton", &WorldEditorUI::tableButton);
    it.Method("EditDescription", &WorldEditorUI::EditDescription);
    it.Method("TakeSnapShot", &WorldEditorUI::TakeSnapShot);
    it.Method("Save", &WorldEditorUI::Save);
    it.Method("BackToPlatform", &WorldEditorUI::BackToPlatform);
    it.Method("BackToMainMenu", &WorldEditorUI::BackToMainMenu);
}

void WorldEditorUI::OnCreated() {
    // An unchanged or blank name isn't sent to the draft; `Show` is called instead, to fill the
    // page from what the draft holds.
    mapName->Ended.Add(*this, [this](const std::string& text) {
        // A map without a name could not be found again. Somebody else may have changed it meanwhile.
        if (!mapName->IsChanged() || text.find_first_not_of(' ') == std::string::npos)
            return Show();
        // A name that another map has is set all the same; the banner after it only warns.
        ChangeText("title", MapDraft::instance->Map().title, text);
        // Guests have none of the maps beside which it will lie.
        if (network->Room().IsMaster() && FreeTitle(text, MapDraft::instance->Map().UID) != text)
            ContextualUIController::instance->ShowBanner(LocalizationManager::GetText("SameMapName"), true);
    });
    descriptionField->Ended.Add(*this, [this](const std::string& text) {
        constexpr std::size_t Longest = 200;
        // A copied map may have a longer one, which stays whole until somebody changes it.
        if (descriptionField->IsChanged())
            ChangeText("description", MapDraft::instance->Map().description, FirstWords(text, Longest));
        // The field gives way to the button again whether or not the text was changed, the reverse
        // of `EditDescription`.
        descriptionField->object.SetActive(false);
        descriptionButton->object.SetActive(true);
    });
}

void WorldEditorUI::OnFirstFrame() {
    MapDraft::instance->Changed.Add(*this, &WorldEditorUI::Show);
    MapPhotos::instance->Changed.Add(*this, &WorldEditorUI::ShowThumbnail);
    // The flag that comes with it is ignored: the thumbnail is refreshed either way.
    MapDraft::instance->Saved.Add(*this, [this](bool) { ShowThumbnail(); });
}

void WorldEditorUI::OnFrame() {
    ShowSaving();
    tableButton->SetUsable(!PlatformSizeController::instance->IsAtTable());
}

void WorldEditorUI::ShowSaving() {
    const MapDraft& draft = *MapDraft::instance;
    // For a guest `isSaved` is false even without changes, so the label never says "MapSaved"
    // there.
    const bool isMaster = network->Room().IsMaster(), isSaved = isMaster && !draft.HasChanges();
    // Pressed once more, it sends the map to the service again.
    const bool isOnlyHere = MapSharing::instance->Where() == MapSharing::Place::OnlyHere;
    // Without changes the master can press it only while the map is `OnlyHere`; during a save
    // nobody can.
    saveButton->SetUsable(isMaster && !draft.IsSaving() && (!isSaved || isOnlyHere));
    LocalizationUIText& label = *saveButton->object.Get<LocalizationUIText>();
    const std::string now = draft.IsSaving() ? "Saving" : isSaved ? "MapSaved" : "Save";
    // `exchange` stores the new key and gives back the old one. So this may run in each frame, but
    // the text and icon are set only when the state turns, say from "Save" to "Saving".
    if (std::exchange(label.key, now) == now)
        return;
    label.TranslateText();
    saveButton->object.Get<Text>()->SetIcon(now == "MapSaved" ? "check" : "save");
}

void WorldEditorUI::Show() {
    const MapRecords::World& map = MapDraft::instance->Map();
    // Any change of the draft ends up here, also one by somebody else, and would overwrite the
    // name while it is being typed.
    if (Typing::Current().Field() != mapName)
        mapName->SetText(map.title);
    mapDescription->SetPlainText(map.description.empty() ? LocalizationManager::GetText("AboutThisMap")
                                                         : map.description);
    mapDescription->SetColour(map.description.empty() ? "quiet" : "text");
    gameType->SetText(LocalizationManager::GetText(map.gameplayParameters.NameOfMode(map.mainGameMode)));
    ShowThumbnail();
}

void WorldEditorUI::TakeSnapShot() {
    MapPhotos::instance->Take();
}

void WorldEditorUI::ShowThumbnail() {
    const std::shared_ptr<const Image> picture = MapPhotos::instance->ForList();
    thumbnail->SetImage(picture);
    // Without one, its frame is empty.
    thumbnail->SetColour(picture ? Tint() : Tint(Colour{0, 0, 0, 0}));
}

void WorldEditorUI::ChangeText(const std::string& part, const std::string& before,
                               const std::string& text) const {
    // `before` is the draft's text at the end of the typing, not at its start. If somebody else
    // has set the same text meanwhile, there is nothing left to change.
    if (text != before)
        MapDraft::instance->Change(part, text);
}

void WorldEditorUI::EditDescription() {
    descriptionButton->object.SetActive(false);
    descriptionField->object.SetActive(true);
    // Taken from the draft and not from the label, which shows the "AboutThisMap" text in place of
    // an empty description.
    descriptionField->SetText(MapDraft::instance->Map().description);
    Typing::Current().Edit(descriptionField);
}

void WorldEditorUI::Save() {
    // Saving is asked for first, whatever the status; only a `status` above 0 opens the validation
    // as well.
    WorldEditor::instance->Save();
    // What all play has to pass each time.
    if (const int status = MapDraft::instance->Map().status; status > 0)
        ValidationEditorUI::instance->Open(status);
}

void WorldEditorUI::BackToPlatform() {
    PlatformSizeController::instance->BackToPlatform();
}

void WorldEditorUI::BackToMainMenu() {
    WorldEditor::instance->Leave();
}
