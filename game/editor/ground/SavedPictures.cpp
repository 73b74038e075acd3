#include "game/editor/ground/SavedPictures.h"

#include <nlohmann/json.hpp>

#include "engine/data/ParseJson.h"
#include "engine/text/Guid.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapPart.h"

namespace {

std::string NameOfFile(const std::string& part, const char* ending) {
    MapDraft& draft = *MapDraft::instance;
    const auto known = [&] { return ParseJson(ReadPart(draft.Map(), part), part).get<std::string>(); };
    if (known().empty())
        draft.Change(part, NewGuid() + ending);
    return known();
}

}  // namespace

void SavedPictures::Add(const std::string& part, const Image& picture) {
    entries.push_back({NameOfFile(part, ".png"), picture, false});
}

void SavedPictures::AddPhoto(const std::string& part, const Image& picture) {
    entries.push_back({NameOfFile(part, ".jpg"), picture, true});
}

std::map<std::string, std::string> SavedPictures::Encode() const {
    std::map<std::string, std::string> files;
    for (const Entry& entry : entries)
        files[entry.name] = entry.isPhoto ? entry.picture.ToJpeg() : entry.picture.ToPng();
    return files;
}
