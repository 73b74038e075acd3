/*
 * Opens the room's map on the master, lays its things on the table as networked actors, and
 * gathers them again for each save through the `MapDraft`. A save asked for by the player is first
 * only awaited; `OnFrame` polls until ground, shadows and photos are ready or patience runs out,
 * and then it is written. Ways out pass through two stages: `hidden` waits for the loading screen
 * to cover the scene, then `next` waits for the result that `OnSaved` receives. A match starts
 * only after that, once `MapCopies` reports that all have the map.
 */
#include "game/editor/WorldEditor.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/scenery/GameScreen.h"
#include "engine/text/Guid.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/FreePlace.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/draft/OldPhotos.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/GroundFollowers.h"
#include "game/editor/ground/GroundShadows.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/script/NestCount.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/Snapping.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/world/map/MapFolder.h"

namespace {

/// Whoever comes later has a higher number.
int NewestPlayer() {
    const auto& players = network->Room().Players();
    // The players are ordered by number, so the last key is the highest. An empty room gives 0.
    return players.empty() ? 0 : players.rbegin()->first;
}

}  // namespace

void WorldEditor::Describe(ClassOf<WorldEditor>& it) {
    it.Field("table", &WorldEditor::table);
    it.Remote("AskForSave", &WorldEditor::AskForSave, From::Anyone);
}

void WorldEditor::OnCreated() {
    instance = *this;
}

void WorldEditor::OnFirstFrame() {
    MapDraft& draft = *object.Get<MapDraft>();
    draft.Opened.Add(*this, &WorldEditor::ShowMap);
    draft.Saved.Add(*this, &WorldEditor::OnSaved);
    network->RoomLeft.Add(*this, &WorldEditor::OnRoomLeft);
    network->PlayerEntered.Add(*this, [this](const RoomPlayer&) {
        if (isKeeper)
            object.Get<MapDraft>()->KeepBeforeGuests(Things());
    });
    // `CanSave` and `NoteEnd` compare with this number to tell whether the room in which the map
    // was opened is still the current one.
    visit = network->Room().Visit();
    // Other first frames of this scene are still to come.
    if (network->Room().IsMaster())
        Delay(0, &WorldEditor::Open);
}

void WorldEditor::OnFrame() {
    SaveWhenBaked();
    SaveForGuests();
    SaveInTime();
    if (AppSettings::instance->GodMode && (input->Get(Key::B).wentDown || input->Get(Key::M).wentDown))
        Save();
    if (hidden != Next::Stay && gameScreen->isCovered)
        GoHidden();
    // Checked anew in each frame, because the copies handed out in `OnSaved` take time to reach
    // the others.
    if (isAboutToPlay && MapCopies::instance->HaveAll())
        GoToMatch();
}

void WorldEditor::OnDisabled() {
    // If the whole game is being closed, the things are still there. The desktop may be closing too, and then
    // nothing can be drawn.
    const Ref<MapDraft> draft = object.Get<MapDraft>();
    // No later frame will come to this component, so the shadows are baked within this call
    // instead of being awaited. The draft itself may be gone by now, hence the check before.
    if (isKeeper && draft && (draft->HasChanges() || draft->IsSaveAwaited()))
        SaveQuietly(true);
}

void WorldEditor::Open() {
    isKeeper = true;
    try {
        const MapRecords::World map = ReadMap(RoomKeys::MapUID.Read().value_or(""));
        // Taken out of the memory whether it fits or not, so that it serves one return at most. If
        // the map has another version than the one remembered, the things come from the map
        // instead.
        const std::optional<EditorMemory::Left> left = std::exchange(editorMemory->left, std::nullopt);
        const bool isAsLeft = left && left->version.IsThatOf(map);
        const std::vector<MapThing> things = object.Get<MapDraft>()->Open(map, isAsLeft);
        // Carries the mark that `SaveQuietly` left with the map into this visit, so that
        // `HasToSave` is true even before anything changes.
        arePhotosOld = HasOldPhotos(map);
        if (isAsLeft)
            for (const auto& [thing, owner] : left->things)
                Place(thing)->object.Get<NetworkView>()->SetOwner(owner);
        else
            for (const MapThing& thing : things)
                Place(thing);
        // Some may have come while it was tried.
        if (network->Room().Players().size() > 1 && (!isAsLeft || NewestPlayer() > left->newestPlayer))
            object.Get<MapDraft>()->KeepBeforeGuests(Things());
        if (network->Client().IsOnline())
            MapCopies::instance->Give(object.Get<MapDraft>()->Map());
    } catch (const MapRefused& refusal) {
        CoreSceneLoader::FallBackToMenu(refusal.what());
    }
}

