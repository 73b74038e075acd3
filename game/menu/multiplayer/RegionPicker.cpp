/*
 * Shows the regions with the chosen one marked, and reconnects through MultiplayerMenu when the
 * player picks another or types an address. ServerChoice holds the choice and the address; Show
 * reads them back after each pick. The address field is active only for a self-hosted server.
 */
#include "game/menu/multiplayer/RegionPicker.h"

#include <algorithm>

#include "engine/panels/Typing.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/sessions/ServerChoice.h"

void RegionPicker::Describe(ClassOf<RegionPicker>& it) {
    it.Field("regions", &RegionPicker::regions);
    it.Field("address", &RegionPicker::address);
}

void RegionPicker::OnCreated() {
    regions->Changed.Add(*this, &RegionPicker::Choose);
    address->Ended.Add(*this, &RegionPicker::TakeAddress);
}

void RegionPicker::OnEnabled() {
    Show();
}

void RegionPicker::Show() {
    std::vector<std::string> names = ServerChoice::Names();
    const std::string chosen = ServerChoice::Chosen();
    // Searched before the names are translated, since the choice is kept untranslated.
    const auto index = std::ranges::find(names, chosen) - names.begin();
    std::ranges::transform(names, names.begin(), &LocalizationManager::GetText);
    regions->SetOptions(names);
    regions->SetIndex(static_cast<int>(index));
    address->SetText(ServerChoice::TypedAddress());
    address->object.SetActive(chosen == ServerChoice::SelfHosted);
}

void RegionPicker::Choose(int index) {
    MultiplayerMenu::instance->SelectRegion(ServerChoice::Names().at(index));
    Show();
    // Show has just switched the field on or off, so this asks for an address only where one is
    // needed.
    if (address->object.IsActive() && address->Get().empty())
        Typing::Current().Edit(address);
}

void RegionPicker::TakeAddress(const std::string& typed) {
    // Leaving the field unchanged must not break the connection.
    if (typed == ServerChoice::TypedAddress())
        return;
    ServerChoice::SetTypedAddress(typed);
    // Editing also ends when the page closes, or another region is chosen.
    if (address->object.IsActive() && !object.IsDying())
        MultiplayerMenu::instance->SelectRegion(ServerChoice::SelfHosted);
}
