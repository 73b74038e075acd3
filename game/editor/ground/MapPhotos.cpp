/*
 * Photographs the edited map with two cameras and hands the results to whoever saves it. A photo
 * that a player takes is compressed on the side, sent to the master, checked there and passed on
 * to all, where it becomes `taken`. The overview and the land from above are made without a
 * player, at once by Look or over some frames by Develop, and stay on this machine until
 * AddPictures collects them. For each photo the scene is changed for a moment and then put back,
 * so the order of hiding, exposing and restoring matters. A photo that was taken goes before the
 * overview.
 */
#include "game/editor/ground/MapPhotos.h"

#include <chrono>
#include <future>
#include <ranges>
#include <utility>
#include <vector>

#include "engine/content/Content.h"
#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Picture.h"
#include "engine/scenery/Drawn.h"
#include "engine/scenery/GameScreen.h"
#include "engine/scenery/LatePictures.h"
#include "engine/time/Clock.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/TeamVisualizer.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/world/map/MapFolder.h"

namespace {

// AskForPhoto refuses any other width, so players and master have to agree on it.
constexpr int PhotoWidth = 962, PhotoHeight = 607;

/// Short enough for one call.
std::string SmallJpeg(const Image& photo) {
    constexpr std::size_t Longest = 100'000;
    std::string bytes;
    // Tries 88, 76, 64, 52, 40 and 28, and stops at the first that fits. If none does, the bytes
    // of the last try are returned.
    for (int quality = 88; quality > 20; quality -= 12)
        if (bytes = photo.ToJpeg(quality); bytes.size() <= Longest)
            break;
    return bytes;
}

/// Panels that tell makers something, and not those that a thing of the land has in a match, too.
std::vector<Ref<Canvas>> DisplaysOfMakers() {
    std::vector<Ref<Canvas>> displays = FindAll<Canvas>();
    // Panels below the land stay in the photo, and so do those of things on the table, except
    // where a TeamVisualizer is above them: these tell something to makers.
    std::erase_if(displays, [](const Ref<Canvas>& canvas) {
        const SceneObject& panel = canvas->object;
        return panel.GetAbove<LandAround>() ||
               (panel.GetAbove<EditorActor>() && !panel.GetAbove<TeamVisualizer>());
    });
    return displays;
}

/// Without those, and without the outlines of what this player has chosen.
auto WithoutSigns(const auto& photograph) {
    // Kept as a list, because the same things have to get their outlines back afterwards.
    const std::vector<Ref<EditorActor>> chosen = EditorSelection::instance->Things();
    for (const Ref<EditorActor>& thing : chosen)
        thing->ShowSelected(false);
    std::vector<std::pair<Ref<Canvas>, int>> displays;
    // Changes the layer rather than switching panels off, so they keep their state. The old layer
    // is stored beside each panel for the way back.
    for (const Ref<Canvas>& canvas : DisplaysOfMakers())
        displays.emplace_back(canvas,
                              std::exchange(canvas->object.layer, Game::Current()->content.Layer("UI")));
    // The signs return as soon as this call does. A `photograph` that delivers later, as in
    // Develop, must therefore have caught the scene before it returns.
    auto photo = photograph();
    for (const auto& [canvas, layer] : displays)
        canvas->object.layer = layer;
    for (const Ref<EditorActor>& thing : chosen)
        thing->ShowSelected(true);
    return photo;
}

/// While it lives, the land around is as players will find it: what a match makes stands there, and neither
/// the platform nor the table hangs in its sky.
class LandOfMatch {
public:
    // Shadows get the default distance for the photo; the distance in use until then is kept for
    // the destructor.
    LandOfMatch()
        : shadowDistance(std::exchange(gameScreen->quality.shadowDistance, Quality().shadowDistance)) {
        const int unseen = Game::Current()->content.Layer("UI");
        // Runs before the things of the match are made, or they would be hidden as well. If an
        // object has two drawn parts, its first entry holds the true layer and its second "UI";
        // going backwards, the destructor ends with the true one.
        for (const Ref<Drawn>& drawn : FindAll<Drawn>())
            if (!drawn->object.GetAbove<LandAround>())
                hidden.emplace_back(drawn->object, std::exchange(drawn->object.layer, unseen));
        // Who leaves at once takes the first photo while the scene ends.
        if (!Catalogue::instance)
            return;
        // Places and zones are marks for makers, with nothing to show in a match.
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (!thing->Thing().IsPlace() && !thing->IsZone())
                Place(thing->Thing());
    }
    ~LandOfMatch() {
        gameScreen->quality.shadowDistance = shadowDistance;
        for (const Ref<SceneObject>& thing : standing)
            thing->Destroy();
        // An object may have been hidden twice.
        for (const auto& [object, layer] : std::views::reverse(hidden))
            object->layer = layer;
    }
    // A copy would destroy the things and set back the layers a second time.
    LandOfMatch(const LandOfMatch&) = delete;

private:
    // Puts a thing of the table on the land around, at the same place as the land counts it, and
    // remembers it for the destructor.
    void Place(const MapThing& thing) {
        const Ref<SceneObject> look = Catalogue::instance->LookOf(thing);
        // Its scenery is there already.
        if (!look || thing.list == MapThing::List::StandardActors)
            return;
        const Transform& land = LandAround::instance->transform;
        standing.push_back(Create(*look, {.position = land.PointToWorld(thing.actor.Position),
                                          .rotation = Quaternion::Euler(thing.actor.Rotation)}));
        Transform& place = standing.back()->transform;
        // Multiplies, because the look may have a scale of its own: 2 in the template and 1.5 on
        // the map give 3.
        place.SetLocalScale(place.LocalScale().Scaled(thing.actor.Scale));
    }

