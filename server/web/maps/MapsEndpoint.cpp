/*
 * Answers the questions about maps: `Reply` checks the name and the id, then passes on by the
 * field `t`. A map is saved in steps: `SaveImage` lets pictures wait under the sender's key,
 * `Save` reads the record, and `Replace` puts both into the database in one transaction. Slow work
 * runs in `question.aside`, during which others are answered, so what the later steps rely on is
 * read again afterwards. Budgets for each address limit the bytes, the first publications and the
 * large pictures to shrink.
 */
#include "server/web/maps/MapsEndpoint.h"

#include <algorithm>
#include <ctime>
#include <utility>

#include "engine/text/Guid.h"
#include "engine/text/NumberText.h"
#include "engine/text/Percent.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "server/web/Hashes.h"
#include "server/web/WebRefusal.h"
#include "server/web/maps/ListPicture.h"
#include "server/web/maps/MapHead.h"

namespace {

// Eight of the largest files make up the 64 MiB that may wait for one address: one for each
// picture that a map can have.
constexpr std::size_t LargestFile = 8 << 20, MostBytesWaiting = 64 << 20;
// Compared with `MapStore::CountOf`, so it covers all names of an installation together.
constexpr int MostMapsOfPlayer = 100;

/// In kilobytes: the smallest file takes a block, and a map its rows in the database.
int CostOf(std::size_t bytes) {
    // 100,000 bytes cost 97 + 16 = 113. Even an empty request costs 16, so many small ones use up
    // a budget as well.
    return static_cast<int>(bytes >> 10) + 16;
}

const Answer Accepted{Answer::Good, "OK"};
const Answer NoRequest{Answer::Malformed, "There is no such request"};

// Looks at the signature alone, without decoding what follows.
bool IsPictureFile(std::string_view bytes) {
    return bytes.starts_with("\x89PNG\r\n\x1A\n") || bytes.starts_with("\xFF\xD8\xFF");
}

// Counts characters, not bytes: 64 times `ä` takes 128 bytes and still fits a title. The signs are
// compared as `unsigned char`, since bytes from 0x80 on could be negative as `char` and pass for
// control signs. An empty text is fine.
bool IsLine(const std::string& text, std::size_t mostSigns) {
    return IsUtf8(text) && CountCharacters(text) <= mostSigns &&
           std::ranges::none_of(text, [](unsigned char sign) { return sign < ' '; });
}

/// What the query says of a map, and its record confirms.
std::optional<MapEntry> ReadEntry(const Question& question, const MapHead& head) {
    // `player` and `address` stay empty here; `Replace` sets them when it is settled who saves.
    MapEntry entry{.id = question["mapid"],
                   .title = question["mapname"],
                   .description = question["mapdesc"],
                   .mode = question["maptype"],
                   .difficulty = question["difficulty"],
                   .modifiers = question["modifiers"],
                   .editorVersion = question["editorversion"],
                   .biome = head["environment.biome"],
                   .hasSeveralDifficulties = question["multidiff"] == "1"};
    const std::optional<int> version = ReadInt(head["version"]), status = ReadInt(question["status"]);
    // The id stands in the request and in the record. If they differed, a map would be stored with
    // the record of another.
    if (head["UID"] != entry.id || !version || !status)
        return std::nullopt;
    entry.version = *version;
    // A status of 7 becomes 2, and -1 becomes 0.
    entry.status = std::clamp<int>(*status, MapEntry::Private, MapEntry::Free);
    return entry;
}

/// Empty when all is well.
std::string FaultIn(const MapEntry& entry) {
    // Descriptions may have several lines; lists show them as one.
    std::string description = entry.description;
    std::ranges::replace_if(
        description, [](char sign) { return sign == '\n' || sign == '\r' || sign == '\t'; }, ' ');
    // A map may lack a title as long as it is private.
    if (!IsLine(entry.title, 64) || (entry.title.empty() && entry.status > MapEntry::Private))
        return "A title has 1 to 64 signs";
    if (!IsLine(description, 1000))
        return "A description has 1,000 signs at most";
    if (!IsLine(entry.modifiers, 2000) || !IsLine(entry.difficulty, 32) || !IsLine(entry.editorVersion, 32))
        return "What stands beside the record is too long";
    return MapLists::IsMode(entry.mode) ? "" : "There is no such kind of match";
}

/// Also its board is a new one, if the map has one of its own.
std::string AsCopy(std::string record, const std::string& oldId, const std::string& newId) {
    constexpr std::size_t DigitsOfKey = 10;
    const auto head = MapHead::Read(record);
    // Replaces a field just where it holds `from`, so a board that isn't the map's own stays. The
    // ids can stand between quotes as they are, for they have no signs that JSON would escape.
    const auto change = [&](const char* name, const std::string& from, const std::string& to) {
        if (head && (*head)[name] == from)
            record = MapHead::Change(std::move(record), name, '"' + to + '"');
    };
    change("UID", oldId, newId);
    change("leaderBoardId", oldId, newId);
    change("leaderBoardKey", oldId.substr(0, DigitsOfKey), newId.substr(0, DigitsOfKey));
    return MapHead::Change(std::move(record), "status", std::to_string(MapEntry::Private));
}

}  // namespace

