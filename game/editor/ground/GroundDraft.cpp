/*
 * Keeps the land of the edited map the same for all in a room. A touch goes to the master, who
 * tames it, numbers it and tells everyone; there it waits in `coming` until it is brought into the
 * history, noted, and shown on the table. Until `isOpen` is set, touches only gather. A newcomer
 * gets the oldest sheet and the touches since, and goes on from there with those that were told
 * meanwhile. What has changed is kept in `News()`, from which the record and the files are
 * written.
 */
#include "game/editor/ground/GroundDraft.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/time/Clock.h"
#include "engine/time/WorkShare.h"
#include "game/editor/MapTable.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/draft/NewcomersLine.h"
#include "game/editor/ground/GroundFollowers.h"
#include "game/editor/ground/GroundShadows.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/ground/SavedGround.h"
#include "game/editor/ground/SavedPictures.h"
#include "game/world/map/MapFolder.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

using enum GroundSheet::Half;

constexpr GroundSheet::Half Halves[] = {Left, Right};
/// Of what a newcomer gets: two pictures of each half, the land's other sizes, and the touches since then.
constexpr int Parts = 6;

const MapRecords::WorldTerrain& Record() {
    return MapDraft::instance->Map().terrain;
}

}  // namespace

void GroundDraft::Describe(ClassOf<GroundDraft>& it) {
    it.Field("table", &GroundDraft::table);
    // Whoever edits this map may shape its land. The master tames each touch, and drops what is too much.
    it.Remote("AskForTouch", &GroundDraft::AskForTouch, From::Anyone);
    it.Remote("AskForGround", &GroundDraft::AskForGround, From::Anyone);
    it.Remote("TakeTouch", &GroundDraft::TakeTouch, From::Master);
    it.Remote("TakePiece", &GroundDraft::TakePiece, From::Master);
    it.Remote("TakeGround", &GroundDraft::TakeGround, From::Master);
}

void GroundDraft::OnFirstFrame() {
    // Strokes from before this component count as having come. Otherwise `IsKnown` would take all
    // of them for strokes still on their way.
    newestThatCame = editorMemory->strokes;
    MapDraft& draft = *MapDraft::instance;
    draft.Opened.Add(*this, &GroundDraft::Open);
    draft.Changed.Add(*this, &GroundDraft::FollowRecord);
    if (!network->Room().IsMaster())
        Call(To::Master, &GroundDraft::AskForGround);
}

void GroundDraft::OnFrame() {
    constexpr double Pause = 1;
    // Before the touches, since a gift opens the ground that they are brought into.
    if (unpacking && unpacking->IsDone())
        OpenGift();
    BringTouches();
    // At most once a second of real time, so that a long stroke doesn't change the record with
    // each touch.
    if (const Clock& clock = Game::Current()->clock; isRecordOld && clock.HasReachedReal(nextNote)) {
        nextNote = clock.RealNow() + Pause;
        NoteInRecord();
    }
    ServeNewcomers();
}

// After a match it goes on from there.
void GroundDraft::OnDestroyed() {
    // The history outlasts this component, but the queue doesn't, so what was told is worked in
    // now, with waiting if need be. There is nothing left to show it on.
    while (isOpen && coming.BringNow(History()))
        ;
}

// ---- Opening

void GroundDraft::Open() {
    // What still waits belongs to the ground so far, and has to be in it before another may take
    // its place.
    EndStroke();
    CatchUp();
    if (network->Room().IsMaster()) {
        ReadFiles();
        isOpen = true;
    } else if (!isOpen && !MapDraft::instance->GoesOn()) {
        History() = GroundHistory();
    }
    Show();
}

void GroundDraft::ReadFiles() {
    MapDraft& draft = *MapDraft::instance;
    GroundSheet sheet = ReadGround(draft.Map());
    // Three cases: a ground that isn't kept is read anew and has no news; a kept one that equals
    // the files stays as it is, along with its news; a kept one that differs from them stays, too,
    // but counts as changed in all its parts, so that it gets saved.
    const bool isKept = draft.GoesOn() && Sheet().Size() == sheet.Size();
    // Somebody may have gone on while all were on their way to the match.
    const bool isNewer = isKept && !Sheet().IsLike(sheet);
    isRecordOld = isNewer;
    if (!isKept || isNewer)
        News() = {isNewer, isNewer, isNewer};
    if (isNewer)
        draft.NoteChange();
    if (isKept)
        return;
    // Has to come before the sheet is moved into the history.
    ReadOtherSizes(sheet, draft.Map().UID);
    History() = GroundHistory(std::move(sheet));
}

