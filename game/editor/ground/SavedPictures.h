#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Image.h"

/// The pictures that are saved with a map. The record names their files; one that has no name yet gets it
/// here, so add them before the record is read.
class SavedPictures {
public:
    /// As it is, under the name that this part of the record holds: "terrain/heightMapFileNameL".
    void Add(const std::string& part, const Image& picture);
    /// The same as a small file, for what is only looked at.
    void AddPhoto(const std::string& part, const Image& picture);

    /// The files by their names. It takes long, and is work for a side task.
    std::map<std::string, std::string> Encode() const;

private:
    struct Entry {
        std::string name;
        Image picture;
        bool isPhoto;
    };
    std::vector<Entry> entries;
};
