/*
 * Ties each listed field of an upgrade to the name by which its class description knows it; a
 * field without a line here stays unknown to that description.
 */
#include "game/foundation/tables/Upgrade.h"

void Upgrade::Describe(ClassOf<Upgrade>& it) {
    it.Field("id", &Upgrade::id);
    it.Field("name", &Upgrade::name);
    it.Field("cost", &Upgrade::cost);
    it.Field("description", &Upgrade::description);
    it.Field("time", &Upgrade::time);
    it.Field("groupIndex", &Upgrade::groupIndex);
    it.Field("iconText", &Upgrade::iconText);
    it.Field("multiplier", &Upgrade::multiplier);
    it.Field("prevUpgradesRequired", &Upgrade::prevUpgradesRequired);
    it.Field("greaterLevels", &Upgrade::greaterLevels);
}