void GroundDraft::FollowRecord(const std::string& part) {
    // Only the master turns a new size in the record into a touch, or the land would be resized
    // once per player. It goes out as stroke 0 and not by way of `Touch`, so no deed is noted for
    // it here.
    if (part == "terrain/size" && network->Room().IsMaster()) {
        const GroundDab dab{.kind = GroundDab::Kind::Resize, .number = SizeOfLand(Record())};
        MapDraft::instance->ChargeCaller(History().SecondsFor({.dab = dab}));
        Ask(0, dab);
    }
    if (part == "environment/biome")
        Show();
}

void GroundDraft::Show() {
    MapRecords::WorldTerrain land = Record();
    // The record can be ahead of the ground while a resize is worked out, so the size comes from
    // the sheet. `ShowNews` compares with `shownSize` to see whether all must be built again.
    land.size = shownSize = SizeNow();
    table->Show(land, MapDraft::instance->Map().environment.biome);
    ShowOn(*table->left, *table->right);
    ShowSides();
    Changed.Raise();
}

// Builds a wall around the land, from a foot at -3 up to the edge of the ground. It follows the
// four sides in steps of one cell, so a side of length 2 gets twice as many steps as one of length
// 1.
void GroundDraft::ShowSides() {
    if (!table->sides)
        return;
    // In metres of the played world.
    constexpr float Foot = -3;
    // With the right half hidden the land is one square, and the wall closes at 1 already.
    const float south = table->right->object.IsActive() ? 2 : 1;
    const Vector2 corners[] = {{0, 0}, {1, 0}, {1, south}, {0, south}, {0, 0}};
    Mesh& mesh = table->sides->Edit();
    mesh = {};
    for (int side = 0; side < 4; ++side) {
        const Vector2 from = corners[side], way = corners[side + 1] - from;
        const int steps = int(std::lround(way.Length() * GroundSheet::Cells));
        for (int step = 0; step <= steps; ++step) {
            const Vector3 top = ToWorld(from + way * (float(step) / float(steps)));
            const auto foot = std::uint32_t(mesh.positions.size());
            mesh.positions.insert(mesh.positions.end(), {{top.x, Foot, top.z}, top});
            // Each step adds a foot and a top, and joins them to the next pair: the first makes
            // the triangles 0, 1, 2 and 2, 1, 3. The last step of a side has no next pair, and the
            // next side starts with its own.
            if (step < steps)
                mesh.corners.insert(mesh.corners.end(),
                                    {foot, foot + 1, foot + 2, foot + 2, foot + 1, foot + 3});
        }
    }
    mesh.texturePlaces.resize(mesh.positions.size());
}

void GroundDraft::ShowOn(TerrainGenerator& left, TerrainGenerator& right) const {
    ShowHeights(left, right);
    ShowWeights(left, right);
}

void GroundDraft::ShowHeights(TerrainGenerator& left, TerrainGenerator& right) const {
    for (const GroundSheet::Half half : Halves) {
        TerrainGenerator& terrain = half == Left ? left : right;
        terrain.hasFineHeights = true;
        terrain.holesIndex = Sheet().Holes(half);
        terrain.SetNoiseMap(std::make_shared<LiveTexture>(Sheet().Heights(half)));
    }
}

void GroundDraft::ShowWeights(TerrainGenerator& left, TerrainGenerator& right) const {
    for (const GroundSheet::Half half : Halves)
        (half == Left ? left : right).SetSplatMap(std::make_shared<LiveTexture>(Sheet().Weights(half)));
}

int GroundDraft::SizeNow() const {
    // Before the ground is there, the record is all there is to go by.
    return isOpen ? Sheet().Size() : SizeOfLand(Record());
}

Vector2 GroundDraft::Limits() const {
    return MapRecords::WorldTerrain{.size = SizeNow()}.Limits();
}