void WorldEditor::ShowMap() {
    ShowTrouble(TakeRefusalOfMatch());
    // By then the things are there for guests too.
    constexpr float Soon = 1;
    Delay(Soon, &WorldEditor::ShowAround);
}

void WorldEditor::ShowAround() {
    LandAround::instance->PlaceThings(Things());
}

Ref<EditorActor> WorldEditor::Place(MapThing thing) {
    MapCopies::NoteWork();
    // Only a thing with id 0 gets a new one. Things from a saved or remembered map keep theirs.
    thing.id = thing.id == 0 ? EditorActor::NewId() : thing.id;
    // Map positions are relative to the table, while the network wants them in the world. The
    // whole thing travels along as JSON, so that every player can build it from that.
    return network
        ->Create("Editor thing", table->transform.PointToWorld(thing.actor.Position),
                 Quaternion::Euler(thing.actor.Rotation), OwnedBy::Me, {ToJson(thing)})
        ->Get<EditorActor>();
}

Ref<EditorActor> WorldEditor::PlaceNew(const MapThing& thing) {
    const Ref<EditorActor> placed = Place(thing);
    // `Open` calls `Place` directly and so skips this: things that were in the map already are no
    // additions to take back.
    DeletedThings::instance->NoteAdded(*placed);
    if (thing.actor.Type == "Spawner")
        CountInNewNest();
    return placed;
}

Ref<EditorActor> WorldEditor::Add(const std::string& id) {
    const Catalogue::Entry* entry = Catalogue::instance->Find(id);
    if (!entry || Catalogue::instance->RoomFor(*entry) != Catalogue::Room::Enough ||
        !object.Get<MapDraft>()->IsOpen())
        return {};
    MapThing thing = entry->thing;
    thing.actor.UID = NewGuid();
    // The free place comes first, as `FitOnLand` then shrinks the thing and pushes it inwards from
    // there.
    thing.actor.Position = FreePlace(*table).For(thing);
    FitOnLand(thing.actor);
    object.Get<MapDraft>()->NoteChange();
    const Ref<EditorActor> added = PlaceNew(thing);
    EditorSelection::instance->Select(added);
    lastAdded = added;
    // Read back from the placed actor rather than from `thing`, because `IsAsAdded` compares
    // exactly with what `Thing()` returns.
    addedAs = added->Thing().actor;
    return added;
}

bool WorldEditor::IsJustAdded(const EditorActor& thing) const {
    return lastAdded.Get() == &thing && IsAsAdded(thing);
}

bool WorldEditor::IsAsAdded(const EditorActor& thing) const {
    const MapRecords::WorldActor now = thing.Thing().actor;
    // Rotation isn't compared, so a thing that has only been turned still counts as just added.
    return EditorSelection::instance->Last().Get() == &thing && !thing.IsCarried() &&
           now.Position == addedAs.Position && now.Scale == addedAs.Scale;
}

// Needs a living `lastAdded`, which it uses unchecked; `MoveAddedTo` and `IsJustAdded` test for
// that. The place under the aim is fitted to the land first, and the result is what snapping
// starts from.
std::optional<MapThing> WorldEditor::AddedAlong(const Camera::Ray& aim) const {
    const SceneObject& object = lastAdded->object;
    const Transform& land = table->transform;
    const std::optional<Vector3> place = StandAlong(object, aim);
    if (!place)
        return {};
    MapThing there = lastAdded->Thing();
    there.actor.Position = *place;
    FitOnLand(there.actor);
    const Company::Place wanted{land.PointToWorld(there.actor.Position),
                                Quaternion::Euler(there.actor.Rotation), there.actor.Scale};
    // Walls come before neighbouring things: `Joined` is asked only if no wall takes the thing. If
    // neither does, the fitted place stands.
    std::optional<Company::Place> joined = OnWalls(object, aim, wanted);
    if (!joined)
        joined = Joined(object, wanted);
    return joined ? lastAdded->ThingAt(*joined) : there;
}

bool WorldEditor::MoveAddedTo(const Camera::Ray& aim) {
    const Ref<EditorActor> added = lastAdded;
    // Nobody moves what is locked, or in another player's hand.
    if (!added || !IsAsAdded(*added) || !added->BeginCarry()) {
        lastAdded = nullptr;
        return false;
    }
    // The carry was only a test of whether this player may move the thing. It ends at once, before
    // the change is made.
    added->EndCarry(false);
    const std::optional<MapThing> moved = AddedAlong(aim);
    // Beside the land `lastAdded` is kept, so the player can aim again. The failure above forgets
    // it for good.
    if (!moved)
        return false;
    // One move per added thing: from here on `IsJustAdded` is false for it.
    lastAdded = nullptr;
    added->Change(*moved);
    return true;
}

