/*
 * Finds, decodes and keeps the thumbnails of listed maps. Find answers at once from the table and
 * queues what is new there; up to four routines work through the queue, and each runs Get for one
 * picture after another. Get looks on this device first, then asks the web service, decodes beside
 * the game and raises Arrived when the picture is in the table. An entry without an image means
 * that it is under way or that there is none, so it isn't queued twice.
 */
#include "game/online/maps/MapPictures.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <iterator>
#include <vector>

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/time/SideTask.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapSearch.h"

namespace {

constexpr int MostAtOnce = 4;
/// On their panels.
constexpr int WidthOfTile = 540, WidthOfChosen = 820;
/// As many as the tiles of a tab, at 0.7 MB each.
constexpr std::size_t MostKept = 100;
/// Of a map that was listed, but isn't here.
constexpr const char* CachedName = "thumbnail.jpg";
/// Of all those on this device.
constexpr std::uintmax_t MostBytesOnDisk = 64 << 20;

/// Of the pictures that lie alone in their folders.
void DropOldest(const std::string& data) {
    namespace disk = std::filesystem;
    struct Kept {
        disk::file_time_type time;
        disk::path file;
        std::uintmax_t bytes;
    };
    std::vector<Kept> all;
    // What another copy of the game deletes just now is gone, too.
    std::error_code error;
    for (const disk::directory_entry& folder : disk::directory_iterator(data, error)) {
        const disk::path file = folder.path() / CachedName;
        // The thumbnail has to be the single entry of its folder. A folder that holds anything
        // else, such as a record, isn't counted and isn't touched.
        if (!disk::is_regular_file(file, error) ||
            std::distance(disk::directory_iterator(folder.path(), error), disk::directory_iterator()) != 1)
            continue;
        const std::uintmax_t bytes = disk::file_size(file, error);
        if (!error)
            all.push_back({disk::last_write_time(file, error), file, bytes});
    }
    // The newest come first and are added up until the limit is passed; from there on each one
    // goes. With 30, 30 and 10 MB the sums are 30, 60 and 70, so the third is deleted.
    std::ranges::sort(all, std::greater(), &Kept::time);
    std::uintmax_t sum = 0;
    for (const Kept& one : all)
        if ((sum += one.bytes) > MostBytesOnDisk) {
            disk::remove(one.file, error);
            // The file has to go first, because only an empty folder can be removed this way.
            disk::remove(one.file.parent_path(), error);
        }
}

std::optional<std::string> ReadThumbnail(const std::string& uid,
                                         const std::optional<MapRecords::World>& map) {
    try {
        return ReadMapFile(uid, map ? map->terrain.thumbnailFileName : CachedName, MapLimits::PictureBytes);
    } catch (const MapRefused&) {
        // A refused file counts as absent, so Get goes on to ask the web service.
        return std::nullopt;
    }
}

std::shared_ptr<const Image> DecodeThumbnail(const std::string& bytes, int widest) {
    try {
        Image image = Image::DecodeAtMost(bytes, "A thumbnail", MapLimits::PictureSide);
        // Pictures are only ever made smaller. For a tile, 1080 by 720 becomes 540 by 720 * 540 /
        // 1080 = 360, and a very flat one keeps a height of at least 1.
        const int width = std::min(image.Width(), widest);
        return std::make_shared<Image>(
            width == image.Width()
                ? std::move(image)
                : image.Scaled(width, std::max(image.Height() * width / image.Width(), 1)));
    } catch (const std::exception&) {
        return nullptr;
    }
}

}  // namespace

std::shared_ptr<const Image> MapPictures::Find(const std::string& uid, Size size) {
    // Nothing comes while it is hidden, so whoever shows it has to ask again.
    if (!object.IsActive() && !pictures.contains({uid, size}))
        return nullptr;
    const auto [known, isNew] = pictures.try_emplace({uid, size});
    // Each question gets a higher number than the one before, also for a picture that is still on
    // its way. MakeRoom goes by these numbers.
    known->second.lastAsked = ++questions;
    if (!isNew)
        return known->second.image;
    wanted.push_back(known->first);
    // A routine that is already running takes the new key from the queue when its turn comes.
    if (workers < MostAtOnce) {
        ++workers;
        Start(Work());
    }
    return nullptr;
}