bool GroundDraft::IsChangingSize() const {
    // True from the moment the record has its new size until the touch that brings the land there
    // is worked in.
    return SizeNow() != SizeOfLand(Record());
}

float GroundDraft::Width() const {
    return 2 * Limits().x;
}

float GroundDraft::Highest() const {
    return table->left->size * float(table->left->amplitude);
}

Vector2 GroundDraft::ToSheet(Vector3 place) const {
    const Vector2 limits = Limits();
    // Both are divided by the width of one half, as the sheet counts up to 2 southwards. With
    // limits of 50 and 100, the place (50, 100) becomes (0, 0), the middle (0.5, 1), and (-50,
    // -100) becomes (1, 2).
    return Vector2{limits.x - place.x, limits.y - place.z} / Width();
}

Vector3 GroundDraft::ToWorld(Vector2 place) const {
    const Vector2 limits = Limits();
    return {limits.x - place.x * Width(), Sheet().HeightAt(place) * Highest(), limits.y - place.y * Width()};
}

// Walks along the ray until a point lies on or under the ground, and returns that point's place on
// the sheet. That makes 1000 points, the last at 499.5. A start under the ground counts at once.
std::optional<Vector2> GroundDraft::SurfaceAlong(Vector3 from, Vector3 direction) const {
    // In metres of the played world, so short that no ridge is stepped over.
    constexpr float Step = 0.5f, Farthest = 500;
    const Vector3 start = table->transform.PointToLocal(from);
    // Normalized only after it was brought into the table's space, so that a step is half a metre
    // of the map whatever the table's scale.
    const Vector3 step = table->transform.VectorToLocal(direction).Normalized() * Step;
    const Vector2 limits = Limits();
    // Points beside the land are passed over and don't end the walk, as the ray may still come in
    // over the edge.
    for (int count = 0; count < int(Farthest / Step); ++count)
        if (const Vector3 place = start + step * float(count);
            std::abs(place.x) <= limits.x && std::abs(place.z) <= limits.y &&
            place.y <= Sheet().HeightAt(ToSheet(place)) * Highest())
            return ToSheet(place);
    return {};
}

// ---- Touching

void GroundDraft::Touch(const GroundDab& dab) {
    if (MapDraft::instance->Map().environment.biome == "Space")
        return;
    // The first touch of a stroke takes a new number and notes one deed; those after it share
    // both, so a whole stroke is taken back at once.
    if (!std::exchange(isInStroke, true))
        NoteStroke(++editorMemory->strokes);
    Ask(editorMemory->strokes, dab);
}

void GroundDraft::NoteStroke(int stroke) {
    // The deed holds only the number and goes through `instance`, so that it doesn't depend on the
    // component that noted it.
    Deeds::instance->Note({.isThere = [=] { return instance->IsKnown(stroke); },
                           .takeBack =
                               [=] {
                                   instance->TakeBack(stroke);
                                   return true;
                               }});
}

bool GroundDraft::IsKnown(int stroke) const {
    const int me = network->Room().Me().number;
    // A stroke newer than the last one that came is still on its way and counts as known. With 4
    // as the newest, 5 is known, but 3 only if the history has it, done or undone.
    return stroke > newestThatCame || History().Has(me, stroke) || History().HasUndone(me, stroke);
}

void GroundDraft::TakeBack(int stroke) {
    EndStroke();
    Ask(stroke, {.kind = GroundDab::Kind::TakeBack});
    // Taking back notes a deed that does it again, and that one notes the stroke anew, so the two
    // can go on in turn.
    Deeds::instance->Note({.isThere = [=] { return instance->IsKnown(stroke); },
                           .takeBack =
                               [=] {
                                   instance->DoAgain(stroke);
                                   return true;
                               }});
}

void GroundDraft::DoAgain(int stroke) {
    EndStroke();
    Ask(stroke, {.kind = GroundDab::Kind::DoAgain});
    NoteStroke(stroke);
}

void GroundDraft::Ask(int stroke, const GroundDab& dab) {
    MapCopies::NoteWork();
    // One's own touches take this way, too, and are not applied here: the order in which the
    // master tells them is the order for all.
    Call(To::Master, &GroundDraft::AskForTouch, stroke, dab.kind, dab.place, dab.radius, dab.force,
         dab.height, dab.number);
}