void WorldEditor::FitOnLand(MapRecords::WorldActor& prop) const {
    const std::optional<Bounds> bounds = BoundsOfProp(prop);
    if (!bounds)
        return;
    const Vector2 limits = object.Get<MapDraft>()->Map().terrain.Limits();
    const Vector3 size = bounds->Size();
    // The longer side may take up half of the land at most, and nothing is enlarged. With
    // `limits.x` 10, a thing 40 wide and 20 deep gets 10 / 40 = 0.25 and becomes 10 wide.
    const float halfOfLand = limits.x, share = std::min(halfOfLand / std::max(size.x, size.z), 1.0f);
    const Vector3 low = bounds->low * share, high = bounds->high * share;
    Vector3& place = prop.Position;
    const Vector3 wanted = place;
    // The bounds are relative to the thing's place, so `low` is usually negative. In the same
    // example they are -5 and 5, which keeps x between -5 and 5; a wanted 8 becomes 5. Because of
    // `share` the lower limit can't exceed the upper one here, as `std::clamp` requires.
    place.x = std::clamp(place.x, -limits.x - low.x, limits.x - high.x);
    place.z = std::clamp(place.z, -limits.y - low.z, limits.y - high.z);
    // Pushed sideways, the thing is over other ground, so the height is looked up again. Where no
    // ground is found, it keeps the old height.
    if (place != wanted)
        place = table->GroundAt(place).value_or(place);
    prop.Scale = Vector3::One * share;
    // Must follow the new scale, since the place is worked out from the whole prop.
    place = StandingPlace(prop);
}

// ---- Saving, and the ways out

std::vector<MapThing> WorldEditor::Things() const {
    std::vector<MapThing> things;
    for (const Ref<EditorActor>& actor : FindAll<EditorActor>())
        things.push_back(actor->Thing());
    return things;
}

bool WorldEditor::CanSave() const {
    // Without its room, and on the way to another scene, the land is empty.
    return object.Get<MapDraft>()->IsOpen() && network->Room().Visit() == visit && !network->IsLoadingScene();
}

void WorldEditor::Save() {
    MapDraft& draft = *object.Get<MapDraft>();
    if (!CanSave() || draft.IsSaveAwaited())
        return;
    // A guest's request only sets a flag at the master, where `SaveForGuests` takes it up.
    if (!network->Room().IsMaster())
        return Call(To::Master, &WorldEditor::AskForSave);
    // The patience in `AwaitsLand` is counted from here, so a save asked for now waits its full
    // time for the shadows.
    sinceSave = 0;
    draft.AwaitSave();
}

void WorldEditor::SaveAtOnce() {
    if (!HasToSave())
        return;
    Save();
    // On a guest `Save` has only sent a request and nothing is awaited here, so nothing is written
    // on this side.
    if (object.Get<MapDraft>()->IsSaveAwaited())
        SaveNow();
}

void WorldEditor::SaveWhenBaked() {
    // The order matters: photos are begun only when the land no longer has to be awaited, since
    // they show its shadows.
    if (!object.Get<MapDraft>()->IsSaveAwaited() || AwaitsLand(0) || AwaitsPhotos())
        return;
    // If patience ran out before the shadows were baked, the photos show outdated ones. Then they
    // stay marked as old, and leaving or playing will save once more.
    arePhotosOld = GroundShadows::instance->AreOld();
    Write(false);
}

// They show the shadows, too.
bool WorldEditor::AwaitsPhotos() {
    // The flag makes `Renew` run once per save, though this is asked in every frame. It falls when
    // the photos have come, and `Write` clears it too.
    if (MapPhotos::instance && !std::exchange(arePhotosAwaited, true))
        MapPhotos::instance->Renew();
    return arePhotosAwaited = MapPhotos::instance && MapPhotos::instance->AreComing();
}

bool WorldEditor::HasToSave() const {
    const MapDraft& draft = *object.Get<MapDraft>();
    return draft.HasChanges() || draft.IsSaveAwaited() || arePhotosOld;
}

void WorldEditor::SaveNow() {
    // `Write` does this as well, but only after the photos have been taken.
    AwaitSize();
    if (MapPhotos::instance)
        MapPhotos::instance->RenewAtOnce();
    Write(true);
    arePhotosOld = false;
}

void WorldEditor::SaveQuietly(bool bakesNow) {
    if (!Write(bakesNow))
        return;
    arePhotosOld = true;
    // Marked with the map too, so that `Open` finds it on a later visit and the photos are still
    // renewed.
    NoteOldPhotos(object.Get<MapDraft>()->Map());
}

