#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/online/service/Fetched.h"
#include "game/online/service/WebApi.h"
#include "game/world/map/MapRecords.h"

/// All files of one map on their way from the web service: first the record, then its pictures side by side.
class MapParcel {
public:
    using ByName = std::map<std::string, std::string>;

    /// Of all its files together.
    static constexpr std::size_t MostBytes = 64 << 20;

    /// Sends for the pictures that the record names.
    MapParcel(const std::string& uid, const std::string& record, const MapRecords::WorldTerrain& terrain);

    /// The name that the service has for each picture, and that of its file.
    static std::vector<std::pair<const char*, std::string>> PicturesOf(const MapRecords::World& map);
    static WebCall AskForRecord(const std::string& uid);

    bool IsDone() const;
    /// From 0 to 1.
    float Progress() const;
    /// As they came, by their names. Those that the map doesn't have are left out.
    Fetched<ByName> Files() const;

    /// Those of the copy of a map that `FindMap` has just returned, as they lie on this device.
    static ByName FilesHere(const MapRecords::World& map);

private:
    std::string recordName, record;
    std::map<std::string, WebCall> pictures;
};