// Members are initialised in the order of their declaration, so `gameId` must be declared before
// `ratings`, which moves the parameter away.
MapsEndpoint::MapsEndpoint(Database& database, Players& players, MapStore& store, PublishedMaps& published,
                           PublishedFile& galaxy, std::string gameId)
    : database(database),
      players(players),
      store(store),
      published(published),
      galaxy(galaxy),
      gameId(gameId),
      ratings(database, players, std::move(gameId)),
      lists(database) {}

// Other requests may have no body. The 4,096 bytes leave room for the form around a picture. For a
// record this limits the encoded size; `Save` tests the decoded one.
std::size_t MapsEndpoint::LongestBody(const Question& question) const {
    if (question["t"] == "saveimage")
        return LargestFile + 4096;
    // Three signs may stand for one.
    return question["t"] == "save" ? 3 * LargestFile : 0;
}

// The order of the tests matters: ratings leave before the name is checked, and lists before the
// id, as they concern no single map. `save` and `saveimage` must come as POST, and the others must
// not.
Answer MapsEndpoint::Reply(const Question& question) {
    published.Update(question.time);
    // The handle is let go inside the task. Otherwise this would happen here, at the end of the
    // `if`, and hold up others.
    if (std::shared_ptr<const OpenFile> unused = store.Tidy())
        question.aside(SlowWork::File, unused->Size(), [&] { unused.reset(); });
    const std::string kind = question["t"];
    if (question.isPost != (kind == "save" || kind == "saveimage"))
        return NoRequest;
    if (kind == "rate")
        return ratings.Reply(question);
    if (!Players::IsWellFormed(Named(question, question["u"])))
        return {Answer::Malformed, "The key is missing, or a name is too long"};
    if (kind.starts_with("list"))
        return List(question);
    if (!MapStore::IsId(question["mapid"]))
        return {Answer::Malformed, "This is no id of a map"};
    if (kind == "load")
        return Load(question, MapStore::Record);
    if (kind == "loadimage")
        return Load(question, question["image"]);
    if (kind == "saveimage")
        return SaveImage(question);
    if (kind == "save")
        return Save(question);
    if (kind == "delete")
        return Delete(question);
    return kind == "clone" ? Clone(question) : NoRequest;
}

// ---- Who asks

Question MapsEndpoint::Named(const Question& question, const std::string& name) const {
    // Several installations use such a name, so the hash of the key takes its place, under a game
    // id of its own. The result has no further fields of the query; what concerns the map must be
    // read from the original question.
    const bool isNameless = Players::IsShared(name);
    return {.query = {{"u", isNameless ? HashToFind(question.key) : name},
                      {"gameid", isNameless ? Players::Nameless : gameId}},
            .key = question.key,
            .address = question.address,
            .time = question.time};
}