// It may still be on its way, and all that is saved has to show it.
void WorldEditor::AwaitSize() const {
    object.Get<GroundDraft>()->CatchUp();
    object.Get<GroundFollowers>()->CatchUp();
}

bool WorldEditor::Write(bool bakesNow) {
    if (!CanSave())
        return false;
    sinceSave = 0;
    arePhotosAwaited = false;
    AwaitSize();
    if (bakesNow)
        GroundShadows::instance->CatchUp();
    // The result arrives through `Saved`, to which `OnSaved` listens. The true returned below says
    // only that the save was handed over.
    object.Get<MapDraft>()->Save(Things());
    return true;
}

void WorldEditor::AskForSave() {
    // Just a flag, so that many requests before the next save lead to a single one.
    isSaveAskedFor = true;
}

// After each save, all new files go to the others and to the web service.
void WorldEditor::SaveForGuests() {
    constexpr float Pause = 5;
    const MapDraft& draft = *object.Get<MapDraft>();
    // `AwaitsLand` stands last because it may start baking; it shall do so only once a save is
    // due.
    if (!isSaveAskedFor || draft.IsSaving() || sinceSave < Pause || AwaitsLand(Pause))
        return;
    isSaveAskedFor = false;
    if (draft.HasChanges())
        SaveQuietly(false);
}

// To wait for either in one frame would be felt in a headset. But who goes on changing the land has it saved,
// too: then with the last shadows that were baked.
bool WorldEditor::AwaitsLand(float due) const {
    constexpr float PatienceForGround = 60, PatienceForShadows = 10;
    const bool isBehind = GroundDraft::instance->IsBehind() || object.Get<GroundFollowers>()->IsBehind();
    // Patience counts from the moment the save is due. For the autosave, due at 120 seconds,
    // unfinished ground holds it back until 180 and old shadows until 130. Ground that outlasts
    // its patience has used up that of the shadows as well.
    if (isBehind && sinceSave < due + PatienceForGround)
        return true;
    if (!GroundShadows::instance->AreOld() || sinceSave >= due + PatienceForShadows)
        return false;
    GroundShadows::instance->Bake();
    return true;
}

void WorldEditor::SaveInTime() {
    // Seconds of work that one can lose with a crash or a dead battery.
    constexpr float Every = 120;
    // The only place where the time grows. It stands before the checks because `AwaitsLand` and
    // `SaveForGuests` need it even when autosave is off.
    sinceSave += Game::Current()->clock.RealFrameTime();
    if (sinceSave < Every || !network->Room().IsMaster() || !EditorOptions::instance->Now().autoSave)
        return;
    if (AwaitsLand(Every))
        return;
    // Without changes, too, the next look comes a full interval later.
    sinceSave = 0;
    if (object.Get<MapDraft>()->HasChanges())
        SaveQuietly(false);
}

void WorldEditor::Play() {
    if (!network->Room().IsMaster())
        return;
    // The things are put into a copy of the map, so that what is on the table now is judged,
    // before anything is saved.
    MapRecords::World map = object.Get<MapDraft>()->Map();
    PutThings(map, Things());
    if (const std::string obstacle = WhyUnplayable(map); !obstacle.empty()) {
        savesForMatch = 0;
        // `GoToMatch` can call this again while the loading screen is still up.
        CoreSceneLoader::instance->HideLoadingScreen();
        return ShowTrouble(obstacle);
    }
    // One more version of a published map would be one that nobody else can get.
    if (HasToSave())
        return Hide(Next::Play);
    // With nothing to save, `OnSaved` is called as if a save had succeeded, so that copies are
    // given out and the match follows on the same path.
    next = Next::Play;
    OnSaved(true);
}

void WorldEditor::Leave() {
    // Calls off a match that is still waiting for the copies.
    isAboutToPlay = false;
    Hide(Next::Leave);
}

void WorldEditor::Hide(Next wanted) {
    hidden = wanted;
    *CoreSceneLoader::LoadSceneName = wanted == Next::Play ? BuiltLevel : CoreSceneLoader::MenuScene;
    CoreSceneLoader::instance->ShowLoadingScreen();
}

void WorldEditor::GoHidden() {
    const Next wanted = std::exchange(hidden, Next::Stay);
    const bool isLeaving = wanted == Next::Leave;
    // Only the master with something to save has to stay for it, unless the last attempt to leave
    // has failed and the player was told.
    if (isLeaving && (!network->Room().IsMaster() || !HasToSave() || mayLeaveUnsaved))
        return CorePhotonLauncher::LeaveSession();
    // Set before saving, as `OnSaved` reads it to know what comes after.
    next = wanted;
    // A save that had begun before may have ended meanwhile.
    if (HasToSave())
        SaveNow();
    else
        OnSaved(true);
}

