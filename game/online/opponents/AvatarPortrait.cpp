/*
 * Each time the component is enabled, finds the portrait whose `avatar` equals the chosen
 * AvatarPrefabName and puts its picture on the Picture beside it; without a match, the picture
 * stays as it was.
 */
#include "game/online/opponents/AvatarPortrait.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"

void AvatarPortrait::Portrait::Describe(ClassOf<Portrait>& it) {
    it.Field("avatar", &Portrait::avatar);
    it.Field("picture", &Portrait::picture);
}

void AvatarPortrait::Describe(ClassOf<AvatarPortrait>& it) {
    it.Field("portraits", &AvatarPortrait::portraits);
}

void AvatarPortrait::OnEnabled() {
    if (const Portrait* own = FindIn(portraits, &Portrait::avatar, AppSettings::instance->AvatarPrefabName))
        object.Get<Picture>()->SetPicture(own->picture.name);
}
