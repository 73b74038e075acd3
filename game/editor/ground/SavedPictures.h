#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Image.h"

/// The pictures that are saved with a map. The record names their files; one that has no name yet gets it
/// here by the master, so add them before the record is read. Of a guest those without one are left out.
class SavedPictures {
public:
    /// As it is, under the name that this part of the record holds: "terrain/heightMapFileNameL".
    void Add(const std::string& part, Image picture);
    /// The same as a small file, for what is only looked at.
    void AddPhoto(const std::string& part, const std::shared_ptr<const Image>& picture);

    /// Has a part of the record name a file from now on, for the master.
    static std::string NameFile(const std::string& part, const char* ending = ".png");

    /// The files by their names. It takes long, and is work for a side task.
    std::map<std::string, std::string> Encode() const;

private:
    void AddAs(const std::string& name, const std::shared_ptr<const Image>& picture, bool isPhoto);

    struct Entry {
        std::string name;
        std::shared_ptr<const Image> picture;
        bool isPhoto;
    };
    std::vector<Entry> entries;
};
