#include "game/editor/ground/GroundDraft.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/time/Clock.h"
#include "game/editor/MapCopies.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/ground/GroundShadows.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/ground/SavedPictures.h"
#include "game/world/map/MapFolder.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

using enum GroundSheet::Half;

constexpr GroundSheet::Half Halves[] = {Left, Right};

/// Null when it isn't there or is damaged; then the land is flat, and the file stays until somebody shapes
/// it.
std::shared_ptr<const Image> ReadGround(const std::string& name) {
    try {
        return ReadMapPicture(MapDraft::instance->Map().UID, name);
    } catch (const MapRefused&) {
        return nullptr;
    }
}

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
    MapDraft& draft = *MapDraft::instance;
    draft.Opened.Add(*this, &GroundDraft::Open);
    draft.Changed.Add(*this, &GroundDraft::FollowRecord);
    if (!network->Room().IsMaster())
        Call(To::Master, &GroundDraft::AskForGround);
}

void GroundDraft::OnFrame() {
    constexpr double Pause = 1;
    if (const Clock& clock = Game::Current()->clock; isRecordOld && clock.HasReachedReal(nextNote)) {
        nextNote = clock.RealNow() + Pause;
        NoteInRecord();
    }
    SendGifts();
}

void GroundDraft::SendGifts() {
    constexpr std::size_t LongestPiece = 60'000;
    while (!gifts.empty() && gifts.front().pictures.IsDone()) {
        Gift gift = std::move(gifts.front());
        gifts.erase(gifts.begin());
        const std::vector<std::string> pictures = gift.pictures.Take();
        if (!network->Room().FindPlayer(gift.player))
            continue;
        const Receivers newcomer = Receivers::Player(gift.player);
        for (int picture = 0; picture < std::ssize(pictures); ++picture)
            for (const std::string& all = pictures[std::size_t(picture)];
                 const std::size_t start :
                 std::views::iota(std::size_t(0), (all.size() + LongestPiece - 1) / LongestPiece))
                Call(newcomer, &GroundDraft::TakePiece, picture,
                     all.substr(start * LongestPiece, LongestPiece));
        Call(newcomer, &GroundDraft::TakeGround, gift.touches, gift.holesLeft, gift.holesRight);
    }
}

// ---- Opening

void GroundDraft::Open() {
    width = Width();
    if (network->Room().IsMaster()) {
        sheet = {};
        const MapRecords::WorldTerrain& record = Record();
        for (const GroundSheet::Half half : Halves) {
            const bool isLeft = half == Left;
            if (const auto picture =
                    ReadGround(isLeft ? record.heightMapFileNameL : record.heightMapFileNameR))
                sheet.SetHeights(half, *picture, record.hasFineHeights);
            if (const auto picture = ReadGround(isLeft ? record.splatMapFileNameL : record.splatMapFileNameR))
                sheet.SetWeights(half, *picture);
            sheet.SetHoles(half, isLeft ? record.holesIndexL : record.holesIndexR);
        }
        hasNewHeights = hasNewWeights = hasNewHoles = false;
        isOpen = true;
        for (const int player : std::exchange(waiting, {}))
            Give(player);
    }
    Show();
}

void GroundDraft::KeepHeights() {
    const float before = std::exchange(width, Width());
    if (!network->Room().IsMaster())
        return;
    for (float wide = before; wide < width; wide *= 2)
        Touch({.kind = GroundDab::Kind::Halve});
    for (float wide = before; wide > width; wide /= 2)
        Touch({.kind = GroundDab::Kind::Double});
}

void GroundDraft::FollowRecord(const std::string& part) {
    if (part == "terrain/size")
        KeepHeights();
    if (part == "terrain/size" || part == "environment/biome")
        Show();
}

void GroundDraft::Show() {
    table->Show(MapDraft::instance->Map());
    ShowOn(*table->left, *table->right);
    ShowSides();
    Changed.Raise();
}

