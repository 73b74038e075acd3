/*
 * Turns a tag into the list of enemy kinds a spawn point admits, and keeps a separate flag for
 * points that are resting. BuildEnemyList fills the list from a fixed table and IsEnemyAllowed
 * looks kinds up in it, while TempDisable and Enable touch only the flag. Whoever picks a point
 * has to ask for both.
 */
#include "game/match/waves/SpawnPointRestrictions.h"

#include <map>

#include "game/foundation/utilities/FindIn.h"

namespace {

/// Maps store these tags.
const std::map<std::string, std::vector<std::string>> KindsOfTags = {
    {"OnlyScorpio", {"Scorpion_Big"}},
    {"OnlyBugBomb", {"BugBomb", "BugBombL2"}},
    {"OnlyDragon", {"Drackmahre"}},
    {"OnlyReaver", {"Reaver"}},
    {"OnlyCorruptor", {"Corruptor"}},
    {"OnlyMelee", {"ArthromahreBoss", "BugBomb", "BugModel2AI", "BugBombL2", "BugModel2AIL2"}},
    {"OnlyRanged",
     {"Arthromahre", "Insect", "SmallScorpion", "Drackmahre", "Scorpion_Big", "Corruptor", "Droid-01_Desert",
      "Mech", "TankDroid", "Drone", "Reaver", "Arack"}},
    {"NoTerrestrial", {"Drackmahre", "Insect", "Corruptor", "Drone"}},
    {"NoFlying",
     {"Arthromahre", "ArthromahreBoss", "BugBomb", "BugModel2AI", "Scorpion_Big", "SmallScorpion",
      "Corruptor", "Droid-01_Desert", "TankDroid", "Mech", "Reaver", "Arack", "BugBombL2", "BugModel2AIL2"}},
    {"NoBoss",
     {"Arthromahre", "ArthromahreBoss", "BugBomb", "BugModel2AI", "Insect", "SmallScorpion", "Drone",
      "Droid-01_Desert", "TankDroid", "Arack", "BugBombL2", "BugModel2AIL2"}},
    {"NoBugBomb",
     {"Arthromahre", "ArthromahreBoss", "BugModel2AI", "Insect", "SmallScorpion", "Drone", "Droid-01_Desert",
      "TankDroid", "Arack", "Drackmahre", "Reaver", "Scorpion_Big", "Corruptor", "BugModel2AIL2"}},
    {"NoBossesAndNoBugBomb",
     {"Arthromahre", "ArthromahreBoss", "BugModel2AI", "Insect", "SmallScorpion", "Drone", "Droid-01_Desert",
      "TankDroid", "Arack", "BugModel2AIL2"}},
    {"NoBossesAndNoFlying",
     {"Arthromahre", "ArthromahreBoss", "BugBomb", "BugModel2AI", "SmallScorpion", "Droid-01_Desert",
      "TankDroid", "Arack", "BugBombL2", "BugModel2AIL2"}},
};

}  // namespace

void SpawnPointRestrictions::Describe(ClassOf<SpawnPointRestrictions>& it) {
    // The tag itself isn't a field here; what is described is the list made from it.
    it.Field("AllowedEnemies", &SpawnPointRestrictions::AllowedEnemies);
    it.Field("allValid", &SpawnPointRestrictions::allValid);
    it.Field("valid", &SpawnPointRestrictions::valid);
}

void SpawnPointRestrictions::BuildEnemyList(const std::string& tag) {
    const auto row = KindsOfTags.find(tag);
    // The list is replaced, not extended: "OnlyBugBomb" followed by "OnlyReaver" leaves just
    // "Reaver". An unknown tag empties it, and then only allValid can let an enemy in.
    AllowedEnemies = row == KindsOfTags.end() ? std::vector<std::string>() : row->second;
}

bool SpawnPointRestrictions::IsEnemyAllowed(const std::string& kind) const {
    // The flag allValid wins over the list, even an empty one. Whether the point is resting plays
    // no part in the answer.
    return allValid || Contains(AllowedEnemies, kind);
}

void SpawnPointRestrictions::TempDisable(float seconds) {
    // The point rests from this moment, and Enable ends it after the given seconds.
    valid = false;
    Delay(seconds, &SpawnPointRestrictions::Enable);
}
