/*
 * Builds the line of text that describes a finished or broken-off match. MatchReport joins three
 * parts, on the device, the weapons carried and the player, and then adds facts of the match
 * itself. The overloads of Reported turn flags, numbers, enum values and items into text.
 * Everything is read from the live controllers at the time of the call, so it has to be called
 * while the level still stands.
 */
#include "game/match/results/MatchReport.h"

#include "engine/network/Network.h"
#include "engine/text/NumberText.h"
#include "engine/text/TimeSpan.h"
#include "game/foundation/log/PerformanceManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/results/ScoreSheet.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

std::string Reported(bool flag) {
    return flag ? "True" : "False";
}
std::string Reported(int number) {
    return std::to_string(number);
}
template <class E>
    requires std::is_enum_v<E>
std::string Reported(E value) {
    return std::string(NameOf(value));
}
// An empty hand or slot gives a single blank, not an empty text, so a value still stands between
// the equals sign and the semicolon.
std::string Reported(const Ref<VRInteractableItem>& item) {
    return item ? item->itemId : " ";
}

// The first five values carry no names and are told apart by their place alone, so their order is
// part of the format.
std::string GetDeviceInfo() {
    const AppSettings& settings = *AppSettings::instance;
    return Reported(settings.deviceType) + ";" + Reported(settings.currentHeadsetType) + ";" +
           Reported(settings.currentPlatform) + ";" + Reported(settings.currentStore) + ";" +
           settings.CurrentVersion +
           ";VisibleInventory=" + (settings.GetShowInventoryWeapons() ? "ON" : "OFF") +
           ";GripType=" + Reported(settings.gripType) + ";";
}

std::string GetLoadOutInfo() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    std::string text = " MainHand=" + Reported(rig.MainHand()->heldItem) + ";";
    text += " SecondaryHand=" + Reported(rig.SecondaryHand()->heldItem) + ";";
    if (!rig.inventoryController)
        return text;
    // Slots are numbered from 1 in list order, though items are looked up by position. An empty
    // slot is listed too, so the third slot is Slot3 even when the second holds nothing.
    for (int number = 0; const auto& slot : rig.inventoryController->inventorySlots)
        text += " Slot" + Reported(++number) + "=" +
                Reported(rig.inventoryController->TryGetItem(slot.position)) + ";";
    return text;
}

std::string GetPlayerInfo() {
    const AppSettings& settings = *AppSettings::instance;
    const RoomPlayer& me = network->Room().Me();
    const ScoreSheet sheet = ScoreSheet::Of(me);
    std::string text = " ExpPoints=" + Reported(PlayerKeys::ExpPoints.Of(me).value_or(0));
    text += "; Minerals=" + Plain(GameControllerBase::instance->purse.minerals);
    text += "; MineralsTotal=" + Reported(settings.totalMinerals);
    text += "; Kills=" + Reported(sheet.kills) + "; Deaths=" + Reported(sheet.deaths);
    text += "; Players=" + std::to_string(network->Room().Players().size());
    text += "; Locomotion=" + Reported(settings.locomotionType);
    return text + "; Tunnelling=" + Reported(settings.TunnelVision) + ";";
}

}  // namespace

std::string MatchReport() {
    const GameControllerBase& hub = *GameControllerBase::instance;
    // Each of these parts closes with a semicolon and the next text opens with a blank. From
    // TacticalView on, the semicolon comes before the name instead, and the performance numbers
    // follow the last flag directly.
    std::string text = GetDeviceInfo() + GetLoadOutInfo() + GetPlayerInfo();
    text += " GameTime=" + TimeSpan::FromSeconds(hub.gameDuration).Text();
    text += ";TacticalView=" + Reported(hub.Stats.UsedTacticalView);
    text += ";Squad=" + Reported(hub.SquadModeActive());
    text += ";Reload=" + Reported(AppSettings::instance->preferredReloadMethod);
    text += ";Repaired=" + Reported(hub.Stats.RepairedArmy);
    text += ";RepairedWarp=" + Reported(hub.Stats.RepairedWarpGate);
    return text + (PerformanceManager::instance ? PerformanceManager::instance->GetStats() : "");
}