void WorldEditor::GoToMatch() {
    // No guest can keep all here by changing things for ever.
    constexpr int MostSaves = 5;
    isAboutToPlay = false;
    const MapDraft& draft = *object.Get<MapDraft>();
    // Changes made while the copies were on their way send it through `Play` again, four times at
    // most. The fifth time the count reaches 5 and the match begins regardless.
    if (draft.HasChanges() && ++savesForMatch < MostSaves)
        return Play();
    savesForMatch = 0;
    RememberLand();
    PlayOwnMap(draft.Map());
}

void WorldEditor::RememberLand() const {
    const MapDraft& draft = *object.Get<MapDraft>();
    // With unsaved changes the things on the table would differ from the saved map, and its
    // version couldn't vouch for them. Then nothing is remembered.
    const auto saved = draft.HasChanges() ? std::nullopt : FindMap(draft.Map().UID);
    if (!saved)
        return;
    EditorMemory::Left& left = editorMemory->left.emplace(MapVersion(*saved), NewestPlayer());
    for (const Ref<EditorActor>& actor : FindAll<EditorActor>())
        left.things.push_back({actor->Thing(), actor->object.Get<NetworkView>()->Owner()});
}

void WorldEditor::OnSaved(bool isWhole) {
    const Next wanted = std::exchange(next, Next::Stay);
    // Each result sets this anew, so a save that succeeds in between withdraws the leave to go
    // without saving.
    mayLeaveUnsaved = !isWhole && wanted == Next::Leave;
    ShowTrouble(isWhole ? "" : mayLeaveUnsaved ? "LeaveUnsaved" : "MapNotSaved");
    if (!isWhole) {
        savesForMatch = 0;
        if (wanted != Next::Stay)
            CoreSceneLoader::instance->HideLoadingScreen();
        return;
    }
    const bool givesCopies = network->Client().IsOnline() && network->Room().IsMaster();
    if (const auto map = givesCopies ? FindMap(object.Get<MapDraft>()->Map().UID) : std::nullopt)
        MapCopies::instance->Give(*map);
    // An autosave can end while the match waits for copies. It comes with `Stay` and must not call
    // the match off.
    isAboutToPlay = isAboutToPlay || wanted == Next::Play;
    if (wanted == Next::Stay)
        ShowAround();
    if (wanted == Next::Leave)
        CorePhotonLauncher::LeaveSession();
}

bool WorldEditor::NoteEnd(const MapThing& thing) {
    if (network->Room().Visit() != visit) {
        // The room has changed, so the thing went with it and nobody deleted it. `OnRoomLeft`
        // saves what gathers here.
        lost.push_back(thing);
        return false;
    }
    const Ref<MapDraft> draft = object.Get<MapDraft>();
    if (!draft || network->IsLoadingScene())
        return false;
    draft->NoteChange();
    return true;
}

void WorldEditor::OnRoomLeft(Ending why) {
    if (hidden != Next::Stay || next != Next::Stay || isAboutToPlay)
        CoreSceneLoader::instance->HideLoadingScreen();
    hidden = next = Next::Stay;
    isAboutToPlay = false;
    const std::vector<MapThing> things = std::exchange(lost, {});
    const bool wasWanted = why == Ending::Left && !GameControllerBase::instance->masterLeft;
    // From here on the keeper saves only what has changed, and a guest only when the room was lost
    // against their will, including when the master left.
    MapDraft& draft = *object.Get<MapDraft>();
    // However its maker leaves, no work is lost. Guests have to get a map of their own.
    const bool isToSave = isKeeper ? draft.HasChanges() : !wasWanted;
    if (!draft.IsOpen() || things.empty() || !isToSave)
        return;
    if (!isKeeper)
        return MapCopies::instance->Keep(things);
    draft.GoOnAlone();
    // Saved directly from the lost things: `Write` would refuse, as the room is no longer the one
    // in which the map was opened, and the table is empty.
    draft.Save(things);
    NoteOldPhotos(draft.Map());
}

void WorldEditor::ShowTrouble(const std::string& key) const {
    ContextualUIController& menu = *ContextualUIController::instance;
    if (key.empty())
        return menu.DeactivateBanner();
    // The banner belongs to the menu, so the menu has to be open first.
    if (!menu.IsShown())
        EditorMenu::instance->Show("Map");
    menu.ShowBanner(LocalizationManager::GetText(key), false);
}
