/*
 * Keeps the shared hold settings of a game. Load takes them from the preferences if a readable
 * text is saved there, and otherwise from the table in the content; Save writes the current ones
 * back under the same key.
 */
#include "game/interaction/items/GraspelSettings.h"

#include "engine/content/Content.h"
#include "engine/data/Preferences.h"
#include "game/foundation/utilities/ReadTable.h"

namespace {

constexpr const char* GraspelKey = "GraspelSettings";

}  // namespace

// Making it runs Load, so there has to be a current game by then.
PerGame<GraspelSettings> GraspelSettings::instance;

// HoldSettings inherits this description, so a field added here is described for items too.
void GraspelSettings::SerializableSettings::Describe(ClassOf<SerializableSettings>& it) {
    it.Field("holdType", &SerializableSettings::holdType);
    it.Field("followForce", &SerializableSettings::followForce);
    it.Field("throwBoost", &SerializableSettings::throwBoost);
    it.Field("toggleToPickup", &SerializableSettings::toggleToPickup);
    it.Field("useBreakDistance", &SerializableSettings::useBreakDistance);
    it.Field("breakDistance", &SerializableSettings::breakDistance);
    it.Field("interactionDistance", &SerializableSettings::interactionDistance);
    it.Field("limitAcceptedAction", &SerializableSettings::limitAcceptedAction);
    it.Field("acceptedActions", &SerializableSettings::acceptedActions);
}

void GraspelSettings::Load() {
    const Game& game = *Game::Current();
    if (const std::string saved = game.preferences.GetText(GraspelKey); !saved.empty()) {
        try {
            // ReadTable has to succeed before anything is assigned, so a broken text leaves
            // `settings` untouched and the table below is read instead.
            settings = ReadTable<SerializableSettings>(saved, GraspelKey);
            return;
        } catch (const std::exception& error) {
            LogError(std::string(error.what()) + "; items are held as the game's own table says");
        }
    }
    const TextAsset table{"tables/GraspelSettings.json"};
    // Errors in this table aren't caught here; they leave Load and, at the start, the constructor.
    settings = ReadTable<SerializableSettings>(game.content.ReadText(table), table.name);
}

void GraspelSettings::Save() const {
    Preferences& preferences = Game::Current()->preferences;
    preferences.SetText(GraspelKey, ToJson(settings));
    preferences.Save();
}
