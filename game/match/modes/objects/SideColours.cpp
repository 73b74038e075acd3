/*
 * Gives each marked model the accent for its side, as seen by the given team.
 */
#include "game/match/modes/objects/SideColours.h"

#include "engine/objects/Find.h"
#include "engine/scenery/Model.h"

void SideColours::ShowAllTo(int team) {
    for (const Ref<SideColours>& one : FindAll<SideColours>())
        for (const Ref<Model>& model : one->object.GetAllBelow<Model>())
            model->accent = one->team == team ? Own : Rivals;
}