void GroundDraft::ShowSides() {
    if (!table->sides)
        return;
    // In metres of the played world.
    constexpr float Foot = -3;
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
        terrain.holesIndex = sheet.Holes(half);
        terrain.SetNoiseMap(std::make_shared<LiveTexture>(sheet.Heights(half)));
    }
}

void GroundDraft::ShowWeights(TerrainGenerator& left, TerrainGenerator& right) const {
    for (const GroundSheet::Half half : Halves)
        (half == Left ? left : right).SetSplatMap(std::make_shared<LiveTexture>(sheet.Weights(half)));
}

float GroundDraft::Width() const {
    return 2 * Record().Limits().x;
}

float GroundDraft::Highest() const {
    return table->left->size * float(table->left->amplitude);
}

Vector2 GroundDraft::ToSheet(Vector3 place) const {
    const Vector2 limits = Record().Limits();
    return Vector2{limits.x - place.x, limits.y - place.z} / Width();
}

Vector3 GroundDraft::ToWorld(Vector2 place) const {
    const Vector2 limits = Record().Limits();
    return {limits.x - place.x * Width(), sheet.HeightAt(place) * Highest(), limits.y - place.y * Width()};
}

std::optional<Vector2> GroundDraft::SurfaceAlong(Vector3 from, Vector3 direction) const {
    // In metres of the played world, so short that no ridge is stepped over.
    constexpr float Step = 0.5f, Farthest = 500;
    const Vector3 start = table->transform.PointToLocal(from);
    const Vector3 step = table->transform.VectorToLocal(direction).Normalized() * Step;
    const Vector2 limits = Record().Limits();
    for (int count = 0; count < int(Farthest / Step); ++count)
        if (const Vector3 place = start + step * float(count);
            std::abs(place.x) <= limits.x && std::abs(place.z) <= limits.y &&
            place.y <= sheet.HeightAt(ToSheet(place)) * Highest())
            return ToSheet(place);
    return {};
}

// ---- Touching

void GroundDraft::Touch(const GroundDab& dab) {
    if (MapDraft::instance->Map().environment.biome == "Space")
        return;
    MapCopies::NoteWork();
    Call(To::Master, &GroundDraft::AskForTouch, dab.kind, dab.place, dab.radius, dab.force, dab.height,
         dab.number);
}

void GroundDraft::AskForTouch(GroundDab::Kind kind, Vector2 place, float radius, float force, float height,
                              int number) {
    // More than any brush does.
    constexpr double PerSecond = 100, Reserve = 3;
    const int player = network->Caller().player;
    const double now = Game::Current()->clock.RealNow();
    const bool isMine = player == network->Room().Me().number;
    GroundDab dab{kind, place, radius, force, height, number};
    if (!isOpen || !dab.Tame() ||
        !(isMine || allowances.try_emplace(player, PerSecond, Reserve, now).first->second.Spend(1, now)))
        return;
    Call(To::All, &GroundDraft::TakeTouch, touches + 1, dab.kind, dab.place, dab.radius, dab.force,
         dab.height, dab.number);
}

void GroundDraft::TakeTouch(int touch, GroundDab::Kind kind, Vector2 place, float radius, float force,
                            float height, int number) {
    GroundDab dab{kind, place, radius, force, height, number};
    if (!dab.Tame())
        return;
    touches = touch;
    if (isOpen)
        Take(dab);
    else
        early.emplace_back(touch, dab);
}

void GroundDraft::Take(const GroundDab& dab) {
    using enum GroundDab::Kind;
    sheet.Apply(dab);
    isRecordOld = network->Room().IsMaster();
    MapDraft::instance->NoteChange();
    if (dab.kind == Paint) {
        hasNewWeights = true;
        ShowWeights(*table->left, *table->right);
    } else {
        (dab.kind == Cut || dab.kind == Mend || dab.kind == MendAll ? hasNewHoles : hasNewHeights) = true;
        ShowHeights(*table->left, *table->right);
        ShowSides();
    }
    Changed.Raise();
}

