#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/web/Database.h"
#include "server/web/Endpoint.h"
#include "server/web/FilesByHash.h"

/// What is told of a map beside its record.
struct MapEntry {
    /// 0 is private, which means unlisted; 1 is published; 2 is free for others to copy, too.
    enum Status { Private = 0, Published = 1, Free = 2 };

    std::string id;
    /// Under whose name others see it, as `Players` knows them.
    std::string player;
    /// Of those that the makers publish, which are no player's.
    std::string author;
    std::string title, description, mode, difficulty, modifiers, editorVersion, biome;
    int status = Private;
    int version = 0;
    /// Perhaps it is private by now.
    bool wasPublished = false;
    /// From where it was saved last, as `HashToFind`.
    std::string address;
    bool hasSeveralDifficulties = false;
};

/// All maps: each has an entry in the database, a record, and up to eight pictures. These are files, and the
/// database says which belong to a map; so one transaction replaces it whole.
///
/// A map belongs to every player under whom it was ever saved, and so to the installations that have one of
/// these names: who takes another name keeps their maps.
class MapStore {
public:
    /// Stands for the player of the maps that the makers publish.
    static constexpr const char* Makers = "0";
    /// The part of a map that is its record.
    static constexpr const char* Record = "record";
    /// The other parts.
    static constexpr std::array Pictures{"minimap",    "splatmapl", "splatmapr",  "heightmapl",
                                         "heightmapr", "thumbnail", "shadowmapl", "shadowmapr"};
    static bool IsPicture(const std::string& part);
    /// Plain enough to be looked up and sent around.
    static bool IsId(const std::string& text);

    /// Files by the parts that they are.
    using Parts = std::map<std::string, FilesByHash::Name>;

    /// Its files lie in `folder`.
    MapStore(Database& database, const std::string& folder);

    std::optional<MapEntry> Find(const std::string& id);
    Parts PartsOf(const std::string& id);
    /// A new map, or a new version: parts that are not given stay.
    void Put(const MapEntry& entry, const Parts& parts);
    /// In all maps that show this picture in lists.
    void PutSmaller(const FilesByHash::Name& picture, const FilesByHash::Name& smaller);
    void DropParts(const std::string& id);
    void Delete(const std::string& id);
    bool IsTitleTaken(const std::string& title, const std::string& byOtherThan);

    std::vector<std::string> OwnersOf(const std::string& id);
    /// That map is theirs, too.
    void ShareOwners(const std::string& id, const std::string& with);
    /// Of an installation, by its key as `HashToFind`.
    int CountOf(const std::string& installation);

    /// A picture that has come before its record. Unless that takes it along, it is dropped an hour later.
    struct Waiting {
        /// Which installation has sent it, and from where, both as `HashToFind`.
        std::string sender, address;
        std::string map, part;
        FilesByHash::Name file;
        std::size_t size = 0;
    };
    void AddWaiting(const Waiting& picture);
    /// A small one counts as 16 kB, so that there are never many.
    std::size_t BytesWaitingOf(const std::string& address);
    Parts FindWaiting(const std::string& sender, const std::string& map);
    void DropWaiting(const std::string& sender, const std::string& map);

    /// Writes a file while others are answered. A later question deletes it, unless it has found its place by
    /// then. Its name; empty when the disk has no room for maps.
    FilesByHash::Name Prepare(const Question& question, std::string_view bytes);
    /// Deletes a file that nothing has needed for an hour, if there is one. The disk has work with it when
    /// the result is let go.
    std::shared_ptr<const OpenFile> Tidy();

    FilesByHash files;

private:
    Database& database;
};