// Has three outcomes: a refusal, a player, or neither when nobody has the name yet. In the last
// case `Replace` and `Clone` claim it within their transaction, so that a save that is refused
// earlier takes no name.
MapsEndpoint::Author MapsEndpoint::FindAuthor(const Question& named, const std::string& map) {
    const std::optional<Players::Id> player = players.Find(named);
    if (!player || players.IsOwner(*player, named))
        return {std::nullopt, player};
    // An own map goes on under the name that it has had. Older services leave the owners of deleted ones.
    if (const std::optional<MapEntry> kept = store.Find(map); kept && IsOwner(named, map))
        return {std::nullopt, kept->player};
    // The name belongs to someone else, and the map is new or not the asker's.
    return {Refused(WebRefusal::NameIsTaken)};
}

// One matching owner is enough. Maps of the makers have no owners, so this is false for them.
bool MapsEndpoint::IsOwner(const Question& question, const std::string& map) {
    return std::ranges::any_of(store.OwnersOf(map),
                               [&](const Players::Id& owner) { return players.IsOwner(owner, question); });
}

// Hashes of more than 64 signs are salted and can't be looked up by the key, so each has to be
// tried in turn. That is slow, hence the two budgets.
void MapsEndpoint::SeekInOldKeys(const Question& question) {
    // `HasLeft` takes nothing yet: if the address has used up its budget, that of the installation
    // is spared.
    if (!seeksOfInstallation.HasLeft(question.key, question.time) ||
        !seeksOfAddress.Take(question.address, question.time))
        return;
    seeksOfInstallation.Take(question.key, question.time);
    for (const Database::Row& row :
         database.Run("SELECT player, hash FROM keys WHERE length(hash) > 64 AND EXISTS (SELECT 1 FROM "
                      "map_owners WHERE map_owners.player = keys.player)"))
        if (IsSaltedKey(question.key, row[1]))
            // Which notes how to find it from now on.
            players.IsOwner(row[0], question);
}

// ---- Saving

Answer MapsEndpoint::SaveImage(const Question& question) {
    // Whose map it is isn't asked here. The picture waits under the hash of the key, and `Replace`
    // decides when a record comes with the same key.
    const auto field = question.files.find("myImage");
    if (!MapStore::IsPicture(question["image"]) || field == question.files.end() ||
        !IsPictureFile(field->second))
        return {Answer::Malformed, "This is no picture of a map, as a PNG or JPEG file in the field myImage"};
    const std::string& bytes = field->second;
    if (bytes.size() > LargestFile)
        return Refused(WebRefusal::MapIsTooLargeToShare);
    if (store.BytesWaitingOf(HashToFind(question.address)) + bytes.size() > MostBytesWaiting)
        return {Answer::TooOften, "Too many pictures wait for their map; save it first"};
    // Paid by the size that was sent, while the waiting picture counts with the size that is kept.
    if (!bytesOfAddress.Take(question.address, question.time, CostOf(bytes.size())))
        return Refused(WebRefusal::TooMuchSent);

    std::optional<std::string> smaller;
    // Just pictures for lists are shrunk, and just those above `Largest`; the others are kept byte
    // for byte.
    if (ListPicture::IsOne(question["image"]) && bytes.size() > ListPicture::Largest) {
        if (!largePicturesOfAddress.Take(question.address, question.time))
            return Refused(WebRefusal::TooMuchSent);
        question.aside(SlowWork::Picture, bytes.size(), [&] { smaller = ListPicture::Shrink(bytes); });
        if (!smaller)
            return Refused(WebRefusal::MapIsTooLargeToShare);
    }
    // Refers to `smaller` or into the question, which both outlast its use.
    const std::string& kept = smaller ? *smaller : bytes;
    const FilesByHash::Name file = store.Prepare(question, kept);
    if (file.empty())
        return Refused(WebRefusal::ServiceIsFull);
    store.AddWaiting({.sender = HashToFind(question.key),
                      .address = HashToFind(question.address),
                      .map = question["mapid"],
                      .part = question["image"],
                      .file = file,
                      .size = kept.size()});
    return Accepted;
}