void GroundDraft::AskForTouch(int stroke, GroundDab::Kind kind, Vector2 place, float radius, float force,
                              float height, int number) {
    // More than any brush does.
    constexpr double PerSecond = 100, Reserve = 3;
    const int player = network->Caller().player;
    const double now = Game::Current()->clock.RealNow();
    const bool isMine = player == network->Room().Me().number;
    GroundDab dab{kind, place, radius, force, height, number};
    // The size belongs to the record.
    const bool isStrange = kind == GroundDab::Kind::Resize && !isMine;
    // The tests stand in this order so that only a touch that would pass otherwise uses up the
    // sender's allowance. The master's own touches cost none.
    if (!isOpen || !dab.Tame() || isStrange ||
        !(isMine || allowances.try_emplace(player, PerSecond, Reserve, now).first->second.Spend(1, now)))
        return;
    const auto tellAll = [=, this] {
        // The tamed numbers are sent, not those that came. The count lets newcomers tell which
        // touches their gift has already.
        Call(To::All, &GroundDraft::TakeTouch, touches + 1, player, stroke, dab.kind, dab.place, dab.radius,
             dab.force, dab.height, dab.number);
    };
    // That takes longer: what came after a stroke has to be done again, too.
    if (kind == GroundDab::Kind::TakeBack || kind == GroundDab::Kind::DoAgain)
        MapDraft::instance->DoForCaller([=, this] {
            // The stroke may still wait in the queue, where the history doesn't know it yet. If it
            // is in neither, there is nothing to take back or do again, and nobody is told.
            if (!coming.HasAnyOf(player, stroke) &&
                !(kind == GroundDab::Kind::TakeBack ? History().Has(player, stroke)
                                                    : History().HasUndone(player, stroke)))
                return;
            MapDraft::instance->ChargeCaller(History().SecondsFor({player, stroke, dab}));
            tellAll();
        });
    else
        tellAll();
}

void GroundDraft::TakeTouch(int count, int player, int stroke, GroundDab::Kind kind, Vector2 place,
                            float radius, float force, float height, int number) {
    GroundTouch touch{player, stroke, {kind, place, radius, force, height, number}};
    if (!touch.dab.Tame())
        return;
    // Also while the ground isn't open: the touch then waits in the queue, and `TakeGround` sorts
    // out which ones the gift has.
    touches = count;
    coming.Add(touch);
    BringTouches();
}

void GroundDraft::BringTouches() {
    // Many may have waited for one that took long.
    const WorkShare share(std::chrono::milliseconds(4));
    // Ends when the four milliseconds are used, the queue is empty, or its first touch is still
    // being worked out. The rest waits for the next frame.
    while (isOpen && !share.IsUsed())
        if (const std::optional<GroundTouch> touch = coming.Bring(History()))
            Note(*touch);
        else
            break;
    ShowNews();
}

void GroundDraft::CatchUp() {
    // Unlike `BringTouches` this waits for slow touches, and returns with an empty queue if the
    // ground is open.
    while (isOpen && coming.Count() > 0)
        Note(*coming.BringNow(History()));
    ShowNews();
}

void GroundDraft::Note(const GroundTouch& touch) {
    using enum GroundDab::Kind;
    const GroundDab::Kind kind = touch.dab.kind;
    if (touch.player == network->Room().Me().number)
        newestThatCame = std::max(newestThatCame, touch.stroke);
    // Only the master writes to the record; a guest's news stay until it has to save by itself.
    isRecordOld = network->Room().IsMaster();
    MapDraft::instance->NoteChange();
    // The touches of a whole stroke have set these when they came, even if that was before a match.
    const bool isWholeStroke = kind == TakeBack || kind == DoAgain;
    // `News()` is about what must be saved, the two flags below about what must be shown. They
    // differ for `Cut`: it is saved as holes, but shown with the heights, since `ShowHeights`
    // hands over both.
    if (kind == Paint)
        News().weights = true;
    else if (kind == Resize)
        News() = {true, true, true};
    else if (!isWholeStroke)
        (kind == Cut || kind == MendAll ? News().holes : News().heights) = true;
    // A stroke taken back or done again may have been of any kind, so both are shown anew.
    hasNewWeights = hasNewWeights || kind == Paint || kind == Resize || isWholeStroke;
    hasNewHeights = hasNewHeights || kind != Paint;
}

