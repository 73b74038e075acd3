#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"

/// Every weapon and tool that a player can carry.
struct WeaponsConfiguration {
    struct WeaponData {
        std::string id;
        /// The keys of its name and of what is said about it: "IDLongName" and "IDDescription", unless the
        /// row has others.
        std::string longName, description;
        std::string type;
        /// Its sign on panels.
        std::string icon = "weapon";
        /// In saved minerals.
        int cost = 0;
        std::string prefab, previsPrefab;
        /// Places on the body take weapons up to a size.
        int size = 0;
        /// Crates may hold it.
        bool reward = false;
        /// To be shown; what a shot does stands in the template.
        int damage = 0;
        /// To one enemy, with the time that reloading takes; 0 for grenades, rockets and tools.
        int damageASecond = 0;
        std::string damageDesc;
        /// It has to be bought first.
        bool locked = false;
        std::string unlockWithDesc;
        // Offered to players, and to makers of maps as a reward.
        bool available = true, availableEditor = false;

        static void Describe(ClassOf<WeaponData>& it);
    };
    /// Crates name them by their place here.
    std::vector<WeaponData> weapons;

    /// The first with this id, or a null pointer.
    const WeaponData* FindById(const std::string& id) const;

    /// Throws when the text is malformed.
    static WeaponsConfiguration LoadFromJSON(const std::string& json);
    static void Describe(ClassOf<WeaponsConfiguration>& it);
};
