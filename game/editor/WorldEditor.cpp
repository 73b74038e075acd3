#include "game/editor/WorldEditor.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "engine/text/Guid.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/player/flat/FPSController.h"
#include "game/world/map/MapFolder.h"

namespace {

/// Of the land, from where one comes to the table.
constexpr Vector3 NearSide{12, 0, -72};

}  // namespace

void WorldEditor::Describe(ClassOf<WorldEditor>& it) {
    it.Field("table", &WorldEditor::table);
    it.Field("title", &WorldEditor::title);
    it.Field("saveButton", &WorldEditor::saveButton);
    it.Field("trouble", &WorldEditor::trouble);
    it.Method("AddRock", &WorldEditor::AddRock);
    it.Method("Save", &WorldEditor::Save);
    it.Method("Play", &WorldEditor::Play);
    it.Method("Leave", &WorldEditor::Leave);
}

void WorldEditor::OnCreated() {
    instance = *this;
}

void WorldEditor::OnFirstFrame() {
    MapDraft& draft = *object.Get<MapDraft>();
    draft.Opened.Add(*this, &WorldEditor::ShowMap);
    draft.Saved.Add(*this, &WorldEditor::OnSaved);
    // Other first frames of this scene are still to come.
    if (network->Room().IsMaster())
        Delay(0, &WorldEditor::Open);
}

void WorldEditor::OnFrame() {
    saveButton->SetUsable(object.Get<MapDraft>()->HasChanges());
}

void WorldEditor::Open() {
    try {
        for (const MapThing& thing :
             object.Get<MapDraft>()->Open(ReadMap(RoomKeys::MapUID.Read().value_or(""))))
            Place(thing);
    } catch (const MapRefused& refusal) {
        CoreSceneLoader::FallBackToMenu(refusal.what());
    }
}

void WorldEditor::ShowMap() {
    const MapRecords::World& map = object.Get<MapDraft>()->Map();
    title->SetPlainText(map.title);
    ShowTrouble(TakeRefusalOfMatch());
}

Ref<EditorActor> WorldEditor::Place(const MapThing& thing) {
    return network
        ->Create("Editor thing", table->transform.PointToWorld(thing.actor.Position),
                 Quaternion::Euler(thing.actor.Rotation), OwnedBy::Me, {ToJson(thing)})
        ->Get<EditorActor>();
}

Ref<EditorActor> WorldEditor::Add(const std::string& id) {
    const Catalogue::Entry* entry = Catalogue::instance->Find(id);
    if (!entry || Catalogue::instance->RoomFor(*entry) != Catalogue::Room::Enough ||
        !object.Get<MapDraft>()->IsOpen())
        return {};
    MapThing thing = entry->thing;
    thing.actor.UID = NewGuid();
    thing.actor.Position = PlaceForNew();
    object.Get<MapDraft>()->NoteChange();
    const Ref<EditorActor> added = Place(thing);
    EditorSelection::instance->Select(added);
    return added;
}

Vector3 WorldEditor::PlaceForNew() const {
    if (const Ref<FPSController> flat = *FPSController::active) {
        const Camera::Ray aim = flat->AimRay();
        if (const std::optional<Vector3> seen = table->GroundAlong(aim.origin, aim.direction))
            return *seen;
    }
    return table->GroundAt(NearSide).value_or(NearSide);
}

void WorldEditor::AddRock() {
    Add(table->RockOf(object.Get<MapDraft>()->Map().environment.biome));
}

void WorldEditor::Save() {
    if (!object.Get<MapDraft>()->IsOpen())
        return;
    std::vector<MapThing> things;
    for (const Ref<EditorActor>& actor : FindAll<EditorActor>())
        things.push_back(actor->Thing());
    object.Get<MapDraft>()->Save(things);
}

void WorldEditor::Play() {
    next = Next::Play;
    Save();
}

void WorldEditor::Leave() {
    next = Next::Leave;
    Save();
}

void WorldEditor::OnSaved(bool isWhole) {
    ShowTrouble(isWhole ? "" : "MapNotSaved");
    const Next wanted = std::exchange(next, Next::Stay);
    if (isWhole && wanted == Next::Play)
        PlayOwnMap(object.Get<MapDraft>()->Map());
    else if (isWhole && wanted == Next::Leave)
        CorePhotonLauncher::LeaveSession();
}

void WorldEditor::ShowTrouble(const std::string& key) {
    trouble->object.SetActive(!key.empty());
    trouble->SetText(LocalizationManager::GetText(key));
}
