#pragma once

#include <unordered_set>

#include "server/web/Players.h"
#include "server/web/PublishedFile.h"
#include "server/web/maps/MapLists.h"
#include "server/web/maps/MapStore.h"
#include "server/web/maps/PublishedMaps.h"
#include "server/web/maps/RatingEndpoint.h"

/// The maps that players make: saved, listed, fetched, copied, rated and deleted. Only a map's owner changes
/// it, whom the installation's key tells. The name is what others read beside it, and nobody needs one.
class MapsEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/customMaps.php";

    /// The staff's picks lie in `published`; `galaxy` tells the grounds of planets.
    MapsEndpoint(Database& database, Players& players, MapStore& store, PublishedMaps& published,
                 PublishedFile& galaxy, std::string gameId);

    std::size_t LongestBody(const Question& question) const override;
    Answer Reply(const Question& question) override;

private:
    /// Under whom a map is shown. A name that is free has no player yet.
    struct Author {
        std::optional<Answer> refusal;
        std::optional<Players::Id> player;
    };
    Author FindAuthor(const Question& named, const std::string& map);
    /// For `Players`.
    Question Named(const Question& question, const std::string& name) const;
    bool IsOwner(const Question& question, const std::string& map);
    /// In an older database an installation can't be looked up, so it is sought among all owners, once.
    void SeekInOldKeys(const Question& question);

    Answer SaveImage(const Question& question);
    Answer Save(const Question& question);
    Answer Delete(const Question& question);
    Answer Clone(const Question& question);
    /// Those that lists show, and that were kept when they could still be large.
    void ShrinkPictures(const Question& question);
    Answer Load(const Question& question, const std::string& part);
    Answer List(const Question& question);
    std::string BiomeOf(const std::string& planet);
    /// The maps on which the war for the galaxy is fought.
    std::vector<std::string> Missions();

    /// Why this version can't take its place, if so.
    std::optional<Answer> FindObstacle(const Question& question, const MapEntry& entry);
    bool IsAnotherOfSameVersion(const MapEntry& entry, const FilesByHash::Name& record,
                                const MapStore::Parts& pictures);
    /// The one that it replaces comes from another device of its owner, and the sender never had it.
    bool IsUnseen(const Question& question, const MapEntry& entry);
    /// A map as another one, which is ready to take its place beside it.
    struct Copy {
        std::optional<Answer> refusal;
        MapStore::Parts original;
        MapEntry entry;
        FilesByHash::Name record;
    };
    /// Others are answered meanwhile.
    Copy MakeCopy(const Question& question, MapEntry map);
    std::size_t SizeOfRecord(const MapStore::Parts& map) const;
    /// Like a map that was sent. The pictures are kept once, so they cost nothing.
    bool PayForCopy(const Question& question, const MapStore::Parts& original);
    /// The copy is of what would be lost.
    Answer Replace(const Question& question, MapEntry entry, const FilesByHash::Name& record,
                   const Copy& copy = {});

    Database& database;
    Players& players;
    MapStore& store;
    PublishedMaps& published;
    PublishedFile& galaxy;
    std::string gameId;
    RatingEndpoint ratings;
    MapLists lists;
    /// In kilobytes.
    Quota bytesOfAddress{2 << 20, Quota::Day};
    /// Of maps that have never been public. A school class has two each.
    Quota publicationsOfAddress{60, Quota::Day};
    /// Games send small ones, and others must not keep everybody waiting.
    Quota largePicturesOfAddress{6, 10};
    /// Pictures in lists that are too large, and can't be made smaller.
    std::unordered_set<FilesByHash::Name> unreadable;
    Quota seeksOfInstallation{1, Quota::Day}, seeksOfAddress{60, Quota::Hour};
};