// Asks for the author first, to spare the decoding when the name is taken. `Replace` asks again,
// as others are answered in between.
Answer MapsEndpoint::Save(const Question& question) {
    const Question named = Named(question, question["u"]);
    if (const Author author = FindAuthor(named, question["mapid"]); author.refusal)
        return *author.refusal;
    if (!bytesOfAddress.Take(question.address, question.time, CostOf(question.body.size())))
        return Refused(WebRefusal::TooMuchSent);

    std::optional<std::string> record;
    std::optional<MapEntry> entry;
    // Leaves `record` empty if the decoding fails, and `entry` empty if the record is too large or
    // doesn't fit the query. The size is tested again below, because a map that is too large gets
    // an answer of its own.
    question.aside(SlowWork::Record, question.body.size(), [&] {
        record = PercentDecoded(question.body);
        if (!record || record->size() > LargestFile)
            return;
        if (const std::optional<MapHead> head = MapHead::Read(*record))
            entry = ReadEntry(question, *head);
    });
    if (record && record->size() > LargestFile)
        return Refused(WebRefusal::MapIsTooLargeToShare);
    if (!entry)
        return {Answer::Malformed, "This is no record of this map"};
    if (const std::string fault = FaultIn(*entry); !fault.empty())
        return {Answer::Malformed, fault};
    const FilesByHash::Name file = store.Prepare(question, *record);
    if (file.empty())
        return Refused(WebRefusal::ServiceIsFull);
    // Else the same map would seem to be another when it comes again.
    ShrinkPictures(question);
    return Replace(question, *entry, file);
}

// Nothing runs aside between the checks and the transaction, so what they find still holds when it
// writes. Making a copy does run aside; after it the method starts over with that copy instead of
// going on with old findings.
Answer MapsEndpoint::Replace(const Question& question, MapEntry entry, const FilesByHash::Name& record,
                             const Copy& copy) {
    const Question named = Named(question, question["u"]);
    // Others were answered meanwhile.
    Author author = FindAuthor(named, entry.id);
    if (author.refusal)
        return *author.refusal;
    if (const std::optional<Answer> obstacle = FindObstacle(question, entry))
        return *obstacle;
    const std::string sender = HashToFind(question.key);
    MapStore::Parts parts = store.FindWaiting(sender, entry.id);
    if (IsAnotherOfSameVersion(entry, record, parts))
        return Refused(WebRefusal::MapHasAnotherCopy);
    const bool replacesUnseen = IsUnseen(question, entry);
    // `FindObstacle` tests the number for new maps alone, but here the copy adds a map although
    // this one exists.
    if (replacesUnseen && store.CountOf(sender) >= MostMapsOfPlayer)
        return Refused(WebRefusal::TooManyMaps);
    // True at first, since `Save` gives no copy, and again if the map's files have changed while
    // the copy was made. `IsUnseen` has just found the map, so `Find` has a result.
    if (replacesUnseen && copy.original != store.PartsOf(entry.id)) {
        const Copy other = MakeCopy(question, *store.Find(entry.id));
        return other.refusal ? *other.refusal : Replace(question, entry, record, other);
    }
    const std::optional<MapEntry> before = store.Find(entry.id);
    // This budget is for first publications: a map that was public once can be hidden and shown
    // again without cost. `Take` stands last, so that nothing is taken in the other cases.
    if (entry.status > MapEntry::Private && !(before && before->wasPublished) &&
        !publicationsOfAddress.Take(question.address, question.time))
        return Refused(WebRefusal::TooMuchSent);
    entry.address = HashToFind(question.address);
    Answer answer = Accepted;
    database.AllOrNothing([&] {
        if (!author.player)
            author.player = players.Claim(named);
        // Nothing of the map has been written yet. The empty player leads to the refusal below.
        if (!author.player)
            return;
        if (replacesUnseen) {
            // The copy names the same picture files as the original; just its record is a new
            // file.
            MapStore::Parts kept = copy.original;
            kept[MapStore::Record] = copy.record;
            store.Put(copy.entry, kept);
            // Comes before the new version is put, as that may add an owner whom the old one
            // didn't have.
            store.ShareOwners(entry.id, copy.entry.id);
            answer.copy = copy.entry.title;
        }
        entry.player = *author.player;
        parts[MapStore::Record] = record;
        store.Put(entry, parts);
        store.DropWaiting(sender, entry.id);
    });
    return author.player ? answer : Refused(WebRefusal::TooMuchSent);
}

