/*
 * Keeps the player's chosen theme and paints models, halos and lamps with it. On the first frame a
 * guest in a room asks the web service for the host's record, while anyone else applies the saved
 * one and uploads it if there is any. Both ways end in ApplyTheme, which remembers the shown theme
 * and skips repeated work. The lamps' built colours must be gathered before the first theme is
 * applied, since they decide later which colour each lamp takes.
 */
#include "game/menu/ShipConfigurationController.h"

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Records.h"
#include "engine/network/Network.h"
#include "engine/scenery/Lamp.h"
#include "engine/scenery/Model.h"
#include "engine/text/Md5.h"
#include "game/effects/glows/DoomGlow.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

namespace {

/// With the player's minerals, so that nobody has what was bought without the price, or the other way round.
constexpr const char* ShipPrefKey = "ShipConfiguration";
/// Where older games kept it.
constexpr const char* ShipFile = "Data/ShipConfiguration.txt";

/// Empty for who has never chosen.
std::string SavedRecord() {
    const DataFolder& files = Game::Current()->files;
    std::string text;
    Saved::Read(ShipPrefKey, text);
    // The preferences win; the old file is read only while they hold nothing, so a first save
    // there puts it out of use.
    return text.empty() && files.Exists(ShipFile) ? files.Read(ShipFile) : text;
}

/// Lamps stay paler than what glows, or faces and panels would lose their colours.
Colour LampColourOf(Colour glow) {
    // Maps 0..1 onto 0.25..1, so a glow of (0, 0.4, 1) gives a lamp of (0.25, 0.55, 1).
    const auto pale = [](float value) { return 0.25f + 0.75f * value; };
    return {pale(glow.r), pale(glow.g), pale(glow.b), 1};
}

}  // namespace

void ShipConfigurationController::ShipConfiguration::Describe(ClassOf<ShipConfiguration>& it) {
    it.Field("currentTheme", &ShipConfiguration::currentTheme);
    it.Field("availableThemes", &ShipConfiguration::availableThemes);
}

bool ShipConfigurationController::ShipConfiguration::Owns(int theme) const {
    // Theme 0 needs no entry: with only 3 in the list, 0 and 3 are owned and 2 is not.
    return theme == 0 || Contains(availableThemes, theme);
}

void ShipConfigurationController::Theme::Describe(ClassOf<Theme>& it) {
    it.Field("name", &Theme::name);
    it.Field("id", &Theme::id);
    it.Field("BarColor", &Theme::BarColor);
    it.Field("ColumnColor", &Theme::ColumnColor);
    it.Field("shieldColor", &Theme::shieldColor);
    it.Field("price", &Theme::price);
}

void ShipConfigurationController::Describe(ClassOf<ShipConfigurationController>& it) {
    it.Field("themes", &ShipConfigurationController::themes);
    it.Field("paintedModels", &ShipConfigurationController::paintedModels);
}

void ShipConfigurationController::OnFirstFrame() {
    // Must come before any ApplyTheme, which overwrites these colours.
    for (const Ref<Lamp>& lamp : object.GetAllBelow<Lamp>())
        lamps.emplace_back(lamp, lamp->colour);

    const KnownRoom& room = network->Room();
    // Only a guest takes this way. Until the host's record arrives, or if none does, the ship
    // stays as built, and the guest's own theme is neither shown nor uploaded from here.
    if (network->Client().IsOnline() && network->Client().IsInRoom() && !room.IsMaster()) {
        Start(GetConfigFromCloud(room.Players().at(room.Master()).nick));
        return;
    }
    ApplyTheme(LoadConfiguration().currentTheme);
    // Who has never chosen has nothing to upload.
    if (!SavedRecord().empty())
        SaveConfigToCloud();
}

// ---- The record

