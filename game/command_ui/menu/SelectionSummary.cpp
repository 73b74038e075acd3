/*
 * Fills the cards, the title and the sums from the list handed to Show, anew at each call, so
 * nothing about the members is kept in between. The sums run over the whole list, while health,
 * kills, upgrades and owner are read only when it holds exactly one. The question before recycling
 * stands apart: it counts the members of Selection itself and remembers that count and a deadline
 * from one press to the next.
 */
#include "game/command_ui/menu/SelectionSummary.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/Money.h"
#include "game/command_ui/menu/MultiSelectIconInfo.h"
#include "game/command_ui/menu/UpgradeIconsController.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/Upkeep.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/user/Anonymous.h"

void SelectionSummary::Describe(ClassOf<SelectionSummary>& it) {
    it.Field("droidIcons", &SelectionSummary::droidIcons);
    it.Field("healthObjects", &SelectionSummary::healthObjects);
    it.Field("structureHealth", &SelectionSummary::structureHealth);
    it.Field("kills", &SelectionSummary::kills);
    it.Field("upgradeIcons", &SelectionSummary::upgradeIcons);
    it.Field("txtOwner", &SelectionSummary::txtOwner);
    it.Field("sldHealth", &SelectionSummary::sldHealth);
    it.Field("txtRepair", &SelectionSummary::txtRepair);
    it.Field("txtRecycle", &SelectionSummary::txtRecycle);
}

void SelectionSummary::Show(const std::vector<Ref<ZelvorActor>>& members) {
    // Cards past the end of the list are given none, so they don't go on naming members of an
    // earlier, larger selection.
    for (std::size_t i = 0; i < droidIcons.size(); ++i)
        droidIcons[i]->AssignActor(i < members.size() ? members[i] : nullptr);
    healthObjects->SetActive(members.size() == 1);
    RefreshAccumulatedUnitValues(members);

    ZelvorActor& first = *members.front();
    if (members.size() == 1)
        ShowOne(first);
    // The first member decides the word for all of them: three with a unit in front are titled "3"
    // and the text of "units".
    const std::string kind = first.object.Get<ZelvorStructure>() ? "structures" : "units";
    ContextualUIController::instance->SetTitle(
        members.size() == 1
            ? LocalizationManager::GetText(first.actorName.empty() ? "Player" : first.actorName)
            : std::to_string(members.size()) + " " + LocalizationManager::GetText(kind));
}

bool SelectionSummary::IsSureToRecycle() {
    constexpr double SecondsToConfirm = 3;
    const Clock& clock = Game::Current()->clock;
    const std::size_t count = Selection::Members().size();
    // With five selected, the first press finds another count in `asked`, stores 5 and asks. A
    // second press within three seconds finds 5 again and passes. Had one member gone meanwhile, 4
    // would differ from 5, and the question would start afresh.
    if (count < 2 || (count == std::exchange(asked, count) && !clock.HasReachedReal(askedUntil))) {
        // Ends the confirmation, so that the next press for several has to ask again.
        askedUntil = 0;
        return true;
    }
    askedUntil = clock.RealNow() + SecondsToConfirm;
    ContextualUIController::instance->ShowBanner(LocalizationManager::GetText("RecycleAllTip"), true);
    return false;
}

void SelectionSummary::ShowOne(ZelvorActor& actor) {
    // Health may lie below zero: -12 of 100 reads "0/100".
    structureHealth->SetText(std::to_string(std::max(actor.CurrentHealth, 0)) + "/" +
                             std::to_string(actor.StartingHealth));
    sldHealth->SetValue(actor.HealthShare());

    const auto structure = actor.object.Get<ZelvorStructure>();
    kills->object.SetActive(!structure || structure->hasExperience);
    kills->SetText(std::to_string(actor.actorKills));
    // Not the sign of damage, which the build cards have beside that of health.
    kills->SetIcon(ModeNow().IsVersus() ? "opponent" : "alien");

    upgradeIcons->SetUIInfo(actor.object.Get<UpgradeController>());

    const RoomPlayer* owner = network->Room().FindPlayer(actor.ownerId);
    // Tags in a nick would be taken as markup, as the icon tags in other texts are. Without an
    // owner the name is emptied, and its colour can stay as it was.
    txtOwner->SetText(owner ? WithoutTags(ShownName(owner->nick)) : "");
    if (const Ref<ZelvorCharacter> character = owner ? actor.GetZelvorCharacterOwner() : nullptr)
        txtOwner->SetColour(character->GetPlayerColor());
}

void SelectionSummary::RefreshAccumulatedUnitValues(const std::vector<Ref<ZelvorActor>>& members) {
    float cost = 0, value = 0;
    // Kept apart from the sums, since a repair may be possible and yet add nothing to the cost;
    // its button then shows without a price.
    bool canRepair = false, canRecycle = false;
    for (const Ref<ZelvorActor>& actor : members) {
        if (actor->actorType != ZelvorActor::ActorType::Player && Upkeep::CanRepair(*actor)) {
            canRepair = true;
            cost += Upkeep::RepairCost(*actor);
        }
        if (Upkeep::CanRecycle(*actor)) {
            canRecycle = true;
            value += Upkeep::RecycleValue(*actor);
        }
    }
    txtRepair->object.SetActive(canRepair);
    txtRepair->SetText(cost > 0 ? "-" + Money(cost) : "");
    txtRecycle->object.SetActive(canRecycle);
    txtRecycle->SetText(Money(value));
}