    /// Around the table it is short.
    float shadowDistance;
    // Objects with the layer they had, in the order in which they were hidden.
    std::vector<std::pair<Ref<SceneObject>, int>> hidden;
    std::vector<Ref<SceneObject>> standing;
};

}  // namespace

void MapPhotos::Describe(ClassOf<MapPhotos>& it) {
    it.Field("table", &MapPhotos::table);
    it.Field("forList", &MapPhotos::forList);
    it.Field("fromAbove", &MapPhotos::fromAbove);
    it.Field("print", &MapPhotos::print);
    it.Field("printed", &MapPhotos::printed);
    it.Method("Take", &MapPhotos::Take);
    // Whoever edits this map may take its picture. The master looks at it first, and at few.
    it.Remote("AskForPhoto", &MapPhotos::AskForPhoto, From::Anyone);
    it.Remote("TakePhoto", &MapPhotos::TakePhoto, From::Master);
}

void MapPhotos::OnFirstFrame() {
    // By then the land around is there.
    constexpr float Soon = 3;
    // The delay starts anew with each map that is opened, not with the scene.
    MapDraft::instance->Opened.Add(*this, [this] { Delay(Soon, &MapPhotos::BeginWithOverview); });
}

// Saves a map that has no picture yet. One player does it for the room, and it has to be one for
// whom something is drawn, or there would be no picture to save.
void MapPhotos::BeginWithOverview() {
    const bool isBare = MapDraft::instance->Map().terrain.thumbnailFileName.empty();
    if (network->Room().IsMaster() && isBare && gameScreen->photographer)
        WorldEditor::instance->Save();
}

// Does nothing while the last photo is still being compressed, so there is one at a time. The
// result isn't put into `taken` here: it comes back by way of the master, for this player as for
// the others.
void MapPhotos::Take() {
    const Ref<Camera> eyes = Camera::Main();
    if (!eyes || developing)
        return;
    forList->transform.SetPlace(eyes->transform.Position(), eyes->transform.Rotation());
    const std::optional<Image> photo =
        WithoutSigns([&] { return forList->Picture(PhotoWidth, PhotoHeight); });
    if (!photo)
        return;
    SoundManager::instance->PlaySingle({"interface/shutter"});
    // The task gets its own copy of the photo, as it goes on after this method has returned.
    // OnFrame fetches the bytes.
    developing.emplace([photo = *photo] { return SmallJpeg(photo); });

    constexpr float Shown = 3;
    printed->SetImage(std::make_shared<const Image>(*photo));
    // Dividing by the scale of the eyes keeps the print equally far away for makers of any size.
    // At scale 5 the 0.6 ahead becomes 0.12 in their own space, which is 0.6 in the world again.
    print->transform.SetPlace(
        eyes->transform.PointToWorld(Vector3{0.16f, -0.1f, 0.6f} * (1 / eyes->transform.WorldScale().x)),
        eyes->transform.Rotation());
    print->SetActive(true);
    // Without this, the delay of an earlier photo would hide the new print too soon.
    CancelDelays(&MapPhotos::HidePrint);
    Delay(Shown, &MapPhotos::HidePrint);
}