std::optional<ShipConfigurationController::ShipConfiguration> ShipConfigurationController::ReadRecord(
    const std::string& text) {
    // Starts at -1 rather than the usual 0, so that a text that sets no theme is refused instead
    // of passing for a choice of theme 0.
    ShipConfiguration record{.currentTheme = -1};
    try {
        if (FromJson(record, text, "the ship's colours").empty() && record.currentTheme >= 0)
            return record;
    } catch (const std::exception& error) {
        LogInfo(error.what());
    }
    return std::nullopt;
}

ShipConfigurationController::ShipConfiguration ShipConfigurationController::LoadConfiguration() {
    const std::string saved = SavedRecord();
    // A missing or unreadable record gives the defaults: theme 0, and only that one owned.
    return (saved.empty() ? std::nullopt : ReadRecord(saved)).value_or(ShipConfiguration());
}

void ShipConfigurationController::SaveConfiguration(const ShipConfiguration& own) {
    // Has to come before the upload, which reads the record back from the preferences instead of
    // taking it from here.
    Saved::Write(ShipPrefKey, ToJson(own));
    // In a scene without a controller the record is only stored; a later controller uploads it on
    // its first frame, unless the player is a guest then.
    if (instance)
        instance->SaveConfigToCloud();
}

void ShipConfigurationController::SaveConfigToCloud() {
    const std::string& nick = CoreUser::instance->GetNickName();
    if (!WebApi::instance->Host().empty() && !nick.empty())
        upload = WebApi::instance->Send(ServicePaths::Progress,
                                        {{"t", "saveShipConfiguratio"},
                                         {"u", nick},
                                         {"itchid", nick},
                                         {"uid", CoreUser::instance->CurrentUser.Id}},
                                        ToJson(LoadConfiguration()));
}

// The nick is taken by value, so the coroutine holds its own copy and does not lean on the room's
// list of players.
Routine ShipConfigurationController::GetConfigFromCloud(std::string nick) {
    const WebApi& web = *WebApi::instance;
    if (web.Host().empty())
        co_return;
    const WebCall call =
        web.Send(ServicePaths::Progress,
                 {{"t", "loadShipConfiguration"},
                  {"itchid", nick},
                  {"u", nick},
                  {"uid", CoreUser::instance->CurrentUser.Id},
                  {"hash", Md5(web.signingPrefix + nick + AppSettings::instance->RequestsGameID)}});
    co_await call;
    // Without a usable record the colours stay as they are. A host's theme is only shown, never
    // written to the guest's own record.
    if (const auto ofHost = FetchedRecord<ShipConfiguration>(call.Reply()))
        ApplyTheme(ofHost->currentTheme);
}

// ---- The colours

const ShipConfigurationController::Theme* ShipConfigurationController::FindById(int id) const {
    return FindIn(themes, &Theme::id, id);
}

void ShipConfigurationController::ApplyTheme(int id) {
    const Theme* theme = FindById(id);
    // The order matters: an unknown id returns before shownTheme is touched, and a known one is
    // stored and compared in one step. As shownTheme starts at 0, applying theme 0 to a fresh ship
    // does nothing.
    if (!theme || std::exchange(shownTheme, id) == id)
        return;
    for (const Ref<Model>& model : object.GetAllBelow<Model>())
        if (Contains(paintedModels, model->name.name)) {
            model->SetColour("colour", theme->ColumnColor, "Body");
            model->SetColour("glowColour", theme->BarColor, "Cool glow");
            model->SetColour("glowColour", theme->shieldColor, "Glow");
        }
    for (const Ref<DoomGlow>& halo : object.GetAllBelow<DoomGlow>()) {
        const Colour warm = theme->shieldColor;
        // Only the hue changes; the halo keeps its own alpha.
        halo->quadColor = {warm.r, warm.g, warm.b, halo->quadColor.a};
    }
    for (const auto& [lamp, built] : lamps)
        lamp->colour =
            id == 0 ? built : LampColourOf(built.b > built.r ? theme->BarColor : theme->shieldColor);
}