// The same version passes here, since a repeated save is fine; `IsAnotherOfSameVersion` looks
// closer. The limit is for new maps, so whoever has 100 can still save those.
std::optional<Answer> MapsEndpoint::FindObstacle(const Question& question, const MapEntry& entry) {
    const std::optional<MapEntry> kept = store.Find(entry.id);
    if (kept && !IsOwner(question, entry.id))
        return Refused(WebRefusal::MapIsTaken);
    if (kept && kept->version > entry.version)
        return Refused(WebRefusal::MapIsNewerThere);
    if (!kept && store.CountOf(HashToFind(question.key)) >= MostMapsOfPlayer)
        return Refused(WebRefusal::TooManyMaps);
    if (entry.status > MapEntry::Private && store.IsTitleTaken(entry.title, entry.id))
        return Refused(WebRefusal::TitleIsTaken);
    return std::nullopt;
}

// Players in a room tell by the version whether they have the same map. The same may come twice, as an answer
// can be lost.
bool MapsEndpoint::IsAnotherOfSameVersion(const MapEntry& entry, const FilesByHash::Name& record,
                                          const MapStore::Parts& pictures) {
    const std::optional<MapEntry> kept = store.Find(entry.id);
    if (!kept || kept->version != entry.version)
        return false;
    const MapStore::Parts before = store.PartsOf(entry.id);
    // Compares names of files, which stand for their content. A picture that wasn't sent makes no
    // difference, so a record may come again without any. Pictures for lists can match because
    // `SaveImage` shrinks the sent ones and `ShrinkPictures` the kept ones.
    return before.at(MapStore::Record) != record || !std::ranges::all_of(pictures, [&](const auto& picture) {
               const auto found = before.find(picture.first);
               return found != before.end() && found->second == picture.second;
           });
}

// If version 7 is kept, 8 is sent and `known` lists 5 and 6, the sender doesn't know 7, so
// `Replace` saves it as a copy first. If 7 is listed, or `known` is empty, it is simply replaced.
bool MapsEndpoint::IsUnseen(const Question& question, const MapEntry& entry) {
    const std::vector<std::string> known = question.List("known");
    const std::optional<MapEntry> kept = store.Find(entry.id);
    return !known.empty() && kept && kept->version != entry.version &&
           std::ranges::find(known, std::to_string(kept->version)) == known.end();
}

// Prepares the kept state as a private map with a new id, but the same version and player. It
// writes just the file; the rows follow in the transaction of `Replace`.
MapsEndpoint::Copy MapsEndpoint::MakeCopy(const Question& question, MapEntry map) {
    // With the two signs of " 2" this makes 64, the most that `FaultIn` allows.
    constexpr std::size_t LongestTitle = 62;
    Copy copy{.original = store.PartsOf(map.id)};
    if (!PayForCopy(question, copy.original))
        return {Refused(WebRefusal::TooMuchSent)};
    const std::string oldId = std::exchange(map.id, NewGuid());
    map.title = FirstCharacters(map.title, LongestTitle) + " 2";
    map.status = MapEntry::Private;
    std::string record;
    question.aside(SlowWork::Record, SizeOfRecord(copy.original), [&] {
        record = AsCopy(store.files.Read(copy.original.at(MapStore::Record)), oldId, map.id);
        // `dump` adds the quotes and escapes what the title contains.
        record = MapHead::Change(std::move(record), "title", nlohmann::json(map.title).dump());
    });
    copy.record = store.Prepare(question, record);
    if (copy.record.empty())
        return {Refused(WebRefusal::ServiceIsFull)};
    copy.entry = std::move(map);
    return copy;
}

