/*
 * Keeps platform, player and land in step with the map that is edited. Events from the drafts and
 * options come in through the handlers added on the first frame: a new size of the ground moves
 * the player and swaps the platform, and a new platform place shifts the land and its marker. Each
 * frame handles what no event tells, namely walking speed, floor height and the end of precision
 * mode. `halfOfTable` remembers the size last dealt with, so that the edges before and after can
 * be compared.
 */
#include "game/editor/things/PlatformSizeController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/maths/Numbers.h"
#include "engine/paths/WalkArea.h"
#include "game/editor/MapTable.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/things/EditorOptions.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/RigTravel.h"

namespace {

/// Above the middle, for maps that don't say.
constexpr Vector3 UsualPlatform{0, 38, 0};

/// In metres.
bool IsOnFloor(Vector3 feet) {
    constexpr float OffFloor = 0.3f;
    return std::abs(feet.y) < OffFloor;
}

/// Along one side, from the middle of a table: as far from its edge as before when that comes closer.
float BesideEdge(float place, float before, float now) {
    // At -5 beside an edge that goes from 4 to 2, the distance beside it is 1, so the result is
    // -3. When the edge moves outwards instead, the smaller value is the old place, and nobody is
    // pushed away.
    const float beside = std::max(std::abs(place) - before, 0.0f);
    return std::copysign(std::min(std::abs(place), now + beside), place);
}

Vector3 PlaceOfPlatform() {
    const Vector3 place = MapDraft::instance->Map().editorPlatform;
    // A place of exactly zero counts as not set.
    return place == Vector3::Zero ? UsualPlatform : place;
}

}  // namespace

void PlatformSizeController::Describe(ClassOf<PlatformSizeController>& it) {
    it.Field("table", &PlatformSizeController::table);
    it.Field("smallPlatform", &PlatformSizeController::smallPlatform);
    it.Field("largePlatform", &PlatformSizeController::largePlatform);
    it.Field("ways", &PlatformSizeController::ways);
    it.Field("editorPlatformViewer", &PlatformSizeController::editorPlatformViewer);
}

void PlatformSizeController::OnFirstFrame() {
    MapDraft::instance->Opened.Add(*this, [this] {
        FollowSize();
        PlaceLand();
    });
    MapDraft::instance->Changed.Add(*this, &PlatformSizeController::Follow);
    GroundDraft::instance->Changed.Add(*this, &PlatformSizeController::FollowSize);
    EditorOptions::instance->Changed.Add(*this, &PlatformSizeController::ShowViewer);
}

void PlatformSizeController::OnFrame() {
    constexpr float Near = 4;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 way = rig.transform.Position() - table->transform.Position();
    // Written anew each frame, so the slowing ends by itself as soon as the option is off or the
    // player is 4 metres away. Height doesn't count.
    rig.slowedDown = EditorOptions::instance->Now().slowWalk && way.Flat().Length() < Near;
    LiftPlayer();
    // The exchange shows both the start and the end of precision mode. The start notes where the
    // feet are, and the end measures from there how far the player has moved.
    const bool wasFine = std::exchange(isPrecise, rig.climbingEnabled);
    if (isPrecise && !wasFine)
        stoodAt = RigTravel::Feet(rig);
    if (!isPrecise && wasFine)
        StepOutOfTable();
}

void PlatformSizeController::StepOutOfTable() const {
    // In metres. Who only leans over the land stays.
    constexpr float Beside = 0.2f, Leaning = 0.5f;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 feet = RigTravel::Feet(rig), way = feet - table->transform.Position();
    // Both must hold for a move: the feet are inside the table's edges, and they are at least half
    // a metre from where they were when precision mode began.
    if (!IsInTable(feet, 0) || (feet - stoodAt).Flat().Length() < Leaning)
        return;
    const Vector2 half = HalfOfTable();
    // How far it still is to the nearest edge on each axis. With half a width of 3 and the feet at
    // 2.5, `across` is 0.5; if `along` is more, the step is 0.7 and ends at 3.2, just beside the
    // table.
    const float across = half.x - std::abs(way.x), along = half.y - std::abs(way.z);
    const Vector3 out = across < along ? Vector3{std::copysign(across + Beside, way.x), 0, 0}
                                       : Vector3{0, 0, std::copysign(along + Beside, way.z)};
    RigTravel::StandAt(rig, feet + out);
}

// Each calibration and each change of the settings brings the floor back to its place.
void PlatformSizeController::LiftPlayer() const {
    // Who sits would have the table at the knees otherwise, where hands can't get.
    constexpr float LowerWhenSeated = 0.2f;
    const AppSettings& settings = *AppSettings::instance;
    Transform& floor = ZelvorPlayerController::instance->trackingSpaceRoot->transform;
    const Vector3 place = floor.LocalPosition();
    const float height = settings.playerOffset + EditorOptions::instance->Now().addedHeight -
                         (settings.SeatedMode ? LowerWhenSeated : 0);
    // Set just when it differs, and never in FPS mode. Sideways offsets of the floor are kept.
    if (!settings.FPSMode && place.y != height)
        floor.SetLocalPosition({place.x, height, place.z});
}

void PlatformSizeController::Follow(const std::string& part) {
    // Compares the beginning, so a longer name that starts this way moves the land as well.
    if (part.starts_with("editorPlatform"))
        PlaceLand();
}

// Whoever came closer before the land is smaller would stand in it.
void PlatformSizeController::FollowSize() {
    // The ground also changes without changing its size. Without a player `halfOfTable` stays as
    // it was, so the next event tries again.
    if (HalfOfTable() == halfOfTable || !ZelvorPlayerController::instance)
        return;
    // Comes first: it stores the new size, and `ChangePlatform` then judges the player where this
    // has put them.
    FollowEdges();
    ChangePlatform();
}