// ---- Newcomers

void GroundDraft::AskForGround() {
    const int player = network->Caller().player;
    constexpr double PerSecond = 0.1, Reserve = 30;
    const double now = Game::Current()->clock.RealNow();
    if (!askings.try_emplace(player, PerSecond, Reserve, now).first->second.Spend(1, now))
        return;
    if (isOpen)
        Give(player);
    else
        waiting.push_back(player);
}

void GroundDraft::Give(int player) {
    gifts.push_back({player, touches, sheet.Holes(Left), sheet.Holes(Right),
                     SideTask<std::vector<std::string>>([sheet = sheet] {
                         std::vector<std::string> pictures;
                         for (const GroundSheet::Half half : Halves) {
                             pictures.push_back(sheet.Heights(half).ToPng());
                             pictures.push_back(sheet.Weights(half).ToPng());
                         }
                         return pictures;
                     })});
}

void GroundDraft::TakePiece(int picture, const std::string& bytes) {
    if (isOpen || picture < 0 || picture > 3)
        return;
    pieces.resize(4);
    pieces[std::size_t(picture)] += bytes;
}

void GroundDraft::TakeGround(int touchesSoFar, const std::vector<int>& holesLeft,
                             const std::vector<int>& holesRight) {
    if (isOpen || pieces.size() != 4)
        return;
    for (const GroundSheet::Half half : Halves) {
        const auto picture = [&](int kind) {
            return Image::DecodeAtMost(pieces[std::size_t(half * 2 + kind)], "The ground of the room",
                                       GroundSheet::Across);
        };
        sheet.SetHeights(half, picture(0), true);
        sheet.SetWeights(half, picture(1));
    }
    sheet.SetHoles(Left, holesLeft);
    sheet.SetHoles(Right, holesRight);
    pieces.clear();
    // Should this player go on alone, its files may be older than that.
    hasNewHeights = hasNewWeights = hasNewHoles = true;
    isOpen = true;
    for (const auto& [number, dab] : std::exchange(early, {}))
        if (number > touchesSoFar)
            sheet.Apply(dab);
    if (MapDraft::instance->IsOpen())
        Show();
}

// ---- Saving

// Guests know from there how files are called that they may have to write when the master is gone.
void GroundDraft::NoteInRecord() {
    if (!std::exchange(isRecordOld, false))
        return;
    MapDraft& draft = *MapDraft::instance;
    for (const char* part : {"terrain/heightMapFileNameL", "terrain/heightMapFileNameR"})
        if (hasNewHeights)
            SavedPictures::NameFile(part);
    for (const char* part : {"terrain/splatMapFileNameL", "terrain/splatMapFileNameR"})
        if (hasNewWeights)
            SavedPictures::NameFile(part);
    if (hasNewHeights && !Record().hasFineHeights)
        draft.Change("terrain/hasFineHeights", true);
    if (hasNewHoles) {
        draft.Change("terrain/holesIndexL", sheet.Holes(Left));
        draft.Change("terrain/holesIndexR", sheet.Holes(Right));
    }
}

std::function<std::map<std::string, std::string>()> GroundDraft::Files() {
    NoteInRecord();
    SavedPictures pictures;
    if (hasNewHeights) {
        pictures.Add("terrain/heightMapFileNameL", sheet.Heights(Left));
        pictures.Add("terrain/heightMapFileNameR", sheet.Heights(Right));
    }
    if (hasNewWeights) {
        pictures.Add("terrain/splatMapFileNameL", sheet.Weights(Left));
        pictures.Add("terrain/splatMapFileNameR", sheet.Weights(Right));
    }
    if (GroundShadows::instance)
        GroundShadows::instance->AddPictures(pictures);
    if (MapPhotos::instance)
        MapPhotos::instance->AddPictures(pictures);
    return [pictures] { return pictures.Encode(); };
}
