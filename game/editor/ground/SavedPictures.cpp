/*
 * Collects pictures under the file names that the map's record holds, and encodes them later in
 * one go. Adding may write a new name into the draft, while encoding reads nothing but the
 * entries.
 */
#include "game/editor/ground/SavedPictures.h"

#include <nlohmann/json.hpp>

#include "engine/data/ParseJson.h"
#include "engine/network/Network.h"
#include "engine/text/Guid.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/draft/MapPart.h"
#include "game/foundation/utilities/SafeNames.h"

std::string SavedPictures::NameFile(const std::string& part, const char* ending) {
    MapDraft& draft = *MapDraft::instance;
    const auto known = [&] { return ParseJson(ReadPart(draft.Map(), part), part).get<std::string>(); };
    // Whoever goes on alone may have an unfinished record, or one from somebody hostile.
    const bool isGuest = network->Client().IsInRoom() && !network->Room().IsMaster();
    if (!isGuest && !IsFileName(known()))
        draft.Change(part, NewGuid() + ending);
    // Read again, because the change above may have put a new name there.
    return known();
}

void SavedPictures::Add(const std::string& part, Image picture) {
    AddAs(NameFile(part), std::make_shared<const Image>(std::move(picture)), false);
}

void SavedPictures::AddPhoto(const std::string& part, const std::shared_ptr<const Image>& picture) {
    AddAs(NameFile(part, ".jpg"), picture, true);
}

void SavedPictures::AddAs(const std::string& name, const std::shared_ptr<const Image>& picture,
                          bool isPhoto) {
    // A guest's record is not mended above, so its name may still be unusable here, and the
    // picture is left out.
    if (IsFileName(name))
        entries.push_back({name, picture, isPhoto});
}

std::map<std::string, std::string> SavedPictures::Encode() const {
    std::map<std::string, std::string> files;
    // Of two entries with the same name the later one stays.
    for (const Entry& entry : entries)
        files[entry.name] = entry.isPhoto ? entry.picture->ToJpeg() : entry.picture->ToPng();
    return files;
}
