#include "game/editor/WorldEditor.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Collider.h"
#include "engine/text/Guid.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/MapCopies.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/ground/GroundShadows.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/world/map/MapFolder.h"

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
    if (isAboutToPlay && MapCopies::instance->HaveAll())
        GoToMatch();
}

void WorldEditor::OnDisabled() {
    // If the whole game is being closed, the things are still there.
    if (isKeeper)
        SaveAtOnce();
}

void WorldEditor::Open() {
    isKeeper = true;
    try {
        for (const MapThing& thing :
             object.Get<MapDraft>()->Open(ReadMap(RoomKeys::MapUID.Read().value_or(""))))
            Place(thing);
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

Ref<EditorActor> WorldEditor::Place(const MapThing& thing) {
    MapCopies::NoteWork();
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
    thing.actor.Position = PlaceForNew(thing);
    FitOnLand(thing.actor);
    object.Get<MapDraft>()->NoteChange();
    const Ref<EditorActor> added = Place(thing);
    EditorSelection::instance->Select(added);
    lastAdded = added;
    addedAs = added->Thing().actor;
    return added;
}

bool WorldEditor::IsJustAdded(const EditorActor& thing) const {
    return lastAdded.Get() == &thing && IsAsAdded(thing);
}

bool WorldEditor::IsAsAdded(const EditorActor& thing) const {
    const MapRecords::WorldActor now = thing.Thing().actor;
    return EditorSelection::instance->Last().Get() == &thing && !thing.IsCarried() &&
           now.Position == addedAs.Position && now.Scale == addedAs.Scale;
}

bool WorldEditor::MoveAddedTo(const Camera::Ray& aim) {
    const Ref<EditorActor> added = std::exchange(lastAdded, nullptr);
    if (!added || !IsAsAdded(*added) || !added->BeginCarry())
        return false;
    // It can't stand on itself.
    const std::optional<Vector3> place = table->SurfaceAlong(aim.origin, aim.direction);
    added->EndCarry(false);
    if (!place) {
        lastAdded = added;
        return false;
    }
    MapThing moved = added->Thing();
    moved.actor.Position = *place;
    FitOnLand(moved.actor);
    added->Change(moved);
    return true;
}

void WorldEditor::FitOnLand(MapRecords::WorldActor& prop) const {
    const std::optional<Bounds> bounds = BoundsOfProp(prop);
    if (!bounds)
        return;
    const Vector2 limits = object.Get<MapDraft>()->Map().terrain.Limits();
    const Vector3 size = bounds->Size();
    const float halfOfLand = limits.x, share = std::min(halfOfLand / std::max(size.x, size.z), 1.0f);
    const Vector3 low = bounds->low * share, high = bounds->high * share;
    Vector3& place = prop.Position;
    const Vector3 wanted = place;
    place.x = std::clamp(place.x, -limits.x - low.x, limits.x - high.x);
    place.z = std::clamp(place.z, -limits.y - low.z, limits.y - high.z);
    if (place != wanted)
        place = table->GroundAt(place).value_or(place);
    place.y += FeetOf(*bounds) * share;
    prop.Scale = Vector3::One * share;
}

Vector3 WorldEditor::PlaceForNew(const MapThing& thing) const {
    const Vector3 base = LandInSight();
    constexpr float Room = 3.5f, Gap = 0.9f;
    constexpr int Rings = 12, OnRing = 6;
    struct Taken {
        Bounds reach;
        /// A zone may cover all of the land.
        std::optional<Bounds> middleOfZone;
    };
    std::vector<Taken> taken;
    for (const Ref<EditorActor>& other : FindAll<EditorActor>()) {
        const Bounds reach = other->Reach();
        const Vector3 middle = table->transform.PointToLocal(other->transform.Position());
        taken.push_back(
            {{table->transform.PointToLocal(reach.low), table->transform.PointToLocal(reach.high)},
             other->IsZone() ? std::optional<Bounds>({middle, middle}) : std::nullopt});
    }
    const Ref<SceneObject> look = Catalogue::instance->LookOf(thing);
    std::optional<Bounds> whole = BoundsOfProp(thing.actor);
    if (!whole && look)
        whole = BoundsOfLook(*look);
    const Vector3 scale = thing.actor.Scale;
    // In wider and wider rings, until there is room for all of it beside things and zones; or else in a zone,
    // or at least for its middle.
    struct Wish {
        Bounds size;
        bool isBesideZones;
    };
    const Bounds size = whole ? Bounds{whole->low.Scaled(scale), whole->high.Scaled(scale)} : Bounds();
    for (const Wish& wish : {Wish{size, true}, Wish{size, false}, Wish{{}, false}})
        for (int number = 0; number < Rings * OnRing; ++number) {
            const int ring = (number + OnRing - 1) / OnRing;
            const Vector3 place = base + Quaternion::Euler(0, 360.0f / OnRing * float(number), 0) *
                                             Vector3::Forward * (Room * float(ring));
            const std::optional<Vector3> ground = table->GroundAt(place);
            const Bounds around{wish.size.low - Vector3::One * Gap, wish.size.high + Vector3::One * Gap};
            const auto isMet = [&](const Taken& other) {
                const Bounds& it =
                    other.middleOfZone && !wish.isBesideZones ? *other.middleOfZone : other.reach;
                return ground->x + around.low.x < it.high.x && ground->x + around.high.x > it.low.x &&
                       ground->z + around.low.z < it.high.z && ground->z + around.high.z > it.low.z;
            };
            if (ground && std::ranges::none_of(taken, isMet) && IsInSight(*ground) &&
                IsOpen(*ground, wish.size))
                return *ground;
        }
    return table->TopAt(base).value_or(base);
}

bool WorldEditor::IsOpen(Vector3 ground, const Bounds& thing) const {
    constexpr float Step = 0.25f, HeightOfFloors = 0.5f, Uneven = 1, SteepestShare = 0.15f;
    const Vector3 size = thing.Size();
    const float mostRise = Uneven + SteepestShare * std::max(size.x, size.z);
    for (float east = 0; east <= 1; east += Step)
        for (float north = 0; north <= 1; north += Step) {
            const Vector3 place = ground + Vector3{Blend(thing.low.x, thing.high.x, east), 0,
                                                   Blend(thing.low.z, thing.high.z, north)};
            const std::optional<Vector3> land = table->GroundAt(place);
            if (!land || table->TopAt(place)->y > land->y + HeightOfFloors ||
                std::abs(land->y - ground.y) > mostRise)
                return false;
        }
    return true;
}

Vector3 WorldEditor::LandInSight() const {
    constexpr float FromEdge = 12;
    const Vector2 reach = object.Get<MapDraft>()->Map().terrain.Limits() - Vector2{FromEdge, FromEdge};
    const auto awayFromEdge = [&](Vector3 place) {
        return Vector3{std::clamp(place.x, -reach.x, reach.x), 0, std::clamp(place.z, -reach.y, reach.y)};
    };
    if (const Ref<FPSController> flat = *FPSController::active) {
        const auto landAlong = [&](const Camera::Ray& aim) {
            return table->GroundAlong(aim.origin, aim.direction);
        };
        const Ref<Camera> view = Pointing::View();
        if (!view || !VRPointer::IsMouseOverUI()) {
            if (const std::optional<Vector3> seen = landAlong(flat->AimRay()))
                return *seen;
        } else {
            // The mouse is on a page, which hides the land below it. Who looks ahead sees the land further
            // down.
            const Vector2 window = Panels::Current().window;
            for (const Vector2 part :
                 {Vector2{0.65f, 0.5f}, Vector2{0.58f, 0.32f}, Vector2{0.65f, 0.2f}, Vector2{0.5f, 0.2f}})
                if (const std::optional<Vector3> seen =
                        landAlong(view->RayThrough({window.x * part.x, window.y * part.y})))
                    return table->GroundAt(awayFromEdge(*seen)).value_or(*seen);
        }
    }
    const Vector3 nearest =
        awayFromEdge(table->transform.PointToLocal(ZelvorPlayerController::instance->transform.Position()));
    for (float share = 1; share > 0; share -= 0.05f)
        if (const std::optional<Vector3> ground = table->GroundAt(nearest * share);
            ground && IsInSight(*ground))
            return *ground;
    return nearest;
}

bool WorldEditor::IsInSight(Vector3 place) const {
    constexpr float Height = 0.5f;
    const Ref<FPSController> flat = *FPSController::active;
    const Vector3 eyes = flat ? flat->AimRay().origin
                              : ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    const Vector3 way = table->transform.PointToWorld(place + Vector3::Up * Height) - eyes;
    const std::optional<Vector3> met = table->SurfaceAlong(eyes, way.Normalized());
    return !met || Distance(table->transform.PointToWorld(*met), eyes) > way.Length();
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
    if (!network->Room().IsMaster())
        return Call(To::Master, &WorldEditor::AskForSave);
    sinceSave = 0;
    draft.AwaitSave();
}

void WorldEditor::SaveAtOnce() {
    if (!HasToSave())
        return;
    Save();
    if (object.Get<MapDraft>()->IsSaveAwaited())
        SaveNow();
}

void WorldEditor::SaveWhenBaked() {
    if (object.Get<MapDraft>()->IsSaveAwaited() && !AwaitsShadows(0))
        SaveNow();
}

bool WorldEditor::HasToSave() const {
    const MapDraft& draft = *object.Get<MapDraft>();
    return draft.HasChanges() || draft.IsSaveAwaited();
}

void WorldEditor::SaveNow() {
    if (!CanSave())
        return;
    sinceSave = 0;
    GroundShadows::instance->CatchUp();
    object.Get<MapDraft>()->Save(Things());
}

void WorldEditor::AskForSave() {
    isSaveAskedFor = true;
}

// Each save takes pictures of the land, and all files go to the others and to the web service.
void WorldEditor::SaveForGuests() {
    constexpr float Pause = 5;
    const MapDraft& draft = *object.Get<MapDraft>();
    if (!isSaveAskedFor || draft.IsSaving() || sinceSave < Pause || AwaitsShadows(Pause))
        return;
    isSaveAskedFor = false;
    if (draft.HasChanges())
        SaveNow();
}

// To bake them in one frame would be felt in a headset. But who goes on changing the land has it saved, too.
bool WorldEditor::AwaitsShadows(float due) const {
    constexpr float Patience = 10;
    if (!GroundShadows::instance->AreOld() || sinceSave >= due + Patience)
        return false;
    GroundShadows::instance->Bake();
    return true;
}

void WorldEditor::SaveInTime() {
    constexpr float Every = 900;
    sinceSave += Game::Current()->clock.RealFrameTime();
    if (sinceSave < Every || !network->Room().IsMaster() || !EditorOptions::instance->Now().autoSave)
        return;
    if (AwaitsShadows(Every))
        return;
    sinceSave = 0;
    if (object.Get<MapDraft>()->HasChanges())
        SaveNow();
}

void WorldEditor::Play() {
    if (!network->Room().IsMaster())
        return;
    MapRecords::World map = object.Get<MapDraft>()->Map();
    PutThings(map, Things());
    if (const std::string obstacle = WhyUnplayable(map); !obstacle.empty()) {
        savesForMatch = 0;
        return ShowTrouble(obstacle);
    }
    next = Next::Play;
    // One more version of a published map would be one that nobody else can get.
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
    if (draft.HasChanges() && ++savesForMatch < MostSaves)
        return Play();
    savesForMatch = 0;
    PlayOwnMap(draft.Map());
}

void WorldEditor::Leave() {
    next = Next::Leave;
    if (network->Room().IsMaster() && HasToSave() && !mayLeaveUnsaved)
        SaveNow();
    else
        CorePhotonLauncher::LeaveSession();
}

void WorldEditor::OnSaved(bool isWhole) {
    const Next wanted = std::exchange(next, Next::Stay);
    mayLeaveUnsaved = !isWhole && wanted == Next::Leave;
    ShowTrouble(isWhole ? "" : mayLeaveUnsaved ? "LeaveUnsaved" : "MapNotSaved");
    if (!isWhole) {
        savesForMatch = 0;
        return;
    }
    const bool givesCopies = network->Client().IsOnline() && network->Room().IsMaster();
    if (const auto map = givesCopies ? FindMap(object.Get<MapDraft>()->Map().UID) : std::nullopt)
        MapCopies::instance->Give(*map);
    isAboutToPlay = isAboutToPlay || wanted == Next::Play;
    if (wanted == Next::Stay)
        ShowAround();
    if (wanted == Next::Leave)
        CorePhotonLauncher::LeaveSession();
}

bool WorldEditor::NoteEnd(const MapThing& thing) {
    if (network->Room().Visit() != visit) {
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
    isAboutToPlay = false;
    const std::vector<MapThing> things = std::exchange(lost, {});
    const bool wasWanted = why == Ending::Left && !GameControllerBase::instance->masterLeft;
    MapDraft& draft = *object.Get<MapDraft>();
    // However its maker leaves, no work is lost. Guests have to get a map of their own.
    const bool isToSave = isKeeper ? draft.HasChanges() : !wasWanted;
    if (!draft.IsOpen() || things.empty() || !isToSave)
        return;
    if (!isKeeper)
        return MapCopies::instance->Keep(things);
    draft.GoOnAlone();
    draft.Save(things);
}

void WorldEditor::ShowTrouble(const std::string& key) const {
    ContextualUIController& menu = *ContextualUIController::instance;
    if (key.empty())
        return menu.DeactivateBanner();
    if (!menu.IsShown())
        EditorMenu::instance->Show("Map");
    menu.ShowBanner(LocalizationManager::GetText(key), false);
}