void PlatformSizeController::ChangePlatform() const {
    constexpr int LargestOnSmall = 3;
    constexpr float Margin = 0.4f;
    const bool isLarge = MapDraft::instance->Map().terrain.size > LargestOnSmall;
    smallPlatform->SetActive(!isLarge);
    largePlatform->SetActive(isLarge);
    // Baked after the switch, so that the ways are those of the platform that is now there.
    ways->Bake();
    const Vector3 stood = ZelvorPlayerController::instance->transform.Position();
    if (!IsInTable(stood, Margin))
        return;
    // Who looks from above goes on doing so.
    const Ref<FPSController> flat = *FPSController::active;
    // This puts the player before the middle of the table; the call after it brings back the old
    // x, taken before any move.
    if (!(flat && flat->IsFromAbove()))
        BackToPlatform();
    // Abreast, since others come there too.
    StandBeforeTable(stood.x);
}

void PlatformSizeController::FollowEdges() {
    // The old size is needed to tell who stood beside the table, the new one to say where its edge
    // is now.
    const Vector2 before = std::exchange(halfOfTable, HalfOfTable());
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 feet = RigTravel::Feet(rig), middle = table->transform.Position(), way = feet - middle;
    // Who leans over the land or flies has chosen that place.
    const bool isBeside = std::abs(way.x) > before.x || std::abs(way.z) > before.y;
    if (rig.climbingEnabled || !isBeside || !IsOnFloor(feet))
        return;
    // Each axis is treated alone. From 4 by 4 to 2 by 2, feet at 5 and 3 go to 3 and 2: a metre
    // beside the edge on x, and right at the edge on z, where they were within it before.
    const Vector3 closer{BesideEdge(way.x, before.x, halfOfTable.x), 0,
                         BesideEdge(way.z, before.y, halfOfTable.y)};
    if (closer != way.Flat())
        RigTravel::StandAt(rig, feet + closer - way.Flat());
}

// The platform stays where it is, and the land goes.
void PlatformSizeController::PlaceLand() {
    // The land moves the opposite way: a platform 38 metres above the middle puts the land at -38.
    // The marker gets the same place with its sign kept.
    LandAround::instance->transform.SetPosition(-PlaceOfPlatform());
    ShowViewer();
}

void PlatformSizeController::ShowViewer() {
    editorPlatformViewer->SetActive(EditorOptions::instance->Now().showPlatform);
    editorPlatformViewer->transform.SetLocalPosition(PlaceOfPlatform());
}

Vector2 PlatformSizeController::HalfOfTable() const {
    // The y of the result is the extent along z in the room. One scale serves both, so the table
    // has to be scaled evenly.
    return GroundDraft::instance->Limits() * table->transform.WorldScale().x;
}

bool PlatformSizeController::IsInTable(Vector3 place, float margin) const {
    const Vector2 half = HalfOfTable();
    const Vector3 way = place - table->transform.Position();
    return std::abs(way.x) < half.x + margin && std::abs(way.z) < half.y + margin;
}

bool PlatformSizeController::IsAtTable() const {
    // In metres.
    constexpr float Beside = 2;
    const Ref<FPSController> flat = *FPSController::active;
    const Vector3 feet = RigTravel::Feet(*ZelvorPlayerController::instance);
    // A ring of 2 metres around the table: inside the wider bounds, outside the table itself, with
    // the feet near the floor.
    return !(flat && flat->IsFromAbove()) && IsOnFloor(feet) && IsInTable(feet, Beside) &&
           !IsInTable(feet, 0);
}

void PlatformSizeController::BackToPlatform() const {
    // The view from above or the climbing has to end before the feet are read and the player is
    // placed.
    if (const Ref<FPSController> flat = *FPSController::active)
        flat->ShowFromAbove(false);
    else
        ZelvorPlayerController::instance->SetEditorClimber(false);
    // Whoever comes from the other side would look away from it.
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Turned on the spot first, then moved to the near side.
    RigTravel::StandFacing(rig, RigTravel::Feet(rig), {});
    StandBeforeTable(table->transform.Position().x);
    SoundManager::instance->PlayTeleported();
}

void PlatformSizeController::StandBeforeTable(float across) const {
    constexpr float BeforeTable = 1.6f;
    // The near side is the one towards negative z: with the table at 0 and half a depth of 2, the
    // player stands at -3.6. A height of 0 is the floor.
    RigTravel::StandAt(*ZelvorPlayerController::instance,
                       {across, 0, table->transform.Position().z - HalfOfTable().y - BeforeTable});
}

void PlatformSizeController::ChangePlatformInitialPosition(int position) const {
    constexpr float Height = 35.14f;
    // The name is one that `Follow` listens for, which is how the land comes to move. A position
    // of 10 means 20 metres along z.
    MapDraft::instance->Change("editorPlatform", Vector3{0, Height, 2.0f * float(position)});
}

int PlatformSizeController::Side() const {
    // Rounded to the nearest side: with a limit of 40, a z of 30 gives 0.75 and so 1, while 15
    // gives 0. The clamp keeps places beyond the land at -1 or 1.
    const float share = PlaceOfPlatform().z / MapDraft::instance->Map().terrain.Limits().y;
    return int(std::lround(std::clamp(share, -1.0f, 1.0f)));
}

void PlatformSizeController::ChangeSide(int side) const {
    const float half = MapDraft::instance->Map().terrain.Limits().y;
    // Halved because the position is doubled again: a limit of 50 gives 25 and a z of 50, which
    // `Side` reads as 1. An odd 51 is cut to 25 too.
    ChangePlatformInitialPosition(int(half / 2) * side);
}
