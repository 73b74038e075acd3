/*
 * Keeps a repair button in step with the hull it belongs to: every frame it takes the cost from
 * Upkeep, writes it on the button and lets it blink below half health. A press goes straight to
 * Upkeep::Repair.
 */
#include "game/command_ui/menu/CabinRepair.h"

#include <cmath>

#include "engine/Game.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorActor.h"
#include "game/command_ui/menu/Money.h"
#include "game/command_ui/multitool/Upkeep.h"

namespace {

bool IsUrgent(const ZelvorActor& hull) {
    constexpr float HalfEaten = 0.5f;
    return hull.HealthShare() < HalfEaten;
}

bool IsBlinking() {
    constexpr double Rhythm = 0.9;
    // Lit for the first 0.45 s of every 0.9 s.
    return std::fmod(Game::Current()->clock.Now(), Rhythm) < Rhythm / 2;
}

}  // namespace

void CabinRepair::Describe(ClassOf<CabinRepair>& it) {
    it.Field("button", &CabinRepair::button);
}

void CabinRepair::OnCreated() {
    button->Pressed.Add(*this, &CabinRepair::Repair);
}

void CabinRepair::OnLateFrame() {
    ZelvorActor& hull = *ZelvorActor::Of(object);
    // Who has no minerals is offered nothing.
    const float cost = Upkeep::CanRepair(hull) ? Upkeep::RepairCost(hull) : 0;
    // A refused repair costs 0 here, and so hides the button like a cost below 1.
    button->object.SetActive(cost >= 1);
    button->SetSelected(IsUrgent(hull) && IsBlinking());
    button->object.Get<Text>()->SetText(LocalizationManager::GetText("Repair") + "  -" + Money(cost));
}

void CabinRepair::Repair() {
    Upkeep::Repair(*ZelvorActor::Of(object));
}
