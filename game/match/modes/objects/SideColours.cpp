#include "game/match/modes/objects/SideColours.h"

#include "engine/objects/Find.h"
#include "engine/scenery/Model.h"

void SideColours::ShowAllTo(int team) {
    static constexpr Colour Own{0, 0.636f, 0.611f}, Rivals{1, 0.4f, 0.08f};
    for (const Ref<SideColours>& one : FindAll<SideColours>())
        for (const Ref<Model>& model : one->object.GetAllBelow<Model>())
            model->accent = one->team == team ? Own : Rivals;
}