std::shared_ptr<const Image> MapPictures::FindLargest(const std::string& uid) {
    const std::shared_ptr<const Image> small = Find(uid);
    const std::shared_ptr<const Image> large = small ? Find(uid, Size::Large) : nullptr;
    return large ? large : small;
}

void MapPictures::Forget() {
    // Their entries have to go with them. If they stayed, Find would take them for known and never
    // queue them again.
    for (const Key& key : wanted)
        pictures.erase(key);
    wanted.clear();
}

void MapPictures::OnDisabled() {
    // What was on its way has ended, and is asked for again.
    workers = 0;
    wanted.clear();
    std::erase_if(pictures, [](const auto& picture) { return !picture.second.image; });
}

Routine MapPictures::Work() {
    while (!wanted.empty()) {
        // A copy, because the next line destroys the one in the queue.
        const Key key = wanted.front();
        wanted.pop_front();
        co_await Get(key);
    }
    // Only the last routine to end gets as far as the flag and resets it. The others leave it set,
    // so the disk is tidied once after a whole batch.
    if (--workers > 0 || !std::exchange(hasKeptMore, false))
        co_return;
    const auto tidying = std::make_shared<SideTask<bool>>(
        [data = Game::Current()->files.PathOf("")] { return DropOldest(data), true; });
    co_await Until([=] { return tidying->IsDone(); });
}

void MapPictures::MakeRoom() {
    const auto isHere = [](const auto& picture) { return bool(picture.second.image); };
    if (std::size_t(std::ranges::count_if(pictures, isHere)) < MostKept)
        return;
    // Entries without an image get a number above all that were given out, so the minimum is
    // always a picture that is here.
    pictures.erase(std::ranges::min_element(pictures, {}, [&](const auto& picture) {
        return isHere(picture) ? picture.second.lastAsked : questions + 1;
    }));
}

// The key is taken by value, since the routine outlives the call and uses it after each wait.
Routine MapPictures::Get(Key key) {
    const auto& [uid, size] = key;
    const auto search = std::make_shared<SideTask<std::optional<MapRecords::World>>>(SearchForMap(uid));
    co_await Until([=] { return search->IsDone(); });
    const std::optional<MapRecords::World> map = search->Take();
    std::optional<std::string> bytes = ReadThumbnail(uid, map);
    const bool isHere = bytes.has_value();
    if (!isHere && IsMapId(uid) && !WebApi::instance->Host().empty()) {
        const WebCall call =
            WebApi::instance->Send({.path = ServicePaths::Maps,
                                    .query = {{"t", "loadimage"}, {"mapid", uid}, {"image", "thumbnail"}},
                                    .longestAnswer = MapLimits::SmallPictureBytes});
        co_await call;
        const auto fetched = FetchedText(call.Reply());
        // Of the answer that came there was too much.
        const bool isTooLarge = !fetched && call.Reply().status / 100 == 2;
        if (fetched)
            bytes = *fetched;
        else if (fetched.Problem().status != ServiceProblem::Unknown && !isTooLarge)
            // It may have one, so whoever shows it next asks again.
            pictures.erase(key);
    }
    // The entry stays without an image here, unless it was erased above, so a map without a
    // picture isn't asked for again while the entry lasts.
    if (!bytes)
        co_return;
    const auto decoding = std::make_shared<SideTask<std::shared_ptr<const Image>>>(
        [bytes = *bytes, widest = size == Size::Small ? WidthOfTile : WidthOfChosen] {
            return DecodeThumbnail(bytes, widest);
        });
    co_await Until([=] { return decoding->IsDone(); });
    const std::shared_ptr<const Image> picture = decoding->Take();
    if (!picture)
        co_return;
    // Room is made before the new one is put in, so at most MostKept entries have an image.
    MakeRoom();
    pictures[key] = {picture, ++questions};
    try {
        // Written as it came, not scaled, so the large size can later be made from the same file.
        // A map that is on this device gets no such copy.
        if (!isHere && !map) {
            Game::Current()->files.Write(*MapFile(uid, CachedName), *bytes);
            hasKeptMore = true;
        }
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
    // Raised after the table is filled, so a listener that calls Find gets the image. A failed
    // write doesn't prevent it.
    Arrived.Raise(uid);
}
