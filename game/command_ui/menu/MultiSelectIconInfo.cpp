/*
 * Brings the health up to date on each call to `AssignActor`, but looks up the picture or sign
 * only when the card gets another actor, which makes repeated calls cheap.
 */
#include "game/command_ui/menu/MultiSelectIconInfo.h"

#include "engine/panels/Bar.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorActor.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"

void MultiSelectIconInfo::Describe(ClassOf<MultiSelectIconInfo>& it) {
    it.Field("health", &MultiSelectIconInfo::health);
    it.Field("sign", &MultiSelectIconInfo::sign);
    it.Method("SelectThisActor", &MultiSelectIconInfo::SelectThisActor);
}

void MultiSelectIconInfo::AssignActor(Ref<ZelvorActor> member) {
    // Both bounds are exclusive: a share of 0.39 is "danger", 0.4 is "warning", and from 0.8 on
    // the colour tells the side.
    constexpr float Dying = 0.4f, Hurt = 0.8f;
    object.SetActive(bool(member));
    if (!member)
        return;
    const float share = member->HealthShare();
    health->SetValue(share);
    health->SetColour(share < Dying             ? "danger"
                      : share < Hurt            ? "warning"
                      : member->IsOnLocalTeam() ? "own"
                                                : "rival");
    // `actor` is the new member from here on, whichever way this goes. A hidden card keeps its
    // former actor, because the return above comes first; if that one comes back, its picture is
    // still right.
    if (std::exchange(actor, member) == member)
        return;

    const StructureData* row = AppSettings::instance->structuresConfig.FindByName(actor->actorName);
    const bool hasPicture = row && !row->picture.empty();
    object.Get<Picture>()->SetEnabled(hasPicture);
    // Picture and sign exclude each other, so a reused card shows no trace of the former member.
    sign->object.SetActive(!hasPicture);
    if (hasPicture)
        object.Get<Picture>()->SetPicture(row->picture);
    else if (actor->actorType == ZelvorActor::ActorType::Player)
        sign->SetIcon("player");
    else
        sign->SetIcon(actor->teamId == ZelvorActor::AlienTeam ? "alien" : "home");
}

void MultiSelectIconInfo::SelectThisActor() {
    Selection::Show({actor});
}