void GroundDraft::ShowNews() {
    // However many touches came in since, the table is built once. After another size all of it
    // has to be, not just the pictures.
    const bool areHeightsNew = std::exchange(hasNewHeights, false),
               areWeightsNew = std::exchange(hasNewWeights, false);
    if (!areHeightsNew && !areWeightsNew)
        return;
    if (shownSize != SizeNow())
        return Show();
    if (areWeightsNew)
        ShowWeights(*table->left, *table->right);
    if (areHeightsNew) {
        ShowHeights(*table->left, *table->right);
        ShowSides();
    }
    Changed.Raise();
}

// ---- Newcomers

void GroundDraft::AskForGround() {
    // A player gets the ground once. The number of touches told so far is kept, as the newcomer
    // may not have heard of those.
    if (const int player = network->Caller().player; guests.insert(player).second)
        waiting.push_back({player, touches});
}

void GroundDraft::ServeNewcomers() {
    // Waits until the ground has what was told before the asking. If 10 were told and 3 still
    // wait, it has 7, and the gift is made once it has 10; the newcomer hears the later ones like
    // everyone.
    if (!gift && !waiting.empty() && isOpen && touches - coming.Count() >= waiting.front().touches) {
        gift = GiftFor(waiting.front().player);
        waiting.pop_front();
    }
    // Whoever has left would otherwise hold up the line for the next one.
    if (gift && !network->Room().FindPlayer(gift->player))
        gift.reset();
    if (!gift || (gift->packing && !gift->packing->IsDone()))
        return;
    if (gift->packing)
        gift->pieces = InPieces(std::exchange(gift->packing, std::nullopt)->Take());
    const Receivers newcomer = Receivers::Player(gift->player);
    // Sends as much as the shared line lets through, and goes on in a later frame with what is
    // left.
    for (; !gift->pieces.empty() && IsNewcomersLineFree(); gift->pieces.pop_front()) {
        const Gift::Piece& piece = gift->pieces.front();
        UseNewcomersLine(piece.bytes.size());
        Call(newcomer, &GroundDraft::TakePiece, piece.part, piece.bytes);
    }
    if (!gift->pieces.empty())
        return;
    // Comes after the last piece, since it makes the newcomer put them together.
    Call(newcomer, &GroundDraft::TakeGround, gift->touches, gift->size, gift->holesLeft, gift->holesRight);
    gift.reset();
}

std::deque<GroundDraft::Gift::Piece> GroundDraft::InPieces(const std::vector<std::string>& parts) {
    constexpr std::size_t LongestPiece = 60'000;
    std::deque<Gift::Piece> pieces;
    // A part of 150,000 bytes becomes pieces of 60,000, 60,000 and 30,000, in the order in which
    // `TakePiece` joins them again.
    for (int part = 0; part < std::ssize(parts); ++part)
        for (std::size_t at = 0; at < parts[std::size_t(part)].size(); at += LongestPiece)
            pieces.push_back({part, parts[std::size_t(part)].substr(at, LongestPiece)});
    return pieces;
}

GroundDraft::Gift GroundDraft::GiftFor(int player) const {
    // The oldest sheet and the touches since, not the present one, so that the newcomer's history
    // can take back the same strokes.
    const GroundSheet& oldest = History().Oldest();
    return {player,
            touches - coming.Count(),
            oldest.Size(),
            oldest.Holes(Left),
            oldest.Holes(Right),
            SideTask<std::vector<std::string>>([oldest, later = History().Touches()] {
                std::vector<std::string> parts;
                for (const GroundSheet::Half half : Halves) {
                    parts.push_back(oldest.Heights(half).ToPng());
                    parts.push_back(oldest.Weights(half).ToPng());
                }
                parts.push_back(oldest.OtherSizes());
                parts.push_back(later);
                return parts;
            })};
}

void GroundDraft::TakePiece(int part, const std::string& bytes) {
    if (isOpen || part < 0 || part >= Parts)
        return;
    pieces.resize(Parts);
    // Pieces carry no place of their own, so those of one part must come in order.
    pieces[std::size_t(part)] += bytes;
}

