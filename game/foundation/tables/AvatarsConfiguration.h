#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"

/// The bodies that players can have.
struct AvatarsConfiguration {
    struct AvatarData {
        std::string name;
        int id = 0;
        /// 0 for those that everybody has from the start.
        int reqExperience = 0;
        /// The key of the text that tells how else one gets it.
        std::string specialUnlock;
        int achievementId = 0;

        static void Describe(ClassOf<AvatarData>& it);
    };
    std::vector<AvatarData> avatars;

    /// The first with this id, or a null pointer.
    const AvatarData* FindById(int id) const;

    /// Throws when the text is malformed.
    static AvatarsConfiguration LoadFromJSON(const std::string& json);
    static void Describe(ClassOf<AvatarsConfiguration>& it);
};
