/*
 * Lists what is guarded, anew in each late frame, after folding actors of one name into the most
 * hurt of them. Rows beyond that list are hidden, and names beyond the last row are left out.
 */
#include "game/command_ui/hud/GuardedRows.h"

#include <algorithm>

#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorActor.h"
#include "game/command_ui/hud/Guarded.h"
#include "game/command_ui/hud/MatchNews.h"

namespace {

std::vector<Ref<ZelvorActor>> WeakestOfEachName() {
    std::vector<Ref<ZelvorActor>> weakest;
    for (const Ref<ZelvorActor>& actor : GuardedActors()) {
        const auto same = std::ranges::find_if(
            weakest, [&](const Ref<ZelvorActor>& other) { return other->actorName == actor->actorName; });
        // Three of one name with shares 0.9, 0.4 and 0.6 leave the one at 0.4, in the place the
        // first took. On a tie the earlier one stays.
        if (same == weakest.end())
            weakest.push_back(actor);
        else if (actor->HealthShare() < (*same)->HealthShare())
            *same = actor;
    }
    return weakest;
}

}  // namespace

void GuardedRows::Describe(ClassOf<GuardedRows>& it) {
    it.Field("rows", &GuardedRows::rows);
}

void GuardedRows::OnLateFrame() {
    const std::vector<Ref<ZelvorActor>> shown = WeakestOfEachName();
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i]->SetActive(i < shown.size());
        if (i >= shown.size())
            continue;
        rows[i]->FindChild("Name")->Get<Text>()->SetText(NameOfGuarded(*shown[i]));
        ShowHealthOn(*rows[i]->FindChild("Bar")->Get<Bar>(), *shown[i]);
    }
}