void MapPhotos::HidePrint() {
    print->SetActive(false);
}

void MapPhotos::OnFrame() {
    if (!developing || !developing->IsDone())
        return;
    Call(To::Master, &MapPhotos::AskForPhoto, developing->Take());
    // Lets Take work again, and keeps the same photo from being sent in the next frame.
    developing.reset();
}

// Runs at the master. The bytes are decoded just to check them, and go on to all as they came.
void MapPhotos::AskForPhoto(const std::string& bytes) {
    constexpr double PerSecond = 0.5, Reserve = 4;
    const int player = network->Caller().player;
    const double now = Game::Current()->clock.RealNow();
    // The allowance is made at a player's first photo and found again at later ones. It is spent
    // before decoding, so photos beyond it cost no such work.
    if (!allowances.try_emplace(player, PerSecond, Reserve, now).first->second.Spend(1, now))
        return;
    // Bytes that can't be decoded end as a warning in the log and leave the current photo as it
    // is.
    try {
        if (Image::DecodeAtMost(bytes, "The photo", PhotoWidth).Width() == PhotoWidth)
            Call(To::All, &MapPhotos::TakePhoto, bytes);
    } catch (const std::exception& problem) {
        LogWarning(problem.what());
    }
}

void MapPhotos::TakePhoto(const std::string& bytes) {
    // A new image is made rather than the old one changed, so whoever still holds the old one can
    // go on showing it.
    taken = std::make_shared<const Image>(Image::DecodeAtMost(bytes, "The photo", PhotoWidth));
    MapDraft::instance->NoteChange();
    // Raised after `taken` is set, so listeners that ask for the picture get the new one.
    Changed.Raise();
}

// Looks in order for a photo taken in this room, the stored picture of the map, and the overview.
// A stored picture that is refused counts as none.
std::shared_ptr<const Image> MapPhotos::ForList() {
    const MapRecords::World& map = MapDraft::instance->Map();
    try {
        if (const auto known = taken ? taken : ReadMapPicture(map.UID, map.terrain.thumbnailFileName))
            return known;
    } catch (const MapRefused& refusal) {
        LogWarning(std::string("The map's picture can't be shown: ") + refusal.what());
    }
    // Made at the first need and then kept. Where nothing is drawn it stays null, and the next
    // call tries again.
    if (!overview)
        Look(Overview());
    return overview;
}

// Also moves the camera `forList` to its place, so the motif holds while nobody else moves that
// camera.
MapPhotos::Motif MapPhotos::Overview() const {
    // From behind the first gate, across the land.
    constexpr float Behind = 20, Beside = 9, Above = 10, Ahead = 20;
    MapThing gate;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
        if (thing->Thing().list == MapThing::List::Targets && thing->Thing().stage == 0)
            gate = thing->Thing();
    const Vector3 place = gate.actor.Position;
    // Looks from the gate towards the middle of the land. Within 20 of the middle that direction
    // says little, so a fixed one is taken.
    const Vector3 ahead = place.Flat().Length() > Ahead ? -place.Flat().Normalized() : Vector3::Forward;
    const Vector3 side = Cross(Vector3::Up, ahead);
    const Transform& land = LandAround::instance->transform;
    // With the gate at (0, 0, -100), `ahead` is (0, 0, 1) and `side` is (1, 0, 0): the camera
    // stands at (9, 10, -120) and looks at (0, 0, -80).
    const Vector3 from = land.PointToWorld(place - ahead * Behind + side * Beside + Vector3::Up * Above);
    forList->transform.SetPlace(from, Quaternion::Look(land.PointToWorld(place + ahead * Ahead) - from));
    return {forList, PhotoWidth, PhotoHeight, &MapPhotos::overview, true};
}

