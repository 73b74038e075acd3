/*
 * Late in each frame, chooses which one of nine lists of keys suits the player's situation, and
 * hides the rest. Wanted walks through the situations in order of precedence and its first match
 * wins, so moving a test changes which list is shown where two situations overlap. PlaceList
 * shifts the full list to suit the shape of the window. Three single lines are switched apart from
 * that choice, by the rig and by the rules of the place.
 */
#include "game/player/flat/KeyHints.h"

#include <algorithm>

#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/vehicles/CockpitPanel.h"
#include "game/vehicles/driving/FlightDrive.h"
#include "game/vehicles/guns/GunHandles.h"

void KeyHints::Describe(ClassOf<KeyHints>& it) {
    it.Field("all", &KeyHints::all);
    it.Field("fighting", &KeyHints::fighting);
    it.Field("watching", &KeyHints::watching);
    it.Field("placing", &KeyHints::placing);
    it.Field("fromAbove", &KeyHints::fromAbove);
    it.Field("ordering", &KeyHints::ordering);
    it.Field("gunning", &KeyHints::gunning);
    it.Field("driving", &KeyHints::driving);
    it.Field("flying", &KeyHints::flying);
    it.Field("jetPack", &KeyHints::jetPack);
    it.Field("battle", &KeyHints::battle);
    it.Field("rising", &KeyHints::rising);
}

void KeyHints::OnLateFrame() {
    // Null stands for no list at all: it equals none of the lists that are set, so the loop below
    // hides them all.
    const Ref<SceneObject> wanted = Wanted();
    PlaceList();
    for (const Ref<SceneObject>& list :
         {all, fighting, watching, placing, fromAbove, ordering, gunning, driving, flying})
        list->SetActive(list == wanted);
    jetPack->SetActive(!ZelvorPlayerController::instance->jetPackDisabled);
    battle->SetActive(PlaceRules::Here().hasMatch);
    rising->SetActive(PlaceRules::Here().hasViewFromAbove);
}

void KeyHints::PlaceList() const {
    constexpr float Narrow = 1.5f, FromEdge = 60;
    Box& list = *all->Get<Box>();
    // In a narrow window there is no room beside the game page and the mission's line, but below them.
    const Vector2 window = Panels::Current().window;
    // A window of 1200 by 1000 is narrow, as 1200 is less than 1500; one of 1920 by 1080 isn't, as
    // 1920 is more than 1620.
    const bool isNarrow = window.x < window.y * Narrow;
    const Vertical height = isNarrow ? Vertical::Bottom : Vertical::Middle;
    // Margin and canvas are touched only when the place changes, not in each frame.
    if (list.y == height)
        return;
    list.y = height;
    list.margin.y = isNarrow ? FromEdge : 0;
    all->GetAbove<Canvas>()->Touch();
}

Ref<SceneObject> KeyHints::Wanted() const {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const FPSController& controller = *object.GetAbove<FPSController>();
    // A held gun goes before all that follows, even placing, but once the mouse is free the later
    // tests decide. Within it, flying is asked before driving, so a gun with a FlightDrive above
    // it gets the flying list even when isOnVehicle is set too.
    if (const Ref<GunHandles> gun = GunHandles::HeldBy(*rig.RightHand); gun && !controller.IsMouseFree())
        return CockpitPanel::IsRead()                ? nullptr
               : gun->object.GetAbove<FlightDrive>() ? flying
               : rig.isOnVehicle                     ? driving
                                                     : gunning;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    if (!GameControllerBase::instance || !rig.myCharacter || controller.hasUIinFront ||
        AppSettings::instance->gameState == GameState::GameEnded || (loading && loading->IsVisible()))
        return nullptr;
    if (rig.IsPlacing())
        return placing;
    // Asked before contextualUIOpen and IsDead, so a dead player who looks from above still gets
    // these lists. With nothing selected any_of is false, which gives fromAbove.
    if (controller.IsFromAbove())
        // A friend's unit can be selected too, but takes no orders.
        return std::ranges::any_of(Selection::Units(), [](const auto& unit) { return unit->acceptsOrders; })
                   ? ordering
                   : fromAbove;
    // From a seat, hardly any of them does what it does on foot.
    if (rig.contextualUIOpen)
        return rig.contextualUIController->gamePanel->IsActive() && !rig.isOnVehicle ? all : nullptr;
    // Who has no life left may walk about, and command the units that live on.
    if (rig.IsDead())
        return rig.movementEnabled ? watching : nullptr;
    if (rig.isOnVehicle)
        return nullptr;
    return fighting;
}
