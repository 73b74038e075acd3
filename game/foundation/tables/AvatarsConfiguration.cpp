/*
 * Names the JSON fields of the avatars for `ReadTable`, and looks rows up by id. A field missing
 * here isn't described to the reader.
 */
#include "game/foundation/tables/AvatarsConfiguration.h"

#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/ReadTable.h"

void AvatarsConfiguration::AvatarData::Describe(ClassOf<AvatarData>& it) {
    it.Field("name", &AvatarData::name);
    it.Field("id", &AvatarData::id);
    it.Field("reqExperience", &AvatarData::reqExperience);
    it.Field("specialUnlock", &AvatarData::specialUnlock);
    it.Field("achievementId", &AvatarData::achievementId);
}

void AvatarsConfiguration::Describe(ClassOf<AvatarsConfiguration>& it) {
    it.Field("avatars", &AvatarsConfiguration::avatars);
}

// The result points into `avatars`, so it can dangle once that list is replaced or grows.
const AvatarsConfiguration::AvatarData* AvatarsConfiguration::FindById(int id) const {
    return FindIn(avatars, &AvatarData::id, id);
}

AvatarsConfiguration AvatarsConfiguration::LoadFromJSON(const std::string& json) {
    return ReadTable<AvatarsConfiguration>(json, "table of avatars");
}