void GroundDraft::TakeGround(int touchesSoFar, int size, const std::vector<int>& holesLeft,
                             const std::vector<int>& holesRight) {
    if (isOpen || pieces.size() != Parts)
        return;
    // The others were told since.
    coming.DropFirst(coming.Count() - (touches - touchesSoFar));
    unpacking.emplace([=, parts = std::exchange(pieces, {})] {
        GroundSheet sheet(std::clamp(size, 1, 5));
        for (const GroundSheet::Half half : Halves) {
            const auto picture = [&](int kind) {
                // This has to match the order in `GiftFor`: heights and weights of the left half
                // are 0 and 1, those of the right 2 and 3. The other sizes are 4, and the touches
                // come last.
                return Image::DecodeAtMost(parts[std::size_t(half * 2 + kind)], "The ground of the room",
                                           GroundSheet::Across);
            };
            sheet.SetHeights(half, picture(0), true);
            sheet.SetWeights(half, picture(1));
        }
        sheet.SetHoles(Left, holesLeft);
        sheet.SetHoles(Right, holesRight);
        sheet.SetOtherSizes(parts[4]);
        GroundHistory history(std::move(sheet));
        history.AddTouches(parts.back());
        return history;
    });
}

void GroundDraft::OpenGift() {
    History() = std::exchange(unpacking, std::nullopt)->Take();
    // Should this player go on alone, its files may be older than that.
    News() = {true, true, true};
    isOpen = true;
    // If the map isn't open yet, `Open` shows the ground later, and leaves it alone because
    // `isOpen` is set.
    if (MapDraft::instance->IsOpen())
        Show();
}

// ---- Saving

// Guests know from there how files are called that they may have to write when the master is gone.
void GroundDraft::NoteInRecord() {
    if (!std::exchange(isRecordOld, false))
        return;
    MapDraft& draft = *MapDraft::instance;
    // A name is only given for pictures that have changed; the others keep the files that they
    // have.
    for (const char* part : {"terrain/heightMapFileNameL", "terrain/heightMapFileNameR"})
        if (News().heights)
            SavedPictures::NameFile(part);
    for (const char* part : {"terrain/splatMapFileNameL", "terrain/splatMapFileNameR"})
        if (News().weights)
            SavedPictures::NameFile(part);
    if (News().heights && !Record().hasFineHeights)
        draft.Change("terrain/hasFineHeights", true);
    if (News().holes) {
        draft.Change("terrain/holesIndexL", Sheet().Holes(Left));
        draft.Change("terrain/holesIndexR", Sheet().Holes(Right));
    }
}

// Gathers here what is to be saved, and leaves the packing to the function that it returns. The
// queue is emptied first so that no told touch is missing, and the record is noted next, so that
// it names the files before pictures are added for them.
std::function<std::map<std::string, std::string>()> GroundDraft::Files() {
    CatchUp();
    NoteInRecord();
    SavedPictures pictures;
    if (News().heights) {
        pictures.Add("terrain/heightMapFileNameL", Sheet().Heights(Left));
        pictures.Add("terrain/heightMapFileNameR", Sheet().Heights(Right));
    }
    if (News().weights) {
        pictures.Add("terrain/splatMapFileNameL", Sheet().Weights(Left));
        pictures.Add("terrain/splatMapFileNameR", Sheet().Weights(Right));
    }
    if (GroundShadows::instance)
        GroundShadows::instance->AddPictures(pictures);
    if (MapPhotos::instance)
        MapPhotos::instance->AddPictures(pictures);
    std::map<std::string, std::string> others;
    if (const Ref<GroundFollowers> followers = object.Get<GroundFollowers>())
        followers->AddFile(others);
    std::shared_ptr<const GroundSheet> sheet;
    // A copy, so that touches which come before the function runs don't change what it saves.
    // Without other sizes none is made, and no file for them either.
    if (Sheet().HasOtherSizes())
        sheet = std::make_shared<const GroundSheet>(Sheet());
    return [pictures = std::move(pictures), others = std::move(others), sheet] {
        std::map<std::string, std::string> files = pictures.Encode();
        // This doesn't replace a picture of the same name, while the file of the other sizes below
        // is set in any case.
        files.insert(others.begin(), others.end());
        if (sheet)
            files[OtherSizes::Ground] = sheet->OtherSizes();
        return files;
    };
}