// Takes the land as it lies on the table. The camera has no perspective, so its height doesn't
// change how large things are; `orthographicSize` does, and it has to shrink and grow with the
// table.
MapPhotos::Motif MapPhotos::FromAbove() const {
    constexpr int Side = 512;
    constexpr float Above = 150;
    fromAbove->transform.SetPosition(table->transform.PointToWorld({0, Above, 0}));
    fromAbove->orthographicSize =
        MapDraft::instance->Map().terrain.Limits().y * table->transform.WorldScale().x;
    return {fromAbove, Side, Side, &MapPhotos::landFromAbove};
}

bool MapPhotos::IsOverviewWanted() const {
    // One that the map has already may be what somebody has taken.
    return !taken && (overview || MapDraft::instance->Map().terrain.thumbnailFileName.empty());
}

// The signs come back first and the land of the match goes last, in the reverse order of their
// coming. An object that both have hidden thus gets its true layer back at the end.
auto MapPhotos::Photograph(const Motif& motif, const auto& photograph) {
    std::optional<LandOfMatch> land;
    if (motif.isOfLandAround)
        land.emplace();
    return WithoutSigns(photograph);
}

void MapPhotos::Look(const Motif& motif) {
    const std::optional<Image> photo =
        Photograph(motif, [&] { return motif.camera->Picture(motif.width, motif.height); });
    // Without a photo the old one stays. The motif says which member gets the new one.
    if (photo)
        this->*motif.photo = std::make_shared<const Image>(*photo);
}

void MapPhotos::Renew() {
    renewing.Stop();
    if (gameScreen->photographer)
        renewing = Start(RenewInTurns());
}

void MapPhotos::RenewAtOnce() {
    // A run that is still under way would otherwise finish later and do the same work again.
    renewing.Stop();
    if (IsOverviewWanted())
        Look(Overview());
    Look(FromAbove());
}

// One after the other, so each has its own time limit and the scene is changed for one photo at a
// time.
Routine MapPhotos::RenewInTurns() {
    if (IsOverviewWanted())
        co_await Develop(Overview());
    co_await Develop(FromAbove());
}

// Takes the motif by value, since it has to last through the waits.
Routine MapPhotos::Develop(Motif motif) {
    // Without late pictures the photo is taken at once, which halts the game for it.
    if (!*LatePictures::instance) {
        Look(motif);
        co_return;
    }
    // The old one is better than a save that never comes.
    constexpr double Patience = 3;
    const Clock& clock = Game::Current()->clock;
    // Both waits share this end: if loading takes 2 seconds, 1 is left for the picture.
    const double end = clock.RealNow() + Patience;
    // What lies there since a moment ago is still being loaded.
    co_await Until([&] { return gameScreen->missing == 0 || clock.HasReachedReal(end); });
    std::future<Image> photo = Photograph(
        motif, [&] { return (*LatePictures::instance)->Expose(*motif.camera, motif.width, motif.height); });
    const auto isThere = [&] { return photo.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
    co_await Until([&] { return isThere() || clock.HasReachedReal(end); });
    // When time has run out without a picture, the member keeps what it had.
    if (isThere())
        this->*motif.photo = std::make_shared<const Image>(photo.get());
}

void MapPhotos::AddPictures(SavedPictures& pictures) {
    const MapRecords::WorldTerrain& files = MapDraft::instance->Map().terrain;
    // Makes a picture only if there is none here and the map names none either; what is already
    // known is handed over below without a new look.
    if (!taken && !overview && files.thumbnailFileName.empty())
        Look(Overview());
    if (!landFromAbove && files.miniMapFileName.empty())
        Look(FromAbove());
    // Also those that are known: the last save may have failed.
    if (const Photo& newest = taken ? taken : overview)
        pictures.AddPhoto("terrain/thumbnailFileName", newest);
    if (landFromAbove)
        pictures.AddPhoto("terrain/miniMapFileName", landFromAbove);
}