// `map` must contain a record, as `at` throws otherwise.
std::size_t MapsEndpoint::SizeOfRecord(const MapStore::Parts& map) const {
    return store.files.Open(map.at(MapStore::Record))->Size();
}

bool MapsEndpoint::PayForCopy(const Question& question, const MapStore::Parts& original) {
    // Just the record is paid for, as a copy shares the picture files.
    return bytesOfAddress.Take(question.address, question.time, CostOf(SizeOfRecord(original)));
}

// A map that isn't there counts as deleted, so the request can be repeated when its answer was
// lost.
Answer MapsEndpoint::Delete(const Question& question) {
    const std::string id = question["mapid"];
    const bool isThere = store.Find(id).has_value();
    if (isThere && !IsOwner(question, id))
        return Refused(WebRefusal::MapIsTaken);
    if (isThere)
        database.AllOrNothing([&] { store.Delete(id); });
    return Accepted;
}

// Looks for the author and the original twice: first to refuse before the work, then after it, as
// both may have changed while others were answered. The later findings hold until the transaction,
// since nothing runs aside in between.
Answer MapsEndpoint::Clone(const Question& question) {
    const Question named = Named(question, question["u"]);
    const std::string oldId = question["mapid"], newId = question["newmapid"];
    if (const Author author = FindAuthor(named, newId); author.refusal)
        return *author.refusal;
    if (!MapStore::IsId(newId))
        return {Answer::Malformed, "This is no id of a map"};
    const std::optional<MapEntry> original = store.Find(oldId);
    if (!original)
        return Refused(WebRefusal::MapIsGone);
    MapStore::Parts parts = store.PartsOf(oldId);
    if (!PayForCopy(question, parts))
        return Refused(WebRefusal::TooMuchSent);

    std::string record;
    question.aside(SlowWork::Record, SizeOfRecord(parts), [&] {
        record = AsCopy(store.files.Read(parts.at(MapStore::Record)), oldId, newId);
        record = MapHead::Change(std::move(record), "createdBy", nlohmann::json(question["u"]).dump());
    });
    const FilesByHash::Name file = store.Prepare(question, record);
    if (file.empty())
        return Refused(WebRefusal::ServiceIsFull);

    Author author = FindAuthor(named, newId);
    if (author.refusal)
        return *author.refusal;
    // It may have been changed or deleted meanwhile.
    std::optional<MapEntry> copy = store.Find(oldId);
    // The new record was made from the old parts. If the map has others by now, the record and the
    // entry might not belong together.
    if (!copy || store.PartsOf(oldId) != parts)
        return {Answer::Taken, "This map is being changed; try again later"};
    // Owners may copy their maps whatever the status.
    if (copy->status < MapEntry::Free && !IsOwner(question, oldId))
        return {Answer::Taken, "The author has not made this map free for others"};
    if (store.Find(newId))
        return {Answer::Taken, "There is a map with the new id"};
    copy->id = newId;
    copy->address = HashToFind(question.address);
    // The copy belongs to a player, while `author` is for maps of the makers.
    copy->author.clear();
    copy->status = MapEntry::Private;
    // The new id is unused and the copy is private, so just the limit on the number of maps can
    // stand in the way here.
    if (const std::optional<Answer> obstacle = FindObstacle(question, *copy))
        return *obstacle;
    database.AllOrNothing([&] {
        if (!author.player)
            author.player = players.Claim(named);
        if (!author.player)
            return;
        copy->player = *author.player;
        parts[MapStore::Record] = file;
        store.Put(*copy, parts);
    });
    return author.player ? Accepted : Refused(WebRefusal::TooMuchSent);
}

// ---- Reading

