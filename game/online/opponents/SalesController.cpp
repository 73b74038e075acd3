/*
 * Applies special offers to the price tables in the settings. When the menu scene loads, the
 * service is asked for its list, and this repeats on later loads until a list has been read.
 * ManageSales then overwrites costs in place and notes the former ones in usualCosts. That map
 * serves twice: as the upper limit for later offers and as the record by which IsOffered and
 * SignOf mark an item.
 */
#include "game/online/opponents/SalesController.h"

#include "engine/content/Scenes.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/ArmoryUpgradesConfiguration.h"
#include "game/foundation/tables/TechUpgradesConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/WebApi.h"

namespace {

// The type is part of the key because tables may use the same id: "Weapon 12" and "Tech 12" stay
// apart.
std::string KeyOf(const std::string& type, const std::string& itemId) {
    return type + " " + itemId;
}

// The two overloads let one search serve tables with text ids and with number ids, since offers
// carry theirs as text.
std::string IdOf(const std::string& id) {
    return id;
}
std::string IdOf(int id) {
    return std::to_string(id);
}

}  // namespace

void SalesController::salesInfo::Describe(ClassOf<salesInfo>& it) {
    it.Field("type", &salesInfo::type);
    it.Field("itemId", &salesInfo::itemId);
    it.Field("cost", &salesInfo::cost);
    it.Field("skipAchievement", &salesInfo::skipAchievement);
}

void SalesController::salesList::Describe(ClassOf<salesList>& it) {
    it.Field("items", &salesList::items);
}

void SalesController::OnCreated() {
    // A further component leaves before it subscribes, so only the first one asks and holds the
    // costs.
    if (instance)
        return;
    instance = *this;
    // Until the service has answered; it may still be starting when the game does.
    Game::Current()->scenes.Loaded.Add(*this, [this](const Scene& scene, SceneMode) {
        if (scene.Name() == CoreSceneLoader::MenuScene && !hasAnswer && !WebApi::instance->Host().empty())
            asking = Start(GetSales());
    });
}

Routine SalesController::GetSales() {
    const WebCall call = WebApi::instance->Send(
        "/Games/Api/sales.php",
        {{"g", AppSettings::instance->RequestsGameID}, {"u", CoreUser::instance->GetNickName()}});
    co_await call;
    const auto sales = FetchedRecord<salesList>(call.Reply());
    // A list without items counts as an answer too and ends the asking; a failed reply leaves it
    // open for the next time the menu loads.
    hasAnswer = bool(sales);
    if (sales)
        ManageSales(*sales);
}

void SalesController::ManageSales(const salesList& sales) {
    AppSettings& settings = *AppSettings::instance;
    for (const salesInfo& item : sales.items) {
        // Generic because the three tables hold different types. It gives the changed entry, or
        // null if the offer was not applied. The return type is written out because a plain
        // nullptr and a pointer to an entry would not be deduced as one type.
        const auto sell = [&](auto& table) -> decltype(&table.front()) {
            const auto found =
                std::ranges::find_if(table, [&](const auto& entry) { return IdOf(entry.id) == item.itemId; });
            if (found == table.end())
                return nullptr;
            const std::string key = KeyOf(item.type, item.itemId);
            const auto usual = usualCosts.find(key);
            // The limit is the cost before the first offer, not the current one. If an item at 500
            // goes to 400, a later offer of 450 is still accepted, and 600 is refused.
            const int most = usual == usualCosts.end() ? found->cost : usual->second;
            if (item.cost < 0 || item.cost > most) {
                LogWarning("An offer makes no sense: " + key + " for " + std::to_string(item.cost));
                return nullptr;
            }
            // Noted only after the check, so a refused offer does not mark the item. On a repeated
            // offer this writes the same value back.
            usualCosts[key] = most;
            found->cost = item.cost;
            return &*found;
        };
        if (item.type == "Weapon") {
            sell(settings.weaponConfig.weapons);
        } else if (item.type == "Armory") {
            sell(settings.armoryUpgradesConfig.armoryUpgrades);
        } else if (item.type == "Tech") {
            // The achievement is dropped only if the price was accepted as well. An entry of a
            // type not named here is passed over silently.
            if (auto* tech = sell(settings.techUpgradesConfig.techUpgrades); tech && item.skipAchievement)
                tech->reqAchievement = 0;
        }
    }
}

// May be called before the component exists and then says no.
bool SalesController::IsOffered(const std::string& type, const std::string& itemId) {
    return instance && instance->usualCosts.contains(KeyOf(type, itemId));
}

std::string SalesController::SignOf(const std::string& type, const std::string& itemId) {
    return IsOffered(type, itemId) ? "<icon=offer> " : "";
}