void MapsEndpoint::ShrinkPictures(const Question& question) {
    // `PartsOf` returns a map of its own that lives as long as the loop, so the rows may change
    // while a picture is shrunk.
    for (const auto& [part, file] : store.PartsOf(question["mapid"])) {
        // `Has` must come before `Open`. Files that couldn't be shrunk before are passed over, to
        // spare the vain work with each question.
        if (!ListPicture::IsOne(part) || unreadable.contains(file) || !store.files.Has(file) ||
            store.files.Open(file)->Size() <= ListPicture::Largest)
            continue;
        const std::string large = store.files.Read(file);
        std::optional<std::string> smaller;
        question.aside(SlowWork::Picture, large.size(), [&] { smaller = ListPicture::Shrink(large); });
        // Just a failed `Shrink` is remembered. If the disk is full, `own` is empty, and the large
        // picture stays until a later question tries again.
        if (!smaller)
            unreadable.insert(file);
        else if (const FilesByHash::Name own = store.Prepare(question, *smaller); !own.empty())
            store.PutSmaller(file, own);
    }
}

// Reads the parts after the shrinking, as a picture may have another file by then.
Answer MapsEndpoint::Load(const Question& question, const std::string& part) {
    if (ListPicture::IsOne(part))
        ShrinkPictures(question);
    const MapStore::Parts parts = store.PartsOf(question["mapid"]);
    const auto found = parts.find(part);
    // A picture for lists that can't be shrunk is treated as if the map had none.
    if (found == parts.end() || (ListPicture::IsOne(part) && unreadable.contains(found->second)))
        return parts.empty() ? Refused(WebRefusal::MapIsGone)
                             : Answer{Answer::Unknown, "This map has no such picture"};
    return {.file = store.files.Open(found->second)};
}

Answer MapsEndpoint::List(const Question& question) {
    const std::string list = question["t"], kind = question["maptype"];
    constexpr std::int64_t SecondsOfDay = 24 * 60 * 60;
    // Whole days since 1970: 1,000,000,000 seconds give day 11,574. So the selection changes at
    // midnight UTC.
    if (list == "list")
        return {Answer::Good, lists.All(kind, std::time(nullptr) / SecondsOfDay)};
    if (list == "liststaff")
        return {Answer::Good, lists.Picked(kind)};
    if (list == "listtop")
        return {Answer::Good, lists.Top(kind)};
    if (list == "listnew")
        return {Answer::Good, lists.New(kind)};
    if (list == "listedit")
        return {Answer::Good, lists.Free(kind)};
    if (list == "listfav")
        return {Answer::Good, lists.Chosen(kind, question.List("maplist"))};
    if (list == "listmap")
        return {Answer::Good, lists.Named(question["mapname"])};
    // Ignores `maptype`, and leaves out the maps that are missions of the campaign already.
    if (list == "listPlanetExtra")
        return {Answer::Good, lists.TopOfBiome("coop", BiomeOf(question["pid"]), Missions())};
    const Question named = Named(question, question["u"]);
    // "none" stands for no player; then just the makers' maps with such an author are left.
    if (list == "listpublicuser")
        return {Answer::Good, lists.OfAuthor(players.Find(named).value_or("none"), question["u"])};
    if (list != "listuser")
        return NoRequest;
    // Comes first, since the keys that it recognises are noted in the form that the list looks
    // for.
    SeekInOldKeys(question);
    return {Answer::Good, lists.OfInstallation(HashToFind(question.key))};
}

// Compares ids as text, so a `pid` that is no number needs no special case: it finds no planet and
// gives "none", as does a planet without a biome.
std::string MapsEndpoint::BiomeOf(const std::string& planet) {
    const nlohmann::json& campaign = galaxy.Get();
    if (campaign.contains("planets"))
        for (const nlohmann::json& one : campaign["planets"])
            if (std::to_string(one.value("planetId", -1)) == planet)
                return one.value("biome", "none");
    return "none";
}

// Gathers them from all planets, not just the one in question. A mission without `mapId` adds an
// empty id, which harms nothing, as `IsId` admits no such map.
std::vector<std::string> MapsEndpoint::Missions() {
    std::vector<std::string> ids;
    const nlohmann::json& campaign = galaxy.Get();
    if (campaign.contains("planets"))
        for (const nlohmann::json& planet : campaign["planets"])
            for (const nlohmann::json& mission : planet.value("missions", nlohmann::json::array()))
                ids.push_back(mission.value("mapId", ""));
    return ids;
}
